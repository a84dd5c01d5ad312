import { type Fields, isFields } from "korvessa-platform/ejson";
import { Id, Integer, Schema, schema } from "korvessa-schema/schema";
import { hasMany, hasOne } from "korvessa-schema/utils/associations";
import { colorRegEx } from "korvessa-utilities/common/regex";
import { RegEx } from "korvessa-vendor/simpl-schema/patterns";

const ID = "abcdefghijkmnopqr";
const ROUNDS = 40;
const TURN = 500;

/** The kinds of fields of which both documents consist, and how many of each they have. */
type Size = Readonly<{
  texts: number;
  flags: number;
  counts: number;
  colors: number;
  lists: number;
  inner: number;
}>;

const namesOf = (kind: string, count: number): string[] =>
  Array.from({ length: count }, (_, index) => kind + index);

const entry = schema({
  title: { type: String, max: 100 },
  url: { type: String, optional: true },
  isOpen: Boolean,
});

function describe({ texts, flags, counts, colors, lists, inner }: Size): Schema<object> {
  const all = (kind: string, count: number, field: object) =>
    namesOf(kind, count).map((name) => [name, field]);
  const own = new Schema({
    communityId: Id,
    createdAt: { type: Date, optional: true },
    ...Object.fromEntries([
      ...all("text", texts, { type: String, optional: true, max: 200 }),
      ...all("flag", flags, { type: Boolean, optional: true }),
      ...all("count", counts, { type: Integer, min: 0, defaultValue: 0 }),
      ...all("color", colors, { type: String, optional: true, regEx: colorRegEx }),
      ...all("inner", inner, { type: entry, optional: true }),
    ]),
  });
  return namesOf("list", lists)
    .reduce((described, name) => described.extend(hasMany(name, { optional: true })), own)
    .extend(hasOne("parent", { optional: true }));
}

const documentOf = ({ texts, flags, colors, lists, inner }: Size): Fields => ({
  communityId: ID,
  createdAt: new Date(),
  parentId: ID,
  ...Object.fromEntries([
    ...namesOf("text", texts).map((name) => [name, "What somebody has typed "]),
    ...namesOf("flag", flags).map((name) => [name, true]),
    ...namesOf("color", colors).map((name) => [name, "#1877E2"]),
    ...namesOf("list", lists).map((name) => [`${name}Ids`, [ID, ID, ID]]),
    ...namesOf("inner", inner).map((name) => [name, { title: "A title", url: "/path", isOpen: true }]),
  ]),
});

const isId = (value: unknown): value is string => typeof value === "string" && RegEx.Id.test(value);

/** The same document cleaned and checked by code that was written for it alone. */
function byHand({ texts, flags, counts, colors, lists, inner }: Size): (given: Fields) => Fields {
  const names = {
    texts: namesOf("text", texts),
    flags: namesOf("flag", flags),
    counts: namesOf("count", counts),
    colors: namesOf("color", colors),
    lists: namesOf("list", lists).map((name) => `${name}Ids`),
    inner: namesOf("inner", inner),
  };
  const refuse = (name: string): never => {
    throw new TypeError(`${name} is wrong`);
  };
  const trimmed = (value: unknown, name: string, max: number): string | undefined => {
    if (typeof value !== "string") return value === undefined ? undefined : refuse(name);
    const text = value.trim();
    return text.length > max ? refuse(name) : text || undefined;
  };
  return (given) => {
    const { communityId, createdAt, parentId } = given;
    if (!isId(communityId) || !isId(parentId) || !(createdAt instanceof Date)) return refuse("communityId");
    const document: Fields = { communityId, createdAt, parentId };
    for (const name of names.texts) {
      const text = trimmed(given[name], name, 200);
      if (text !== undefined) document[name] = text;
    }
    for (const name of names.flags) {
      const value = given[name];
      if (typeof value === "boolean") document[name] = value;
      else if (value !== undefined) refuse(name);
    }
    for (const name of names.counts) {
      const value = given[name] ?? 0;
      if (typeof value !== "number" || !Number.isInteger(value) || value < 0) refuse(name);
      document[name] = value;
    }
    for (const name of names.colors) {
      const value = trimmed(given[name], name, 100);
      if (value !== undefined && !colorRegEx.test(value)) refuse(name);
      if (value !== undefined) document[name] = value;
    }
    for (const name of names.lists) {
      const ids = given[name];
      if (Array.isArray(ids) && ids.every(isId)) document[name] = [...ids];
      else if (ids !== undefined) refuse(name);
    }
    for (const name of names.inner) {
      const value = given[name];
      if (value === undefined) continue;
      if (!isFields(value) || typeof value["isOpen"] !== "boolean") return refuse(name);
      const { isOpen } = value;
      document[name] = {
        title: trimmed(value["title"], name, 100),
        url: trimmed(value["url"], name, 1000),
        isOpen,
      };
    }
    return document;
  };
}

/** How many times as long the one takes as the other: the middle of many short turns, one after the other. */
function compare(one: () => void, other: () => void): number {
  const time = (work: () => void): number => {
    const begin = performance.now();
    for (let turn = 0; turn < TURN; turn++) work();
    return performance.now() - begin;
  };
  const ratios = Array.from({ length: ROUNDS }, () => time(one) / time(other));
  return ratios.toSorted((a, b) => a - b)[ROUNDS / 2] ?? Number.NaN;
}

function measure(size: Size): number {
  const described = describe(size);
  const document = documentOf(size);
  const check = byHand(size);
  const bySchema = (): void => {
    const cleaned = described.clean(document, { write: "insert" });
    described.validate(cleaned, { write: "insert" });
  };
  return compare(bySchema, () => void check(document));
}

const profile: Size = { texts: 16, flags: 10, counts: 5, colors: 0, lists: 3, inner: 3 };
const widget: Size = { texts: 12, flags: 14, counts: 2, colors: 6, lists: 2, inner: 1 };

export const benches = [
  {
    name: "cleaning and checking a person's profile ÷ by hand",
    goal: 5,
    atMost: true,
    measure: () => measure(profile),
  },
  {
    name: "cleaning and checking a widget's configuration ÷ by hand",
    goal: 5,
    atMost: true,
    measure: () => measure(widget),
  },
];
