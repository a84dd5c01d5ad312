import { once } from "korvessa-vendor/lodash";

/** A browser takes its time to learn the order of letters, and the first page sorts none. */
const collator = once(() => new Intl.Collator());

/** Kinds in the order in which they sort: nothing, numbers, texts, booleans, dates. */
function rankOf(value: unknown): number {
  if (value == null) return 2;
  if (typeof value === "number") return 3;
  if (typeof value === "string") return 4;
  if (typeof value === "boolean") return 9;
  if (value instanceof Date) return 10;
  throw new Error(`Value type not supported=${JSON.stringify(value)}`);
}

function distance(a: unknown, b: unknown): number {
  const ranks = rankOf(a) - rankOf(b);
  if (ranks !== 0 || a == null) return ranks;
  if (typeof a === "string") return collator().compare(a.toLowerCase(), String(b).toLowerCase());
  return typeof a === "boolean" ? Number(b) - Number(a) : Number(a) - Number(b);
}

/** The order of any two simple values: -1, 0 or 1. Texts compare regardless of case, true comes before false. */
export const compare = (a: unknown, b: unknown): -1 | 0 | 1 => {
  const found = distance(a, b);
  if (found === 0) return 0;
  return found < 0 ? -1 : 1;
};
