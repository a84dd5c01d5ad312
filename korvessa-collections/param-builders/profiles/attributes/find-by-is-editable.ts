/*
 * Selects attributes by the exact value of `isEditable`: false finds only a stored false, not
 * records without the field.
 */
import { schema } from "korvessa-platform/schema/schema";
import { Flag } from "korvessa-utilities/lib/query-builder/fields";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export const findByIsEditable = paramBuilder(schema({ isEditable: Flag }), ({ isEditable }) =>
  typeof isEditable === "boolean" ? { isEditable } : {},
);
