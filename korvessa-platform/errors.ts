import { refusalTexts } from "korvessa-platform/schema/error-texts";

/**
 * An error that reaches the caller of a method or subscription with exactly these three members.
 * Every other exception arrives there as "internal-server-error", without its text.
 */
export class MethodError extends Error {
  override readonly name = "MethodError";

  constructor(
    readonly error: string | number,
    readonly reason?: string,
    readonly details?: unknown,
  ) {
    super(reason ? `${reason} [${error}]` : `[${error}]`);
  }
}

/** One field that a schema refuses. */
export type FieldError = Readonly<{ name: string; type: string; value?: unknown; [extra: string]: unknown }>;

export const VALIDATION_ERROR = "validation-error";

/** Whoever wants to sign in is not who they say, or cannot prove it. */
export const LOGIN_FAILED = "login-failed";

/** What they would sign in with, a session or a link, has been good for a time only, or for once. */
export const LOGIN_EXPIRED = "login-expired";

/** A session has ended so that the owner of its user's address can begin anew: a mail leads them in. */
export const LEFT_TO_OWNER = "left-to-owner";

/** What a schema throws: the code "validation-error", its reason in words for members, and the refused fields as details. */
export class ValidationError extends MethodError {
  constructor(
    readonly errors: readonly FieldError[],
    message = refusalTexts(errors) || "Validation failed",
  ) {
    super(VALIDATION_ERROR, message, errors);
  }
}
