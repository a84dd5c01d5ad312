import type { Fields } from "korvessa-platform/ejson";
import { difference, pickBy } from "korvessa-vendor/lodash";

/** What a column fills that has the whole name. */
export const FULL_NAME: readonly string[] = ["firstName", "lastName"];

/** Whether one column fills all of a name. */
export const isFullName = (fields: unknown): boolean =>
  FULL_NAME.every((field) => [fields].flat().includes(field));

/** They begin a surname: "Jan / de Vries". */
const SMALL_WORD =
  /^(af|al|av|bin|da|das|de|dei|del|della|den|der|di|do|dos|du|el|ibn|la|le|ten|ter|van|von|zu|zum|zur)$/i;

/** These follow a whole name after a comma: "Ada Berg, PhD". */
const TITLE = /^([js]r|i{2,3}|iv|ph\.?\s?d|m\.?d|mba|m\.?sc)\b/i;

function partsOf(name: string): readonly [firstName: string, lastName: string] {
  const [given = "", family] = name.split(" / ");
  if (family) return [given, family];
  const [surname = "", first = ""] = name.split(/,\s*(.*)/);
  if (first && !TITLE.test(first)) return [first, surname];
  const words = surname.split(" ");
  const small = words.findIndex((word, index) => index > 0 && SMALL_WORD.test(word));
  const start = small > 0 ? small : Math.max(1, words.length - 1);
  const last = words.slice(start).join(" ");
  return [words.slice(0, start).join(" "), first ? `${last}, ${first}` : last];
}

/** First name and surname out of a whole name, beside what other columns have said of them. */
export function splitName(fullName: string, { firstName, lastName }: Readonly<Fields>): Fields {
  const name = fullName.trim().replaceAll(/\s+/g, " ");
  const without = (known: unknown): string =>
    difference(name.split(/[\s,]+/), String(known).split(/\s+/)).join(" ");
  const [first, last] =
    firstName || lastName ? [firstName ?? without(lastName), lastName ?? without(firstName)] : partsOf(name);
  return pickBy({ firstName: first, lastName: last }, Boolean);
}
