/*
 * Stops a call that has no user id before any wrapped step runs: it throws `login-required`, or
 * answers null when silent. With a user, an absent answer becomes null.
 */
import { MethodError } from "korvessa-platform/errors";
import type { MethodMixin } from "korvessa-platform/methods/validated-method";
import { step } from "./step";

export const LOGIN_REQUIRED_ERROR = "login-required";

/** Refuses visitors; silently it answers them null. */
const loginRequired = ({ silent = false }: Readonly<{ silent?: boolean }> = {}): MethodMixin =>
  step(({ userId }, argument, next) => {
    if (userId) return next?.(argument) ?? null;
    if (silent) return null;
    throw new MethodError(LOGIN_REQUIRED_ERROR, "You must be logged in to perform this operation.");
  });

export default loginRequired;
