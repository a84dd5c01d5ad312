import { getCollection } from "korvessa-platform/collection/registry";
import { rulesFor, sourceRolesOf } from "korvessa-collections/collections/permissions/check";
import { ruleBookOf } from "korvessa-collections/collections/permissions/rule-book";
import type Permission from "korvessa-collections/models/permissions/permission";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CRUD, SOURCE_ROLES } from "korvessa-utilities/constants/permissions";
import { valuesOf } from "korvessa-utilities/constants/table";
import { difference } from "korvessa-vendor/lodash";

type Rules = readonly Permission[];

/** Whether some rules speak of something of which no single one of the others does. */
const sayMore = (some: Rules, others: Rules): boolean =>
  difference(some, others).some(
    ({ group, when, onId, targetIds }) =>
      !others.some(
        (other) =>
          other.group === group &&
          other.when === when &&
          other.onId === onId &&
          difference(targetIds, other.targetIds).length === 0,
      ),
  );

/** Whether a label lets people do more than every member may. Most labels only stand in rules that are for all. */
export function opensMore(labelId: string, communityId: string): boolean {
  const role = getCollection(COLLECTIONS_NAMES.PERMISSIONS_ROLES).findOne({ communityId, labelId });
  if (!role) return false;
  const book = ruleBookOf(communityId);
  const shared = [SOURCE_ROLES.ATTENDEE, SOURCE_ROLES.NO_ROLE].flatMap((name) => {
    const _id = book.roleIds.get(name);
    return _id ? { _id } : [];
  });
  const usualRoles = sourceRolesOf({ getRoles: () => shared }, book);
  const ownRoles = sourceRolesOf({ getRoles: () => [...shared, role] }, book);
  return valuesOf(CRUD).some((action) => {
    const usual = rulesFor(book.rules, usualRoles, action);
    const own = rulesFor(book.rules, ownRoles, action);
    return sayMore(own.can, usual.can) || sayMore(usual.cannot, own.cannot);
  });
}
