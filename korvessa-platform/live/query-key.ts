import type { FieldChoice } from "korvessa-platform/documents/types";
import { isFields, stringify } from "korvessa-platform/ejson";

const functionNumbers = new WeakMap<object, number>();
let functions = 0;

function functionNumber(value: object): number {
  let number = functionNumbers.get(value);
  if (number === undefined) functionNumbers.set(value, (number = ++functions));
  return number;
}

/**
 * A text that two values share only when they mean the same in a query. Unlike JSON it tells dates, patterns,
 * byte arrays, absent values and functions apart; members keep their order, which counts in a sort. Texts stand behind
 * their lengths: a page asks for a hundred such keys, and nothing in a text has to be looked at.
 */
export function queryKey(value: unknown): string {
  switch (typeof value) {
    case "string":
      return `${value.length}'${value}`;
    case "undefined":
      return "u";
    case "function":
      return `f${functionNumber(value)}`;
    case "object":
      break;
    default:
      return String(value);
  }
  if (value === null) return "null";
  if (isFields(value)) {
    let text = "{";
    for (const name of Object.keys(value)) text += `${name.length}'${name}:${queryKey(value[name])},`;
    return `${text}}`;
  }
  if (Array.isArray(value)) {
    let text = "[";
    for (const element of value) text += `${queryKey(element)},`;
    return `${text}]`;
  }
  if (value instanceof Date) return `d${value.getTime()}`;
  if (value instanceof RegExp) return `r${queryKey(value.source)}${value.flags}`;
  return `b${stringify(value)}`;
}

const choiceKeys = new WeakMap<FieldChoice, string>();
const choiceNumbers = new Map<string, string>();

/** The same for a choice of fields, in a few letters: a schema's names a hundred fields, and all its readers keep it. */
export function choiceKey(fields: FieldChoice | undefined): string {
  if (!fields) return "";
  let key = choiceKeys.get(fields);
  if (key === undefined) {
    const text = queryKey(fields);
    key = choiceNumbers.get(text) ?? String(choiceNumbers.size + 1);
    choiceNumbers.set(text, key);
    choiceKeys.set(fields, key);
  }
  return key;
}
