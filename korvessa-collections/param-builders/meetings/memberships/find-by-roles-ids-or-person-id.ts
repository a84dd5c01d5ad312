/*
 * Selects memberships by role or by person, with neither term marked as optional.
 */
import type { DocumentOf } from "korvessa-platform/schema/schema";
import { idSchema, idsSchema } from "korvessa-utilities/lib/query-builder/ids";
import { always, paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export const findByRolesIdsOrPersonIdSchema = idsSchema("rolesIds").extend(idSchema("personId"));

/**
 * An empty `rolesIds` gives `$in: []`, which matches nothing, so only the person's own memberships
 * remain.
 */
export const findByRolesIdsOrPersonIdConverter = ({
  rolesIds,
  personId,
}: DocumentOf<typeof findByRolesIdsOrPersonIdSchema>) =>
  always({ $or: [{ rolesIds: { $in: rolesIds } }, { personId }] });

/** A person's own memberships, and everybody's in these roles. */
export default paramBuilder(findByRolesIdsOrPersonIdSchema, findByRolesIdsOrPersonIdConverter);
