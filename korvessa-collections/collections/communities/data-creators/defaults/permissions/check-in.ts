/*
 * Lets event staff and administrators do everything with check-in, in the permission group of
 * meetings; nobody else gets a rule here.
 */
import {
  ALL,
  can,
  type Rule,
} from "korvessa-collections/collections/communities/data-creators/defaults/permissions/helpers";
import { GROUPS, SOURCE_ROLES, TARGET_ROLES } from "korvessa-utilities/constants/permissions";

export const checkInPermissions: readonly Rule[] = [
  can(SOURCE_ROLES.EVENT_STAFF, ALL, TARGET_ROLES.CHECK_IN, GROUPS.MEETINGS),
  can(SOURCE_ROLES.ADMIN, ALL, TARGET_ROLES.CHECK_IN, GROUPS.MEETINGS),
];
