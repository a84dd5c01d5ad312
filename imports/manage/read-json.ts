import { readFileSync } from "node:fs";
import { type Fields, isFields } from "korvessa-platform/ejson";

/** The object in a JSON file. "-" is what comes through the standard input, for secrets that no file should hold. */
export function readJson(path: string): Fields {
  const text = readFileSync(path === "-" ? 0 : path, "utf8");
  let value: unknown;
  try {
    value = JSON.parse(text);
  } catch (error) {
    throw new Error(`${path} holds no valid JSON: ${error instanceof Error ? error.message : ""}`, {
      cause: error,
    });
  }
  if (!isFields(value)) throw new Error(`${path} must hold one object, with the fields to set`);
  return value;
}
