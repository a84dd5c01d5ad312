import type { Modifier } from "korvessa-platform/documents/types";
import type { Schema } from "korvessa-platform/schema/schema";

export type Sample = Readonly<{ schema: Schema<object>; document: object; modifier: Modifier }>;

/** By the collection's name. */
export type Samples = Readonly<Record<string, Sample>>;

/** A document as it stands in its collection, and a change that may be made to it. */
export const sample = <Document extends object>(
  schema: Schema<Document>,
  document: Document,
  modifier: Modifier,
): Sample => ({ schema, document, modifier });

export const ID = "aaaaaaaaaaaaaaaaa";
export const OTHER_ID = "bbbbbbbbbbbbbbbbb";
export const STAMPS = { createdAt: new Date("2030-01-01T08:00Z"), updatedAt: new Date("2030-01-02T08:00Z") };
