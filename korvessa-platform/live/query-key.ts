import type { FieldChoice } from "korvessa-platform/documents/types";

const functionNumbers = new WeakMap<object, number>();
let functions = 0;

function functionNumber(value: object): number {
  let number = functionNumbers.get(value);
  if (number === undefined) functionNumbers.set(value, (number = ++functions));
  return number;
}

/**
 * A text that two values share only when they mean the same in a query. Unlike JSON it tells dates, patterns,
 * byte arrays, absent values and functions apart; members keep their order, which counts in a sort.
 */
export function queryKey(value: unknown): string {
  switch (typeof value) {
    case "string":
      return JSON.stringify(value);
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
  if (Array.isArray(value)) return `[${value.map(queryKey).join()}]`;
  if (value instanceof Date) return `d${value.getTime()}`;
  if (value instanceof RegExp) return `r${JSON.stringify(value.source)}${value.flags}`;
  if (value instanceof Uint8Array) return `b[${value.join()}]`;
  let text = "{";
  for (const [name, member] of Object.entries(value)) text += `${JSON.stringify(name)}:${queryKey(member)},`;
  return `${text}}`;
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
