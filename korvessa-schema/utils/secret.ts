import { isServer } from "korvessa-platform/environment";
import type { FieldContext, FieldOptions } from "korvessa-platform/schema/schema";
import { encrypt } from "korvessa-utilities/common/secrets";

/** Forms and arguments carry the secret itself: only what is stored is encrypted. */
const whenStored = ({ value, write }: FieldContext): string | undefined =>
  isServer && write && typeof value === "string" && value !== "" ? encrypt(value) : undefined;

/**
 * A text that is stored encrypted and never leaves the server: a password, a key, a token. Who works with it
 * reads it by `decrypt` or `decryptAll`. Length and pattern are checked after it was encrypted: give none.
 */
export const secret = () =>
  ({ readers: "nobody", autoValue: whenStored, changesGivenOnly: true }) as const satisfies FieldOptions;
