import { isUtf8 } from "node:buffer";
import { detect } from "korvessa-vendor/chardet";
import { decode, encodingExists } from "korvessa-vendor/iconv-lite";

/** So many bytes around the first accent tell the character set; more would take long. */
const SAMPLE = 32 * 1024;
const BEFORE = 1024;

/** Characters that no text has in UTF-8, but others have: those of two bytes each, or with escapes. */
const OTHERWISE = [0x00, 0x1b];

/** What the detector calls a text that is not in UTF-8 when it knows no better. */
const LATIN: ReadonlySet<string> = new Set(["ISO-8859-1", "windows-1252", "ASCII", "UTF-8"]);

function characterSetOf(bytes: Buffer): string {
  // A text in UTF-8 with few accents looks much like others to the detector. No other text is valid by chance.
  if (isUtf8(bytes) && !OTHERWISE.some((code) => bytes.includes(code))) return "UTF-8";
  const start = Math.max(0, bytes.toString("latin1").search(/[\x80-\xff]/) - BEFORE);
  const found = detect(bytes.subarray(start, start + SAMPLE));
  if (found && !LATIN.has(found) && encodingExists(found)) return found;
  // Only office programs on a Mac still end lines with this sign alone, and they write accents in a set of their own.
  if (bytes.includes("\r") && !bytes.includes("\n")) return "macintosh";
  // Files come from Windows, whose set has quotes and dashes where the one that the detector names has nothing.
  return "windows-1252";
}

/**
 * The text in a file of any character set. Some programs write "é" as an "e" with an accent of its own, which looks the
 * same but is found by nobody who types it.
 */
export const decodeText = (bytes: Buffer): string => decode(bytes, characterSetOf(bytes)).normalize("NFC");
