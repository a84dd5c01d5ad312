import { isFields } from "korvessa-platform/ejson";
import { randomSecret } from "korvessa-platform/random";
import { setting } from "korvessa-platform/settings";
import { deriveKey, hmac, seal, unseal } from "korvessa-vendor/crypto";

/**
 * Secrets that are stored: the credentials and tokens of outside systems, keys, passwords of certificates. They
 * are encrypted under the private setting `secretsKey`. Server only.
 */

/** Begins every encrypted text, so that values stored before there were any are still known and read. */
const MARK = "sealed:";

type Keys = Readonly<{ sealing: Uint8Array; hashing: Uint8Array; addresses: Uint8Array }>;
let keys: Keys | undefined;

/** A process without the setting, such as a test, has a key of its own. Its secrets end with it. */
function makeKeys(): Keys {
  const given = setting("secretsKey");
  const secret = typeof given === "string" && given !== "" ? given : randomSecret();
  return {
    sealing: deriveKey(secret, "stored secrets"),
    hashing: deriveKey(secret, "secrets to look up"),
    addresses: deriveKey(secret, "what addresses hold"),
  };
}

const getKeys = (): Keys => (keys ??= makeKeys());

const read = (text: string): string | undefined => unseal(text.slice(MARK.length), getKeys().sealing);

/** A secret as it may be stored. One that is encrypted already stays as it is. */
export const encrypt = (text: string): string =>
  text.startsWith(MARK) && read(text) !== undefined ? text : MARK + seal(text, getKeys().sealing);

/** The secret in a stored text; a plain one is the secret itself. */
export function decrypt(stored: string): string {
  if (!stored.startsWith(MARK)) return stored;
  const text = read(stored);
  if (text === undefined)
    throw new Error("A stored secret cannot be read: it was changed, or secretsKey is not its key");
  return text;
}

/** A copy of a stored object, such as the settings of an integration, with all its secrets readable. */
export function decryptAll<Value>(stored: Value): Value;
export function decryptAll(stored: unknown): unknown {
  if (typeof stored === "string") return decrypt(stored);
  if (Array.isArray(stored)) return stored.map((element) => decryptAll(element));
  if (!isFields(stored)) return stored;
  return Object.fromEntries(Object.entries(stored).map(([name, value]) => [name, decryptAll(value)]));
}

/** Stands beside an encrypted secret that is looked for, as that of an API key: equal secrets, equal hashes. */
export const lookupHash = (secret: string): string => hmac("sha256", secret, getKeys().hashing, "base64url");

/** A text as it may stand in an address of ours: nobody else can read it, or make one up. */
export const toAddress = (text: string): string => seal(text, getKeys().addresses);

/** The text that stands in an address; nothing when it is not from us. */
export const fromAddress = (sealed: string): string | undefined => unseal(sealed, getKeys().addresses);

/** A secret of the settings, which may stand there encrypted too; nothing when it is not set. */
export function secretSetting(path: string): string | undefined {
  const given = setting(path);
  return typeof given === "string" && given !== "" ? decrypt(given) : undefined;
}
