import { decrypt } from "korvessa-utilities/common/secrets";
import { encryptAes } from "korvessa-vendor/crypto";

/**
 * A person's data for an address of an outside service that holds the same key. The key may be given as its
 * community stores it. Server only: the key never reaches a browser.
 */
export const encryptAndEncode = (value: string | null | undefined, key: string): string =>
  value ? encodeURIComponent(encryptAes(value, decrypt(key))) : "";
