import type * as Crypto from "node:crypto";
import { absentOnClient } from "korvessa-vendor/server-only";

const library: typeof Crypto = KORVESSA_SIDE === "server" ? await import("node:crypto") : absentOnClient();

type Algorithm = "sha1" | "sha256" | "sha512";
type Encoding = "hex" | "base64" | "base64url";

/** The keyed hash of a text, for the signatures that other systems check. */
export const hmac = (
  algorithm: Algorithm,
  text: string,
  key: string | Uint8Array,
  encoding: Encoding = "hex",
): string => library.createHmac(algorithm, key).update(text, "utf8").digest(encoding);

/** True when both texts are equal, in a time that does not tell where they differ. */
export function safeEqual(a: string, b: string): boolean {
  const [left, right] = [a, b].map((text) => library.createHash("sha256").update(text).digest());
  return left !== undefined && right !== undefined && library.timingSafeEqual(left, right);
}

const SALTED = "Salted__";

/** Key and initialisation vector as the common command-line tool derives them from a passphrase. */
function derive(passphrase: string, salt: Buffer): { key: Buffer; iv: Buffer } {
  let last = Buffer.alloc(0);
  let all = Buffer.alloc(0);
  while (all.length < 48) {
    last = library.createHash("md5").update(last).update(passphrase, "utf8").update(salt).digest();
    all = Buffer.concat([all, last]);
  }
  return { key: all.subarray(0, 32), iv: all.subarray(32, 48) };
}

/**
 * Enciphers a text under a passphrase in the exchange form that other programs read (AES-256-CBC, salted,
 * Base64). It hides, but does not prove who wrote the text.
 */
export function encryptAes(text: string, passphrase: string): string {
  const salt = library.randomBytes(8);
  const { key, iv } = derive(passphrase, salt);
  const cipher = library.createCipheriv("aes-256-cbc", key, iv);
  return Buffer.concat([Buffer.from(SALTED), salt, cipher.update(text, "utf8"), cipher.final()]).toString(
    "base64",
  );
}

/** Reads what `encryptAes` wrote; throws when the passphrase is wrong or the text is damaged. */
export function decryptAes(enciphered: string, passphrase: string): string {
  const bytes = Buffer.from(enciphered, "base64");
  if (bytes.toString("latin1", 0, 8) !== SALTED) throw new Error("Not an enciphered text");
  const { key, iv } = derive(passphrase, bytes.subarray(8, 16));
  const decipher = library.createDecipheriv("aes-256-cbc", key, iv);
  return Buffer.concat([decipher.update(bytes.subarray(16)), decipher.final()]).toString("utf8");
}
