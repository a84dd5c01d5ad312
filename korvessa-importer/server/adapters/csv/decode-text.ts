import { isUtf8 } from "node:buffer";
import { analyse } from "korvessa-vendor/chardet";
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
 * The detector takes most lists for Romanian ones. In the sets of central Europe consonants stand where western ones have
 * vowels: "Dvoøák" is Dvořák, and "Sřren" Søren. Both are counted as a western set reads them.
 */
const CENTRAL =
  /(?:(?<![a-z])[ÈØÒÆÏ]|[èøòæ])[aeiouáéíóúýìùê]|(?<=[aiouáíó])[èæþ](?![a-zà-ÿ])|õ(?!e)|ã[b-df-np-z]|ñ[b-df-hj-np-tv-z]|[ªºþ][a-z]|Þ[aei]|(?<![a-z])[£¯][a-z]|[a-z][³¹](?!\d)/g;
const FURTHER_WEST =
  /[ÈØÒÆèøòæð][b-df-hj-np-tv-z]|[b-df-hj-np-tv-z][èò](?![a-zà-ÿ])|[Åå]|õe|ã[oe]|ñ[aeiouáéíóú]|Þ[oóuú]/g;

const isCentral = (text: string): boolean =>
  (text.match(CENTRAL)?.length ?? 0) > (text.match(FURTHER_WEST)?.length ?? 0);

/**
 * In which sets spreadsheets of western countries save their lists: on Windows, as "MS-DOS", and on a Mac. The first has quotes
 * and dashes where the one that the detector names has nothing.
 */
const WESTERN = ["windows-1252", "cp850", "macintosh"];

/** What stands in the middle of words. Read by another set, "JŸrgen" has a capital there, and "J³rgen" a sign. */
const WITHIN_WORDS = /[ß-öø-ÿœšž‘’–—…•\u00A0](?<=\p{L}.)(?=\p{Ll})/gu;

function characterSetOf(bytes: Buffer): string {
  // A text in UTF-8 with few accents looks much like others to the detector. No other text is valid by chance.
  if (isUtf8(bytes) && !OTHERWISE.some((code) => bytes.includes(code))) return "UTF-8";
  const text = bytes.toString("latin1");
  const start = Math.max(0, text.search(/[\x80-\xff]/) - BEFORE);
  const [found] = analyse(bytes.subarray(start, start + SAMPLE));
  const isMistaken = found?.lang === "ro" && !isCentral(text);
  if (found && !LATIN.has(found.name) && !isMistaken && encodingExists(found.name)) return found.name;
  // Only office programs on a Mac still end lines with this sign alone, and scripts on Windows write it twice. Cells can have others.
  if (/^[^\r\n]*\r(?![\r\n])/.test(text)) return "macintosh";
  const fitting = (set: string): number => decode(bytes, set).match(WITHIN_WORDS)?.length ?? 0;
  return maxBy(WESTERN, fitting) ?? "windows-1252";
}

/**
 * The text in a file of any character set. Some programs write "é" as an "e" with an accent of its own, which looks the
 * same but is found by nobody who types it.
 */
export const decodeText = (bytes: Buffer): string => decode(bytes, characterSetOf(bytes)).normalize("NFC");
