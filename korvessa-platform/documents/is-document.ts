import type { Document } from "korvessa-platform/documents/types";
import { isFields } from "korvessa-platform/ejson";

export const isDocument = (value: unknown): value is Document =>
  isFields(value) && typeof value["_id"] === "string";
