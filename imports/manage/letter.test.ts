/*
 * Writes bytes to one reused file in a temporary folder and reads them back through `readLetter`,
 * for texts that must arrive unchanged and for those that must be refused.
 */
import { writeFileSync } from "node:fs";
import { join } from "node:path";
import { readLetter } from "imports/manage/letter";
import { testFolder } from "korvessa-platform/store/testing";
import { expect, test } from "vitest";

const file = join(testFolder(), "news.txt");

const read = (bytes: string | Buffer) => {
  writeFileSync(file, bytes);
  return readLetter("News", file, "").text;
};

test("a mail's text is read as whatever program has written it", () => {
  const text = "{{ community_name }}\n\nSaal Süd";
  const windows = text.replaceAll("\n", "\r\n");
  // In latin1 "ü" is the single byte 0xFC, in UTF-16 two bytes after a byte order mark; mark and
  // carriage returns must both be gone.
  for (const bytes of [text, Buffer.from(windows, "latin1"), Buffer.from(`\uFEFF${windows}`, "utf16le")])
    expect(read(bytes)).toBe(text);
});

test.each([
  ["PK\u0003\u0004\u0014\0\u0006 [Content_Types].xml", "no plain text"],
  ["{\\rtf1\\ansi Saal}", "no plain text"],
  [" \n", "empty"],
  ["Dear {{ first_name }},", "cannot fill {{ first_name }}, only {{ community_name }}, "],
  ["Dear {{First name}},", "cannot fill {{ First name }}"],
])("%j reaches nobody", (text, reason) => {
  expect(() => read(text)).toThrow(reason);
});
