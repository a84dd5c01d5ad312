/*
 * Passes the terms' `fields` on as the query's projection; without them it adds nothing.
 */
import { schema } from "korvessa-platform/schema/schema";
import { Projection } from "korvessa-utilities/lib/query-builder/fields";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export const fieldsBuilder = paramBuilder(schema({ fields: Projection }), ({ fields }) =>
  fields ? { fields } : {},
);
