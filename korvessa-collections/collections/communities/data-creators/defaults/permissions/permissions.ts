/*
 * Gives a new community its default roles and the permission rules that go with its mode. Both
 * steps take the same context and share only the community's id: one finds or creates a role for
 * each source and target name, the other picks a rule set and hands it to the creator. The
 * exported list puts the roles before the rules.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import createPermissions from "korvessa-collections/collections/communities/data-creators/defaults/permissions/creator";
import { RULE_SETS } from "korvessa-collections/collections/communities/data-creators/defaults/permissions/rule-sets";
import { logObjectCreation } from "korvessa-utilities/common/logs/object-creation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { PERMISSIONS_MODES } from "korvessa-utilities/constants/permission-modes";
import { SOURCE_ROLES, TARGET_ROLES } from "korvessa-utilities/constants/permissions";
import { valuesOf } from "korvessa-utilities/constants/table";

export { default as privatePermissions } from "korvessa-collections/collections/communities/data-creators/defaults/permissions/private";
export { default as publicPermissions } from "korvessa-collections/collections/communities/data-creators/defaults/permissions/public";
export { default as semiPrivatePermissions } from "korvessa-collections/collections/communities/data-creators/defaults/permissions/semi-private";

type Context = Readonly<{ communityId: string }>;

function createRoles({ communityId }: Context): void {
  logObjectCreation("Creating default permission roles", { communityId });
  const roles = getCollection(COLLECTIONS_NAMES.PERMISSIONS_ROLES);
  // A key that both tables have is left once, with the value from TARGET_ROLES.
  for (const name of valuesOf({ ...SOURCE_ROLES, ...TARGET_ROLES }))
    roles.findOrCreate({ communityId, name });
}

/** A private event is private from its first moment on. */
function createRules({ communityId }: Context): void {
  logObjectCreation("Creating defaults permissions");
  const mode = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId)?.permissionsMode;
  // The mode is read from the stored community; one that is not found, or has no mode, gets the
  // semi-private rules.
  createPermissions(communityId, RULE_SETS[mode ?? PERMISSIONS_MODES.SEMI_PRIVATE]);
}

/** What a new community begins with. */
export const permissions = [createRoles, createRules] as const;
