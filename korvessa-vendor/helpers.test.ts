/*
 * Checks the small helpers by fixed inputs and results: lists and merging, colours, CSS
 * arithmetic, dates and durations, units of relative time, patterns, encryption, slugs and the
 * cleaning of HTML. The pattern test also measures time, since a regular expression can be right
 * and still far too slow.
 */
import { shortest } from "korvessa-platform/testing/measuring";
import { expect, test } from "vitest";
import { calculate } from "korvessa-vendor/css-math";
import { decryptAes, encryptAes, hmac } from "korvessa-vendor/crypto";
import { getPurifier } from "korvessa-vendor/dompurify";
import { exists, isArrayOfObjectEqual, mergeWithoutCombiningArrays } from "korvessa-vendor/lodash";
import moment from "korvessa-vendor/moment-timezone";
import { darken, lighten, opacify, parseToRgb, rgba, transparentize } from "korvessa-vendor/polished";
import { selectUnit } from "korvessa-vendor/react-intl";
import { RegEx } from "korvessa-vendor/simpl-schema/patterns";
import slug from "korvessa-vendor/slugs";

test("lists are equal whatever their order and repetition; merged lists are taken whole", () => {
  // Only undefined counts as not existing; null, 0, false and the empty string do exist.
  expect([null, 0, false, "", undefined].map(exists)).toEqual([true, true, true, true, false]);
  expect(isArrayOfObjectEqual([{ a: 1 }, { b: 2 }], [{ b: 2 }, { a: 1 }, { a: 1 }])).toBe(true);
  expect(isArrayOfObjectEqual(undefined, [])).toBe(true);
  expect(isArrayOfObjectEqual(undefined, [{ a: 1 }])).toBe(false);
  // The second list replaces the first, while the objects under `x` are joined key by key.
  expect(
    mergeWithoutCombiningArrays({ tags: ["a", "b"], x: { y: 1 } }, { tags: ["c"], x: { z: 2 } }),
  ).toEqual({
    tags: ["c"],
    x: { y: 1, z: 2 },
  });
});

test("colour functions leave what is no colour to change", () => {
  expect([darken(0.1, null), lighten(0.1, undefined), transparentize(0.5, "transparent")]).toEqual([
    null,
    undefined,
    "transparent",
  ]);
  expect([darken(0.1, "inherit"), opacify(0.1, "unset"), rgba("initial", 0.1)]).toEqual([
    "inherit",
    "unset",
    "initial",
  ]);
  expect(parseToRgb("inherit").alpha).toBe(0);
  // `darken` and `lighten` hand a missing colour back, but `rgba` throws for one.
  expect(() => rgba(undefined, 0.1)).toThrow("A colour is missing");
  // White has a lightness of 100%; 0.2 less is 80%, which is #ccc.
  expect([darken(0.2, "#fff"), transparentize(0.5, "#000")]).toEqual(["#ccc", "rgba(0,0,0,0.5)"]);
  // The keyword counts in any case of its letters. The `hsl()` has plain numbers where this form
  // wants percentages, and comes back as given.
  expect([darken(0.1, "Transparent"), rgba("hsl(9, 9, 9)", 0.1)]).toEqual(["Transparent", "hsl(9, 9, 9)"]);
});

// Equal units cancel in a division, so 10px/4px is a bare 2.5. Rounding to six places turns the
// 0.30000000000000004 of the em sum into 0.3. The last two cannot be counted and stay a `calc()`.
test.each([
  ["14px + 2", "16px"],
  ["500px - 0", "500px"],
  ["16px * 0.5", "8px"],
  ["2 * (3px + 1px) / 4", "2px"],
  ["-4px + 1", "-3px"],
  ["10px/4px", "2.5"],
  ["0.1em + 0.2em", "0.3em"],
  ["100% - 20px", "calc(100% - 20px)"],
  ["undefined + 2", "calc(undefined + 2)"],
])("%s is %s", (expression, value) => expect(calculate(expression)).toBe(value));

test("dates keep the zones of past years, walk a range and print durations", () => {
  expect(moment.tz("2012-07-01T12:00:00Z", "Europe/Berlin").format("HH:mm z")).toBe("14:00 CEST");
  const range = moment.range("2026-01-31T00:00:00", "2026-04-30T00:00:00");
  // Each month is counted from the 31st of the start: February is cut to 28, yet March has its 31
  // again.
  expect(Array.from(range.by("months"), (date) => date.date())).toEqual([31, 28, 31, 30]);
  // An hour in steps of 15 minutes gives 0, 15, 30 and 45; the end at 60 is left out.
  expect([...moment.range(0, 60 * 60_000).by("minutes", { step: 15, excludeEnd: true })]).toHaveLength(4);
  expect(moment.duration(90, "minutes").format("hh:mm", { trim: false })).toBe("01:30");
  // Minutes are the largest unit of this format, so they take in the whole hour: 75, not 15.
  expect(moment.duration(75, "minutes").format("mm:ss")).toBe("75:00");
  // The sign stands before the first unit even when that is zero, and the 15 seconds left over are
  // dropped.
  expect(moment.duration(-75, "seconds").format("h[h] m[m]")).toBe("-0h 1m");
});

// 23 hours already read as one day, and 90 seconds ago as one minute, not two.
test.each([
  [-3 * 86_400, { unit: "day", value: -3 }],
  [0, { unit: "second", value: 0 }],
  [-90, { unit: "minute", value: -1 }],
  [23 * 3600, { unit: "day", value: 1 }],
  [-400 * 86_400, { unit: "year", value: -1 }],
])("%i seconds read best as %o", (seconds, best) => expect(selectUnit(seconds * 1000, 0)).toEqual(best));

test.each([
  ["Id", "23456789ABCDEFGHJ", "0123456789ABCDEFG"],
  ["Email", "ada.lovelace+x@mail.example.org", "ada@localhost"],
  ["Url", "https://user:pw@münchen.de:8080/a?b#c", "javascript:alert(1)//http://a.de"],
  ["Url", "http://localhost:3000/files/1", "http://a b.de"],
] as const)("the pattern %s takes %s, not %s, and answers at once", (name, right, wrong) => {
  expect([RegEx[name].test(right), RegEx[name].test(wrong)]).toEqual([true, false]);
  // Long repetitions with a blank at the end make a backtracking pattern try very many ways before
  // it gives up. The answers do not matter here, only the time.
  const readHostile = () => {
    for (const text of ["a", "a.", "a@", "http://a", "a-", ":", "@"])
      RegEx[name].test(`http://${text.repeat(10_000)} `);
  };
  expect(shortest(readHostile, 200)).toBeLessThan(200);
});

test("texts encrypted by the common command-line tool can be read, and wrong keys fail", () => {
  const foreign = "U2FsdGVkX1/fxeNHgy8SW7mxctZOslgR6jthlUHEJeg=";
  expect(decryptAes(foreign, "key")).toBe("Secret text");
  // The letters outside ASCII show that the text's encoding survives the way there and back.
  expect(decryptAes(encryptAes("Grüße", "key"), "key")).toBe("Grüße");
  expect(() => decryptAes(foreign, "other")).toThrow();
  // SHA-256 gives 32 bytes, which are 64 hexadecimal digits.
  expect(hmac("sha256", "text", "key")).toHaveLength(64);
});

test("addresses and markup from members are made safe", () => {
  // The umlaut loses its dots and the apostrophe vanishes without a gap, while the blanks around
  // `&` and the sign itself become one hyphen.
  expect(slug("  Über uns & Ada’s Team ")).toBe("uber-uns-adas-team");
  // The handler and the script element with its content go; the paragraph and its own text stay.
  expect(getPurifier().sanitize('<p onclick="x()">a<script>x()</script></p>')).toBe("<p>a</p>");
});
