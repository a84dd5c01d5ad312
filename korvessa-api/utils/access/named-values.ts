import type { Selector } from "korvessa-platform/documents/types";
import { isFields } from "korvessa-platform/ejson";

/** The values that a selector itself lets a field have; `undefined` when it names none. */
export function valuesNamedIn(selector: Selector, field: string): readonly string[] | undefined {
  const condition = selector[field];
  if (typeof condition === "string") return [condition];
  const listed = isFields(condition) ? condition["$in"] : undefined;
  if (Array.isArray(listed)) return listed.filter((value) => typeof value === "string");
  const parts = Array.isArray(selector["$and"]) ? selector["$and"].filter(isFields) : [];
  for (const part of parts) {
    const named = valuesNamedIn(part, field);
    if (named) return named;
  }
  return undefined;
}
