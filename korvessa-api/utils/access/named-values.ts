import type { Selector } from "korvessa-platform/documents/types";
import { isFields } from "korvessa-platform/ejson";

const selectorsIn = (value: unknown): readonly Selector[] =>
  Array.isArray(value) ? value.filter(isFields) : [];

const isText = (value: unknown): value is string => typeof value === "string";

/** The texts that a condition wants among a list's elements; `undefined` when it asks for anything else. */
function textsWantedBy(condition: unknown): readonly string[] | undefined {
  if (isText(condition)) return [condition];
  if (!isFields(condition)) return undefined;
  const wanted = Object.entries(condition).map(([operator, operand]) => {
    const isList = operator === "$in" || operator === "$all";
    const operands = operator === "$eq" ? [operand] : isList ? operand : undefined;
    return Array.isArray(operands) && operands.every(isText) ? operands : undefined;
  });
  return joined(wanted);
}

const joined = (lists: readonly (readonly string[] | undefined)[]): readonly string[] | undefined =>
  lists.includes(undefined) ? undefined : lists.flatMap((texts) => texts ?? []);

/**
 * The texts that a selector wants a field to hold, in whichever alternative; `undefined` when it asks for anything else
 * of that field, such as that it lacks one.
 */
export function textsWanted(selector: Selector, field: string): readonly string[] | undefined {
  return joined(
    Object.entries(selector).map(([name, condition]) => {
      if (name === field) return textsWantedBy(condition);
      if (name.startsWith(`${field}.`)) return undefined;
      if (!name.startsWith("$")) return [];
      const texts = joined(selectorsIn(condition).map((part) => textsWanted(part, field)));
      return name === "$nor" && texts?.length !== 0 ? undefined : texts;
    }),
  );
}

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
