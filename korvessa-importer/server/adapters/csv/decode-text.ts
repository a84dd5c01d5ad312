import { isUtf8 } from "node:buffer";
import { detect } from "korvessa-vendor/chardet";
import { decode, encodingExists } from "korvessa-vendor/iconv-lite";
import { maxBy } from "korvessa-vendor/lodash";

/** So many bytes around the first accent tell the character set; more would take long. */
const SAMPLE = 32 * 1024;
const BEFORE = 1024;

/** Characters that no text has in UTF-8, but others have: those of two bytes each, or with escapes. */
const OTHERWISE = [0x00, 0x1b];

/** What the detector calls a text that is not in UTF-8 when it knows no better. */
const LATIN: ReadonlySet<string> = new Set(["ISO-8859-1", "windows-1252", "ASCII", "UTF-8"]);

/**
 * The detector knows other scripts well. Of lists in Latin letters, which it often takes for Romanian, Hungarian or Chinese ones,
 * it is believed only for the Baltic and Vietnamese sets.
 */
const BELIEVED: ReadonlySet<string> = new Set(["windows-1257", "windows-1258"]);

/**
 * What words of central Europe have, and what others, as a western set reads them. Consonants stand where western words have
 * vowels: "Dvoøák" is Dvořák. All are compared in small letters.
 */
const CENTRAL =
  /[èòæ][aeiouáéíóúýìùê]|ø[aáéíóúýìùê]|pøe|(?<![a-z])ï[aeiou]|[aá]è(?![a-zà-ÿ])|[aiuáíó]æ(?![a-zà-ÿ])|[ìù](?=[a-z\x80-\xff])|[yz]õ|õ[ls]?(?![a-zà-ÿ])|ã[b-df-np-z]|ñ[b-df-hj-np-tv-z]|[ªº][a-z]|[a-z]þ|(?<![a-z])[£¯][a-z]|[³¹](?=[a-z])|[ae]³(?!\d)|[a-z]¾(?![a-z\d])|[a-z]¿[aeoy]/g;
const FURTHER_WEST =
  /[èøòæð][b-df-hj-np-tv-z]|[b-df-hj-np-tv-z][èò](?![a-zà-ÿ])|å|õe|ã[oe]|ñ[aeiouáéíóú]|þ[oóuú]/g;

/** "Yıldız", "İzmir" and "Ayşe", and letters that Turkish does not have. */
const TURKISH = /ý(?=[a-z])|[aeiouöüý]þ|(?<![a-z])þ[aeiu]/g;
const NOT_TURKISH = /[ªº³¹¿¾ãáéíóúæøåèìòùõñ]/g;

/** Databases and Unix have a set of their own for central Europe: "Tomáš" is "Tomá¹" there, and "Śląsk" "¦l±sk". */
const FROM_UNIX = /[a-zà-ÿ][±¶¼¾»]|[©®«¦¡¬][a-zà-ÿ]|[áéíìø]¹|¹[áéíì]/;

/** What stands in the middle of words. Read by another set, "JŸrgen" has a capital there, and "J³rgen" a sign. */
const WITHIN_WORDS = /[ß-öø-ÿœšžăąćčďđęěğıľłńňőřśşţťůűźż‘’–—…•\u00A0](?<=\p{L}.)(?=[a-z])/gu;

const count = (text: string, signs: RegExp): number => text.match(signs)?.length ?? 0;

/** What of a text, parted by some signs, has accents or letters of another script. */
const accentedIn = (text: string, between: RegExp): string[] =>
  text.split(between).filter((part) => /[\x80-\xff]/.test(part));

function windowsSetOf(text: string): string {
  if (count(text, TURKISH) > count(text, NOT_TURKISH)) return "windows-1254";
  if (count(text, CENTRAL) <= count(text, FURTHER_WEST)) return "windows-1252";
  return FROM_UNIX.test(text) && !/[\x80-\x9f]/.test(text) ? "ISO-8859-2" : "windows-1250";
}

/** Whether most letters of the words with accents are no Latin ones. A dash that stands alone says nothing. */
function isInOtherScript(text: string): boolean {
  const words = accentedIn(text, /[^a-z\x80-\xff]+/i).filter((word) => word.length > 1);
  return count(words.join(""), /[\x80-\xff]/g) > words.join("").length / 2;
}

function characterSetOf(bytes: Buffer): string {
  const isOtherwise = OTHERWISE.some((code) => bytes.includes(code));
  // A text in UTF-8 with few accents looks much like others to the detector. No other text is valid by chance.
  if (isUtf8(bytes) && !isOtherwise) return "UTF-8";
  const text = bytes.toString("latin1");
  const start = Math.max(0, text.search(/[\x80-\xff]/) - BEFORE);
  const isOtherScript = !isOtherwise && isInOtherScript(text);
  // The addresses and English words beside names in Greek would make them look western.
  const sample = isOtherScript
    ? Buffer.from(accentedIn(text, /[,;\t\r\n]+/).join("\n"), "latin1").subarray(0, SAMPLE)
    : bytes.subarray(start, start + SAMPLE);
  const found = detect(sample) ?? "";
  // "Άννα" begins with another sign in lists from Windows.
  if (isOtherScript && found === "ISO-8859-7" && !text.includes("¶")) return "windows-1253";
  const isBelieved = isOtherwise || isOtherScript ? !LATIN.has(found) : BELIEVED.has(found);
  if (isBelieved && encodingExists(found)) return found;
  // Only office programs on a Mac still end lines with this sign alone, and scripts on Windows write it twice. Cells can have others.
  if (/^[^\r\n]*\r(?![\r\n])/.test(text)) return "macintosh";
  // As spreadsheets save their lists on Windows, as "MS-DOS", and on a Mac.
  const sets = [windowsSetOf(text.toLowerCase()), "cp850", "macintosh"];
  return maxBy(sets, (set) => count(decode(bytes, set), WITHIN_WORDS)) ?? "windows-1252";
}

/**
 * The text in a file of any character set. Some programs write "é" as an "e" with an accent of its own, which looks the
 * same but is found by nobody who types it.
 */
export const decodeText = (bytes: Buffer): string => decode(bytes, characterSetOf(bytes)).normalize("NFC");
