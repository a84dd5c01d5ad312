import type { Form, Offers } from "imports/startup/hostile/testing/offers";
import type { Fields } from "korvessa-platform/ejson";
import { range } from "korvessa-vendor/lodash";

/** What texts consist of: letters, a sign that unfolds into eighteen, markup, signs of patterns. */
const PIECES = { letters: "e", unfolding: "\ufdfa", markup: "<b a='", patterns: "(a+)+$" } as const;

type Style = keyof typeof PIECES | "lists";
const STYLES: readonly Style[] = ["letters", "unfolding", "markup", "patterns", "lists"];

export type Named = Readonly<{ name: string; message: object }>;

/** Ids that exist, by the names of the fields that hold them. */
type Known = Readonly<Record<string, string | undefined>>;

type Making = Readonly<{ style: Style; known: Known; bytes: number }>;

const ID_LENGTH = 17;
const idOf = (number: number): string => String(number).padStart(ID_LENGTH, "a");
/** An id, its quotation marks and a comma. */
const ID_BYTES = ID_LENGTH + 3;

/** What conditions on a list's records need to be such: a field that many have, and how it is compared. */
const FIXED: Readonly<Fields> = {
  field: "description",
  comparator: "$regex",
  order: 1,
  elemMatch: undefined,
};

const insideOf = (form: Form): readonly Form[] => {
  if ("list" in form) return [form.list];
  return "fields" in form ? Object.values(form.fields) : [];
};

/** How many texts, or lists, share the room in a message. */
const countLong = (form: Form, style: Style): number =>
  ((style === "lists" ? "list" : "text") in form ? 1 : 0) +
  insideOf(form).reduce((sum, inner) => sum + countLong(inner, style), 0);

function textOf(most: number, { style, bytes }: Making): string {
  if (style === "lists") return "aa";
  const piece = PIECES[style];
  return piece.repeat(Math.max(1, Math.floor(bytes / Buffer.byteLength(piece)))).slice(0, most);
}

/** A value of this form, with texts or lists as long as they may be. */
function valueOf(form: Form, name: string, making: Making): unknown {
  const { known, style, bytes } = making;
  if ("isId" in form) return known[name] ?? idOf(0);
  if ("text" in form) return textOf(form.text, making);
  if ("fields" in form)
    return Object.fromEntries(
      Object.entries(form.fields).map(([inner, each]) => [
        inner,
        Object.hasOwn(FIXED, inner) ? FIXED[inner] : valueOf(each, inner, making),
      ]),
    );
  if (!("list" in form)) return form.value;
  if (style !== "lists") return [valueOf(form.list, "", making)];
  if ("text" in form.list || "isId" in form.list)
    return range(Math.min(form.most, Math.floor(bytes / ID_BYTES))).map(idOf);
  const item = valueOf(form.list, "", making);
  // With a comma after each.
  const count = Math.min(form.most, Math.floor(bytes / (Buffer.byteLength(JSON.stringify(item)) + 1)));
  return Array.from({ length: Math.max(1, count) }, () => item);
}

/** Publications ask the same queries as `meta/counts` does: they get what costs most. */
const OF_PUBLICATIONS: readonly Style[] = ["unfolding", "lists"];
const SEARCHED = ["people-profiles", "meetings", "organizations-profiles"];

type Place = Readonly<{ scope: Fields; known: Known }>;

/** Everything that one may ask of a server, each with texts and lists as long as a message of so many bytes can hold. */
export function* messagesFor(
  { methods, publications, terms }: Offers,
  { scope, known }: Place,
  bytes: number,
): Generator<Named> {
  const method = (name: string, what: string, argument: object): Named => ({
    name: `${name}, ${what}`,
    message: { msg: "method", method: name, params: [{ ...argument, ...scope }] },
  });
  for (const style of STYLES) {
    for (const [name, form] of Object.entries(methods)) {
      const making = { style, known, bytes: bytes / Math.max(1, countLong(form, style)) };
      yield method(name, style, Object(valueOf(form, "", making)));
    }
    for (const [term, form] of Object.entries(terms)) {
      if (countLong(form, style) === 0 || term in scope) continue;
      const making = { style, known: {}, bytes: bytes / countLong(form, style) };
      const asked = { [term]: valueOf(form, term, making) };
      for (const collectionName of SEARCHED)
        yield method("meta/counts", `${collectionName} by ${term}, ${style}`, { collectionName, ...asked });
      if (!OF_PUBLICATIONS.includes(style)) continue;
      for (const name of publications) {
        const params = [{ ...known, limit: 20, ...asked, ...scope }];
        yield { name: `${name} by ${term}, ${style}`, message: { msg: "sub", name, params } };
      }
    }
  }
}
