import { isFields } from "korvessa-platform/ejson";

/** A selector's fields and operators without any value, for logs: `{communityId: ?, $or: [{name: ?}]}`. */
export function selectorShape(value: unknown): string {
  if (Array.isArray(value)) return value.some(isFields) ? `[${value.map(selectorShape).join(", ")}]` : "?";
  if (!isFields(value)) return "?";
  return `{${Object.entries(value)
    .map(([name, part]) => `${name}: ${selectorShape(part)}`)
    .join(", ")}}`;
}
