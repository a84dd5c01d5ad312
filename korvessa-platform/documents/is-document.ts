import type { Document } from "korvessa-platform/documents/types";
import { isFields } from "korvessa-platform/ejson";

export const isDocument = (value: unknown): value is Document =>
  isFields(value) && typeof value["_id"] === "string";

/** Every document has an id: what is missing among those that are looked for finds none. */
export const givenIds = (ids: readonly unknown[]): readonly unknown[] =>
  ids.filter((id) => id !== undefined && id !== null);
