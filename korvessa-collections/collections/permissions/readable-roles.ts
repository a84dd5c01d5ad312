import { rulesFor, sourceRolesOf } from "korvessa-collections/collections/permissions/check";
import { ruleBookOf } from "korvessa-collections/collections/permissions/rule-book";
import type { Bearer } from "korvessa-collections/collections/permissions/subject";
import { CRUD, type PermissionGroup, TARGET_ROLES } from "korvessa-utilities/constants/permissions";

/**
 * The terms by which a query finds what somebody may read: only records with one of the first roles, and none of the
 * second.
 */
export type ReadableRoles = Readonly<{
  canRolesIds?: readonly string[];
  cannotRolesIds: readonly string[];
  matchNothing?: true;
}>;

/** What a reader's roles let them see of the records in a group. Rules about what is one's own say nothing here. */
export function readableRoles(
  reader: Bearer,
  communityId: string,
  group: PermissionGroup | undefined,
): ReadableRoles {
  const book = ruleBookOf(communityId);
  const rules = book.rules.filter((rule) => !rule.when && (!group || rule.group === group));
  const { can, cannot } = rulesFor(rules, sourceRolesOf(reader, book), CRUD.READ);
  const canRolesIds = [...new Set(can.flatMap(({ targetIds }) => targetIds))];
  const cannotRolesIds = [...new Set(cannot.flatMap(({ targetIds }) => targetIds))];
  const everything = book.roleIds.get(TARGET_ROLES.ALL) ?? "";
  if (canRolesIds.length === 0 || cannotRolesIds.includes(everything))
    return { cannotRolesIds, matchNothing: true };
  return canRolesIds.includes(everything) ? { cannotRolesIds } : { canRolesIds, cannotRolesIds };
}
