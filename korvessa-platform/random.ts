const UNMISTAKABLE = "23456789ABCDEFGHJKLMNPQRSTWXYZabcdefghijkmnopqrstuvwxyz";
const SECRET = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_";

const ID_LENGTH = 17;
const SECRET_LENGTH = 43;

function randomText(alphabet: string, length: number): string {
  // Bytes past the last whole multiple of the alphabet's size would favour its first characters.
  const limit = 256 - (256 % alphabet.length);
  let text = "";
  while (text.length < length) {
    for (const byte of crypto.getRandomValues(new Uint8Array(length * 2))) {
      if (byte < limit && text.length < length) text += alphabet[byte % alphabet.length];
    }
  }
  return text;
}

/** An id as every stored document has one: characters that nobody confuses when reading them aloud. */
export const randomId = (length = ID_LENGTH): string => randomText(UNMISTAKABLE, length);

/** A text that nobody can guess, for tokens and keys. */
export const randomSecret = (length = SECRET_LENGTH): string => randomText(SECRET, length);
