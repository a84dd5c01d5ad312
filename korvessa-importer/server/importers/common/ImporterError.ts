import { MethodError } from "korvessa-platform/errors";

/** Why an import could not be done: a short title, and what stands behind it. Both reach the administrator who asked. */
export class ImporterError extends MethodError {
  override readonly cause: Error | undefined;

  constructor(
    message: string,
    readonly detail?: string,
    cause?: Error,
  ) {
    super("import-failed", message, detail);
    this.message = message;
    this.cause = cause;
    if (cause?.stack) this.stack = cause.stack;
  }
}
