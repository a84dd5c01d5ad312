/*
 * Checks that the ways to type a name find each other, and that folding does not go so far as to
 * confuse words whose marks are letters. The last test compares foldings across two whole planes
 * of characters.
 */
import { containsText, foldedText } from "korvessa-platform/documents/folded-text";
import { expect, test } from "vitest";

/** Each finds the others, as a whole and by a part. */
const SAME: readonly (readonly string[])[] = [
  ["Tomás Herrera", "tomas herrera", "TOMÁS HERRERA", "Toma\u0301s Herrera"],
  ["Straße", "STRASSE", "strasse", "STRAẞE"],
  ["Søren Ærø", "soren aero", "SØREN ÆRØ"],
  ["Michał Żółć", "michal zolc"],
  ["Işık İnan", "isik inan", "IŞIK İNAN", "ışık inan"],
  ["Nguyễn Thị Đào", "nguyen thi dao"],
  ["Sinéad O’Brien‑Lee", "sinead o'brien-lee", "Sinead O´Brien–Lee", "sinead obrien-lee"],
  ["Moira O'Neill", "moira oneill", "Moira O’Neill"],
  ["Γιώργος", "ΓΙΩΡΓΟΣ", "γιωργοσ"],
  ["Артём Гай", "артем гаи", "АРТЁМ ГАЙ"],
  ["מֹשֶׁה", "משה"],
  ["محمّد", "محمد"],
  ["한지민", "한지민".normalize("NFD")],
  ["Ｔａｎａｋａ", "tanaka"],
];

// Every pair in a row is tried. Cutting the first character and adding blanks tests parts and
// trimming at once: "tanaka" is looked for as " anaka ".
test.each(SAME)("%s is found however it is typed", (...ways) => {
  for (const text of ways)
    for (const typed of ways)
      expect([text, typed, containsText(text, ` ${typed.slice(1)} `)]).toContain(true);
});

test("marks that are letters in their script count", () => {
  expect(containsText("राम", "रोम")).toBe(false);
  expect(containsText("สม", "สุม")).toBe(false);
});

test("no character is lost between its ways to be written", () => {
  // Collected instead of expected one by one, so that a failure shows every differing character.
  const differing: string[] = [];
  for (let code = 1; code < 0x20000; code++) {
    // Surrogates are halves of pairs and no characters by themselves.
    if (code >= 0xd800 && code < 0xe000) continue;
    const text = String.fromCodePoint(code);
    const ways = [text.toLowerCase(), text.toUpperCase(), text.normalize("NFD"), text.normalize("NFC")];
    if (ways.some((way) => foldedText(way) !== foldedText(text))) differing.push(text);
  }
  expect(differing).toEqual([]);
});
