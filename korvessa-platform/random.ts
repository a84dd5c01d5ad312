/** The characters of ids: nobody confuses them when reading them aloud. */
export const ID_ALPHABET = "23456789ABCDEFGHJKLMNPQRSTWXYZabcdefghijkmnopqrstuvwxyz";
const SECRET = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_";

export const ID_LENGTH = 17;
const SECRET_LENGTH = 43;

/** Asking the system for bytes takes longer than making a text of them, so many are drawn at once. */
const drawn = new Uint8Array(4096);
let used = drawn.length;

function randomByte(): number {
  if (used === drawn.length) {
    crypto.getRandomValues(drawn);
    used = 0;
  }
  const byte = drawn[used] ?? 0;
  // What has become a part of a secret is not kept.
  drawn[used++] = 0;
  return byte;
}

function randomText(alphabet: string, length: number): string {
  // Bytes past the last whole multiple of the alphabet's size would favour its first characters.
  const limit = 256 - (256 % alphabet.length);
  let text = "";
  while (text.length < length) {
    const byte = randomByte();
    if (byte < limit) text += alphabet[byte % alphabet.length];
  }
  return text;
}

/** An id as every stored document has one. */
export const randomId = (length = ID_LENGTH): string => randomText(ID_ALPHABET, length);

/** A text that nobody can guess, for tokens and keys. */
export const randomSecret = (length = SECRET_LENGTH): string => randomText(SECRET, length);
