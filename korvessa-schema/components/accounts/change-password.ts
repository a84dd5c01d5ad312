/*
 * Builds the password forms on one shared password field, so a password that is given needs six
 * characters and keeps its blanks in each of them. They differ in which fields may be absent and
 * in whether the password is repeated.
 */
import { type FieldContext, schema } from "korvessa-platform/schema/schema";
import { password } from "./password";

/**
 * The spread keeps the minimum length: a missing password passes, one of five characters does not.
 */
const optionalPassword = { ...password, optional: true } as const;

const changePasswordSchema = schema({ oldPassword: optionalPassword, newPassword: optionalPassword });

export default changePasswordSchema;

export const OnlyPassword = schema({ password });

/**
 * Compares the repeat with the password exactly, blanks included: "secret" and "secret " do not
 * match.
 */
const repeats = ({ value, sibling }: FieldContext): string | undefined =>
  value === sibling("password").value ? undefined : "passwordMismatch";

/** A new password for somebody who has forgotten theirs. */
export const ResetPassword = schema({ password, confirmPassword: { ...password, custom: repeats } });
