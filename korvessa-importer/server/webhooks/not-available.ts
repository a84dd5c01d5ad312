import { SyncWebhookError } from "korvessa-importer/server/webhooks/sync-webhook-error";

/** For a system that wants to hear of a change, but whose request for it is not known here. */
export const notAvailable = (system: string) => async (): Promise<never> => {
  throw new SyncWebhookError(`Telling ${system} of attendance is not available`, true);
};
