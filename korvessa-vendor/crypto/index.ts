import { nodeCrypto } from "./node-crypto";

type Algorithm = "sha1" | "sha256" | "sha512";
type Encoding = "hex" | "base64" | "base64url";

/** The keyed hash of a text, for the signatures that other systems check. */
export const hmac = (
  algorithm: Algorithm,
  text: string,
  key: string | Uint8Array,
  encoding: Encoding = "hex",
): string => nodeCrypto.createHmac(algorithm, key).update(text, "utf8").digest(encoding);

/** True when both texts are equal, in a time that does not tell where they differ. */
export function safeEqual(a: string, b: string): boolean {
  const [left, right] = [a, b].map((text) => nodeCrypto.createHash("sha256").update(text).digest());
  return left !== undefined && right !== undefined && nodeCrypto.timingSafeEqual(left, right);
}

const SALTED = "Salted__";

/** Key and initialisation vector as the common command-line tool derives them from a passphrase. */
function derive(passphrase: string, salt: Buffer): { key: Buffer; iv: Buffer } {
  let last = Buffer.alloc(0);
  let all = Buffer.alloc(0);
  while (all.length < 48) {
    last = nodeCrypto.createHash("md5").update(last).update(passphrase, "utf8").update(salt).digest();
    all = Buffer.concat([all, last]);
  }
  return { key: all.subarray(0, 32), iv: all.subarray(32, 48) };
}

/**
 * Encrypts a text under a passphrase in the exchange form that other programs read (AES-256-CBC, salted,
 * Base64). It hides, but does not prove who wrote the text.
 */
export function encryptAes(text: string, passphrase: string): string {
  const salt = nodeCrypto.randomBytes(8);
  const { key, iv } = derive(passphrase, salt);
  const cipher = nodeCrypto.createCipheriv("aes-256-cbc", key, iv);
  return Buffer.concat([Buffer.from(SALTED), salt, cipher.update(text, "utf8"), cipher.final()]).toString(
    "base64",
  );
}

/** Reads what `encryptAes` wrote; throws when the passphrase is wrong or the text is damaged. */
export function decryptAes(encrypted: string, passphrase: string): string {
  const bytes = Buffer.from(encrypted, "base64");
  if (bytes.toString("latin1", 0, 8) !== SALTED) throw new Error("Not an encrypted text");
  const { key, iv } = derive(passphrase, bytes.subarray(8, 16));
  const decipher = nodeCrypto.createDecipheriv("aes-256-cbc", key, iv);
  return Buffer.concat([decipher.update(bytes.subarray(16)), decipher.final()]).toString("utf8");
}

/** A key for one purpose, made from a secret that nobody can guess. Other purposes give unrelated keys. */
export const deriveKey = (secret: string, purpose: string): Uint8Array =>
  new Uint8Array(nodeCrypto.hkdfSync("sha256", secret, "", purpose, 32));

const IV_LENGTH = 12;
const TAG_LENGTH = 16;

/** Encrypts a text so that nobody without the key reads or changes it (AES-256-GCM, Base64 for addresses). */
export function seal(text: string, key: Uint8Array): string {
  const iv = nodeCrypto.randomBytes(IV_LENGTH);
  const cipher = nodeCrypto.createCipheriv("aes-256-gcm", key, iv);
  const encrypted = Buffer.concat([cipher.update(text, "utf8"), cipher.final()]);
  return Buffer.concat([iv, cipher.getAuthTag(), encrypted]).toString("base64url");
}

/** Reads what `seal` wrote; nothing when it was sealed with another key or has been changed. */
export function unseal(sealed: string, key: Uint8Array): string | undefined {
  const bytes = Buffer.from(sealed, "base64url");
  if (bytes.length < IV_LENGTH + TAG_LENGTH) return undefined;
  const decipher = nodeCrypto.createDecipheriv("aes-256-gcm", key, bytes.subarray(0, IV_LENGTH), {
    authTagLength: TAG_LENGTH,
  });
  decipher.setAuthTag(bytes.subarray(IV_LENGTH, IV_LENGTH + TAG_LENGTH));
  const text = decipher.update(bytes.subarray(IV_LENGTH + TAG_LENGTH));
  try {
    return Buffer.concat([text, decipher.final()]).toString("utf8");
  } catch {
    return undefined;
  }
}
