import { isFields } from "korvessa-platform/ejson";

const SECRET = /password|secret|token/i;

/** What a log may hold of an argument or a document: passwords and the like are left out. */
export function loggable(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(loggable);
  if (!isFields(value)) return value;
  return Object.fromEntries(
    Object.entries(value).map(([name, member]) => [name, SECRET.test(name) ? "…" : loggable(member)]),
  );
}
