/*
 * Follows an uploaded file from its bytes to its records. `readCsvFile` fetches it from a scripted
 * outside system, `decodeText` finds the character set, and `convertToJson` parts the rows and
 * names the cells by the first one. The tests of cells and headers give texts straight to that
 * last step. Those of character sets encode a known text and expect the same one back, and the
 * final test covers jobs that are refused.
 */
import readCsvFile, { convertToJson } from "korvessa-importer/server/adapters/csv/csv-adapter";
import { decodeText } from "korvessa-importer/server/adapters/csv/decode-text";
import { Refusal, startOutsideSystem } from "korvessa-importer/server/adapters/testing/outside-system";
import { encode } from "korvessa-vendor/iconv-lite";
import { expect, test } from "vitest";

// An omitted column does not count as a name that others could hide: "c.d" is nested although "c"
// is there, while "a.b" stays whole because "a" is kept. Of two columns named "a" an empty cell
// does not replace the "1" before it. Two short rows pass even without a last line end, as the
// file then seems to leave out empty cells throughout.
test.each([
  [
    "cells",
    'a,b\n " x ""y"", z " ,\r\n\n1,"two\nlines"',
    [
      { a: 'x "y", z', b: "" },
      { a: "1", b: "two\nlines" },
    ],
  ],
  ["a quote within a cell", 'size\n5" pipe', [{ size: '5" pipe' }]],
  ["only a header", "a,b\n", []],
  ["nothing", "", []],
  ["columns without a name", "a,,\n1,2,3,4", [{ a: "1", field2: "2", field3: "3", field4: "4" }]],
  ["two columns with one name", "a,a\n1,\n1,2", [{ a: "1" }, { a: "2" }]],
  ["a short row", "a,b\n1\n", [{ a: "1" }]],
  ["short rows, the last without a line end", "a,b\n1\n2", [{ a: "1" }, { a: "2" }]],
  ["nested columns", "address.city,address.zip\nOslo,0150", [{ address: { city: "Oslo", zip: "0150" } }]],
  [
    "points that part nothing, or would lose a column",
    "Tel.,a,a.b,*omit*c,c.d\n1,2,3,4,5",
    [{ "Tel.": "1", a: "2", "a.b": "3", c: { d: "5" } }],
  ],
  [
    "marks",
    "*flat*address.city,*omit*x,number#!n,number#!m,string#!s,number#!e\nOslo,1,2.5,none,7,",
    [{ "address.city": "Oslo", n: 2.5, m: "none", s: "7", e: "" }],
  ],
])("%s", async (_what, text, records) => {
  expect(await convertToJson(text)).toEqual(records);
});

test("headers from outside give no record a prototype, and reach nothing that all records share", async () => {
  const [record = {}] = await convertToJson("__proto__,__proto__.isAdmin,constructor.isAdmin\n1,2,3");
  expect(Object.getPrototypeOf(record)).toBe(Object.prototype);
  // A name with the part "__proto__" gives way to the number of its column. "constructor" is
  // nested like any other name, but in a new object of the record's own, not in the inherited
  // `Object`.
  expect(record).toEqual({ field1: "1", field2: "2", constructor: { isAdmin: "3" } });
  expect(Reflect.get(Object, "isAdmin")).toBeUndefined();
});

test("a text that ends within quotes, or within its last row, is refused", async () => {
  // The first text ends in an open quote, which the parser reports. The second has a single short
  // row, at its very end and without a line end, which `convertToJson` takes for a file that was
  // cut off.
  for (const text of ['a\n"b', "a,b\n1,2\n3"])
    await expect(convertToJson(text)).rejects.toMatchObject({
      detail: "It is incomplete, and nothing was imported: it ends in the middle of a row.",
    });
});

const PEOPLE = "name,city\nJosé Muñoz,São Paulo\nZoë “Zo” Müller,Köln – Süd\n";

test.each([
  ["UTF-8", PEOPLE],
  ["UTF-16LE", PEOPLE],
  ["windows-1252", PEOPLE],
  ["macintosh", PEOPLE.replaceAll("\n", "\r")],
  ["windows-1251", "name,city\nАнна Каренина,Москва\nЛев Толстой,Ясная Поляна\n"],
  ["Shift_JIS", "name,city\n山田太郎さん,東京都\nカタカナ,大阪市にある\n"],
])("an uploaded file in %s is read", async (characterSet, text) => {
  // The zero bytes beside its plain letters keep UTF-16LE from passing as UTF-8, which the bytes
  // alone might do.
  const file = encode(text, characterSet, { addBOM: characterSet === "UTF-16LE" });
  const { root } = await startOutsideSystem(() => file);
  const records = await readCsvFile({
    dataSource: "FileUpload",
    fileInfo: { fileType: "CSV", fileUrl: `${root}/people.csv` },
  });
  expect(records).toEqual(await convertToJson(text));
  // Both sides of the comparison above come from `convertToJson`, so they would also be equal if
  // it found no rows.
  expect(records).toHaveLength(2);
});

const WESTERN = ["Jürgen Groß", "Hélène Lefèvre", "José Muñoz", "João Simões", "Bjørn Ødegård", "Pär Öberg"];

// Most rows turn on a few letters. "Łukasz" in windows-1250 reads "£ukasz" in a western set, a
// sign of central Europe. "Ayşe Yıldırım" reads "Ayþe Yýldýrým", with three Turkish signs and none
// against them. In the last row the apostrophe in "don’t" and the fixed space in "for all" count
// as standing within words; the space after "10" does not, as no letter comes before it.
test.each([
  ["macintosh", `name\r${WESTERN.join("\r")}\r"two\nlines"\r`],
  ...["windows-1252", "cp850", "macintosh"].map((set) => [set, `name\r\n${WESTERN.join("\r\n")}\r\n`]),
  // The detector takes this list for a Romanian one.
  [
    "windows-1252",
    "name,mail\r\nHélène Lefèvre,a@a.example\r\nKäthe Groß,b@a.example\r\nBjørn Ødegård,c@a.example\r\n",
  ],
  [
    "windows-1250",
    "Nume;Companie\r\nRăzvan Stănescu;Portul Mangalia\r\nMădălina Căpraru;Primăria din Tulcea\r\n",
  ],
  ...["Łukasz Wiśniewski", "Jiří Dvořák", "Gergő Szűcs", "Ana Kovačić", "Peter Mináč"].map((name) => [
    "windows-1250",
    `Name,Company\r\n${name},Acme\r\nHelen Smith,Acme\r\n`,
  ]),
  ...["Søren Kjær", "Hélène Rivière", "Nicolò Cantù", "João Muñoz", "Kari Bøe", "Noè Macrì", "Tõnu Jõgi"].map(
    (name) => ["windows-1252", `Name,Company\r\n${name},Acme\r\nHelen Smith,Acme\r\n`],
  ),
  ...[
    ["windows-1251", "Иван Кузнецов"],
    ["windows-1253", "Άννα Παπαδοπούλου"],
    ["windows-1254", "Ayşe Yıldırım"],
    ["windows-1255", "שרה כהן מנמל אשדוד"],
  ].map(([characterSet = "", name = ""]) => [
    characterSet,
    `Name,E-mail,Company\r\n${name},a@mail.example,Harbour Trust\r\nHelen Smith,b@mail.example,City Council\r\n`,
  ]),
  // A script on Windows has ended its lines twice.
  ["windows-1252", "name\r\r\nJürgen Groß\r\r\n"],
  ["windows-1252", "name\r\nPort™ and sea… don’t miss it — 10\u00A0am, for\u00A0all\r\n"],
])("names in %s are told by the letters of their words: %j", (characterSet = "", text = "") => {
  expect(decodeText(encode(text, characterSet))).toBe(text);
});

test("letters are read as people type them, though their accents stand apart", () => {
  // These bytes are valid UTF-8, so no set is guessed; normalizing joins the "e" and its accent
  // into one character.
  expect(decodeText(Buffer.from("Zoe\u0308"))).toBe("Zo\u00EB");
});

test("accents that come late in a long file are read too", async () => {
  // The first accent comes after some 400,000 bytes, far beyond a sample of 32 KiB from the start.
  // The sample therefore begins 1024 bytes before that accent.
  const file = Buffer.concat([
    Buffer.from(`name\n${"Ada\n".repeat(100_000)}`),
    encode("Zoë\nJosé\n", "latin1"),
  ]);
  const { root: fileUrl } = await startOutsideSystem(() => file);
  const records = await readCsvFile({ dataSource: "FileUpload", fileInfo: { fileType: "CSV", fileUrl } });
  expect(records.slice(-2)).toEqual([{ name: "Zoë" }, { name: "José" }]);
});

test("a job that names no CSV file, or one that is gone, is refused with the reason", async () => {
  const { root: fileUrl } = await startOutsideSystem(() => {
    throw new Refusal(404);
  });
  const file = { fileType: "CSV", fileUrl };
  // The checks run in this order: source, type, then the request. Only the third job gets as far
  // as the server. Each reason is a thrown text, not an error, so it is compared as it is.
  const reasons = [
    readCsvFile({ dataSource: "DataFeed", fileInfo: file }),
    readCsvFile({ dataSource: "FileUpload", fileInfo: { ...file, fileType: "XLSX" } }),
    readCsvFile({ dataSource: "FileUpload", fileInfo: file }),
  ].map((reading) => reading.catch((reason: unknown) => reason));
  expect(await Promise.all(reasons)).toEqual([
    "Invalid data source in the import job.",
    "Invalid file type XLSX in the import job.",
    "Received status 404 - Not Found",
  ]);
});
