/*
 * The list of languages a browser sends decides between comma and semicolon, and with it the
 * decimal mark; the negative number stays a number.
 */
import { csvLineFor } from "korvessa-utilities/common/csv";
import { expect, test } from "vitest";

test.each([
  [["en-US,en;q=0.9", "en-GB", "es-419,es;q=0.9", "ja", "*", undefined], '"a;b",-1.5\r\n'],
  [["de-DE,de;q=0.9,en;q=0.8", "fr", "sv-SE", "nb", "it-IT", "es-ES", "de-CH"], '"a;b";-1,5\r\n'],
])("the table programs of %j put each value of a line into a cell", (languages, line) => {
  for (const language of languages) expect(csvLineFor(language)(["a;b", -1.5])).toBe(line);
});
