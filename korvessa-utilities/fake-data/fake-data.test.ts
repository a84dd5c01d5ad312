/*
 * Draws samples a hundred times each and holds every result against a pattern, since a single draw
 * could miss the rare cases. The second test leaves the sample data aside and tries the lookup by
 * tags on a generator of its own. A word added to the lists must fit these patterns, or a test
 * fails only in the runs that happen to draw it.
 */
import faker from "korvessa-utilities/fake-data/faker";
import { createGenerator } from "korvessa-utilities/lib/tagged-values";
import { times } from "korvessa-vendor/lodash";
import { expect, test } from "vitest";

const day = new Date("2030-01-01T00:00:00Z");

// Each row holds a name, a draw and the pattern for its text. A colour without a base stays
// between 00 and 80 in each part, the half of a number up to 256.
test.each<[string, () => unknown, RegExp]>([
  ["a zip code", () => faker.address.zipCode(), /^[1-9]\d{4}$/],
  ["a street", () => faker.address.streetName(), /^[A-Z][\w']+ [A-Z][a-z]+$/],
  ["a phone number", () => faker.phoneNumber(), /^[1-9]{3}-\d{3}-\d{4}$/],
  ["a company", () => faker.company(), / (Inc|and Sons|LLC|Group)$/],
  ["a product", () => faker.commerce.productName(), /^\w+ \w+ \w+$/],
  ["a colour", () => faker.internet.color(), /^#(([0-7][\da-f]|80)){3}$/],
  ["a domain", () => faker.internet.domainName(), /^[a-z]+\.[a-z]+$/],
  [
    "an address that nobody has",
    () => faker.email({ lastName: "O'Brien Lee" }),
    /^[a-z]+-o-?brien-lee@example\.\w+$/,
  ],
  ["a user name", () => faker.internet.generateUserName(), /^[\w.]+$/],
  ["a memorable password", () => faker.password({ memorable: true }), /^([b-df-hj-np-tv-z][aeiou]){7}[a-z]$/],
  ["a password of a pattern", () => faker.password({ pattern: /\d/g, len: 6 }), /^\d{6}$/],
  ["a password with a long beginning", () => faker.password({ prefix: "abcdef", len: 3 }), /^abcdef$/],
  ["no letters after the name", () => faker.credentials({ blankRate: 1 }), /^$/],
  ["letters after the name", () => faker.credentials({ blankRate: 0 }), /./],
  ["a sentence", () => faker.lorem.sentence({ subordinate: false }), /^[A-Z][a-z ]+\.$/],
  ["a day before", () => JSON.stringify(faker.datePast({ refDate: day })), /^"2029/],
])("%s", (_, draw, expected) => {
  for (const value of times(100, draw)) expect(value).toMatch(expected);
});

// A stored function is called with the options given, and a plain value is handed back. Tags that
// no value has together lead to undefined, while one tag alone draws from all values that bear it.
test("values are found by their tags in any order, and only where there are some", () => {
  const generator = createGenerator();
  generator.addValue("he", ["person", "male"]);
  generator.addValue(({ name = "she" } = {}) => name, ["person", "female"]);
  expect(generator["female"]?.["person"]?.({ name: "Ann" })).toBe("Ann");
  expect(generator["person"]?.["male"]?.()).toBe("he");
  expect(generator["male"]?.["female"]).toBeUndefined();
  expect(new Set(times(100, () => generator["person"]?.()))).toEqual(new Set(["he", "she"]));
});
