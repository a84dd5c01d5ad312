/*
 * Selects pages by their system page type, a required term that the schema limits to the values of
 * `TYPES`.
 */
import { TYPES } from "korvessa-utilities/constants/system-pages";
import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export const findBySystemPageTypeSchema = schema({
  systemPageType: { type: String, allowedValues: Object.values(TYPES) },
});

/**
 * Passes the value on as it is, with no empty case, because the schema demands one.
 */
export const findBySystemPageConverter = ({
  systemPageType,
}: DocumentOf<typeof findBySystemPageTypeSchema>) => ({
  systemPageType,
});

export default paramBuilder(findBySystemPageTypeSchema, findBySystemPageConverter);
