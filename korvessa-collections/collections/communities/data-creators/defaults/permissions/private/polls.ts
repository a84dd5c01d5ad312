/*
 * Lets an attendee create a poll answer; no rule here lets them read, change or delete one.
 */
import {
  can,
  type Rule,
} from "korvessa-collections/collections/communities/data-creators/defaults/permissions/helpers";
import { CRUD, GROUPS, SOURCE_ROLES, TARGET_ROLES } from "korvessa-utilities/constants/permissions";

export const polls: readonly Rule[] = [
  can(SOURCE_ROLES.ATTENDEE, [CRUD.CREATE], TARGET_ROLES.POLL_ANSWER, GROUPS.POLLS),
];
