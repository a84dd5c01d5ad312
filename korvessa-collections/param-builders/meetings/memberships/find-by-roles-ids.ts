/*
 * Selects memberships by their roles, with the schema and the converter also exported on their
 * own.
 */
import { holdsOneOf, idsSchema } from "korvessa-utilities/lib/query-builder/ids";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export const findByRolesIdsSchema = idsSchema("rolesIds", { optional: true });
/**
 * With `emptyMeansAll` an empty list sets no condition instead of matching nothing.
 */
export const findByRolesIdsConverter = holdsOneOf("rolesIds", "rolesIds", { emptyMeansAll: true });

/** Memberships with any of these roles. */
export default paramBuilder(findByRolesIdsSchema, findByRolesIdsConverter);
