/*
 * Holds the JSON form of values to fixed texts and checks that reading, copying and comparing
 * agree with it. Tables of cases feed the round trip and the comparison; the tests between them
 * cover long byte arrays, copies and values that must be refused.
 */
import { clone, equals, fromJson, parse, stringify, toJson } from "korvessa-platform/ejson";
import { expect, test } from "vitest";

// An object is wrapped in $escape only when a reserved key is its sole key. In the fifth case the
// outer and the inner object both qualify, so two wrappers join the $escape of the data.
test.each<[unknown, string]>([
  [{ b: new Date(5), a: [1, "x", null, true] }, '{"b":{"$date":5},"a":[1,"x",null,true]}'],
  [new Uint8Array([1, 2, 255]), '{"$binary":"AQL/"}'],
  [[Number.NaN, Infinity, -Infinity, -0.5], '[{"$InfNaN":0},{"$InfNaN":1},{"$InfNaN":-1},-0.5]'],
  [{ $date: 5 }, '{"$escape":{"$date":5}}'],
  [{ $escape: { $date: new Date(1) } }, '{"$escape":{"$escape":{"$escape":{"$date":{"$date":1}}}}}'],
  [{ $date: 5, other: 1 }, '{"$date":5,"other":1}'],
  [new Date(Number.NaN), '{"$date":null}'],
  [{ "a.b": 1, $c: "ä\u2028" }, '{"a.b":1,"$c":"ä\u2028"}'],
])("%j travels as text and comes back", (value, text) => {
  expect(stringify(value)).toBe(text);
  expect(parse(text)).toEqual(value);
  expect(fromJson(toJson(value))).toEqual(value);
  expect(equals(clone(value), value)).toBe(true);
});

test("a long byte array survives", () => {
  // 100,000 bytes take 13 pieces of 8192. As 251 does not divide 8192, neighbouring pieces differ,
  // and a lost or swapped one would show.
  const bytes = Uint8Array.from({ length: 100_000 }, (_, index) => index % 251);
  expect(equals(parse(stringify(bytes)), bytes)).toBe(true);
});

test("a copy is what the text would bring back, and shares nothing", () => {
  class Person {
    name = "Ada";
    greet = () => this.name;
    born = new Date(1);
    gone = undefined;
  }
  const value = { person: new Person(), list: [undefined, { a: 1 }], moment: { toJSON: () => "now" } };
  const copy = clone(value);
  expect(copy).toEqual(parse(stringify(value)));
  expect(copy).toEqual({ person: { name: "Ada", born: new Date(1) }, list: [null, { a: 1 }], moment: "now" });
  expect(copy.person.born).not.toBe(value.person.born);
});

test('a key "__proto__" is refused on every way, however it is written', () => {
  for (const text of [
    '{"__proto__":{"isAdmin":true}}',
    '[{"a":{"\\u005f_proto__":1}}]',
    '{"$escape":{"__proto__":1}}',
  ])
    expect(() => parse(text)).toThrow(/__proto__/);
  // JSON.parse makes "__proto__" a field of its own; in an object literal it would set the
  // prototype, and the key check would not see it.
  const hostile: unknown = JSON.parse('{"a":{"__proto__":{"isAdmin":true}}}');
  expect(() => stringify(hostile)).toThrow(/__proto__/);
  expect(() => clone(hostile)).toThrow(/__proto__/);
});

test("what would silently lose its content is refused", () => {
  for (const value of [/x/, new Map(), new Set(), 5n]) expect(() => stringify({ value })).toThrow(TypeError);
});

test.each<[unknown, unknown, boolean]>([
  [{ a: 1, b: 2 }, { b: 2, a: 1 }, true],
  [{ a: 1, b: undefined }, { a: 1 }, true],
  [{ a: undefined }, { b: undefined }, true],
  [{ a: null }, {}, false],
  [[1, 2], [2, 1], false],
  [[], {}, false],
  [new Date(1), new Date(1), true],
  [new Date(1), 1, false],
  [new Uint8Array([1]), [1], false],
  [Number.NaN, Number.NaN, true],
  [{ constructor: 1 }, {}, false],
])("equal content: %j and %j", (one, other, expected) => {
  expect(equals(one, other)).toBe(expected);
  // The fields of the second argument are only counted: for {} against {a: null} the count ends at
  // -1.
  expect(equals(other, one)).toBe(expected);
});
