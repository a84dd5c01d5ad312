import { isDocument } from "korvessa-platform/documents/is-document";
import type { Document } from "korvessa-platform/documents/types";
import { parse } from "korvessa-platform/ejson";

function checked(value: unknown): Document {
  if (isDocument(value)) return value;
  throw new Error(`The store holds something that is no document: ${JSON.stringify(value)?.slice(0, 200)}`);
}

/** The document that a text of the store stands for. */
export const readDocument = (text: unknown): Document => checked(parse(String(text)));

/** The documents of a text that holds a list of them. */
export function readDocuments(text: string): Document[] {
  const list = parse(text);
  return Array.isArray(list) ? list.map(checked) : [checked(list)];
}
