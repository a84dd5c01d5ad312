/*
 * Sets the size of a page. Negative limits do not fit the schema, and 0 adds no limit, just like a
 * missing one.
 */
import { type DocumentOf, Integer, schema } from "korvessa-platform/schema/schema";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export const limitSchema = schema({ limit: { type: Integer, min: 0, optional: true } });

export const limitConverter = ({ limit }: DocumentOf<typeof limitSchema>) => (limit ? { limit } : {});

export const limitBuilder = paramBuilder(limitSchema, limitConverter);
