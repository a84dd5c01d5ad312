import { getCollection } from "korvessa-platform/collection/registry";
import createPermissions from "korvessa-collections/collections/communities/data-creators/defaults/permissions/creator";
import semiPrivatePermissions from "korvessa-collections/collections/communities/data-creators/defaults/permissions/semi-private";
import { logObjectCreation } from "korvessa-utilities/common/logs/object-creation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { SOURCE_ROLES, TARGET_ROLES } from "korvessa-utilities/constants/permissions";
import { valuesOf } from "korvessa-utilities/constants/table";

export { default as privatePermissions } from "korvessa-collections/collections/communities/data-creators/defaults/permissions/private";
export { default as publicPermissions } from "korvessa-collections/collections/communities/data-creators/defaults/permissions/public";
export { semiPrivatePermissions };

type Context = Readonly<{ communityId: string }>;

function createRoles({ communityId }: Context): void {
  logObjectCreation("Creating default permission roles", { communityId });
  const roles = getCollection(COLLECTIONS_NAMES.PERMISSIONS_ROLES);
  for (const name of valuesOf({ ...SOURCE_ROLES, ...TARGET_ROLES }))
    roles.findOrCreate({ communityId, name });
}

function createRules({ communityId }: Context): void {
  logObjectCreation("Creating defaults permissions");
  createPermissions(communityId, semiPrivatePermissions);
}

/** What a new community begins with. */
export const permissions = [createRoles, createRules] as const;
