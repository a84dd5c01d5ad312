/** Says of a failed synchronisation whether it is worth another try: a fatal failure is not. */
export class SyncWebhookError extends Error {
  constructor(
    message: string,
    readonly isFatal: boolean,
  ) {
    super(message);
  }
}
