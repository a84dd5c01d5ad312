/*
 * Opens a community to visitors by adding READ rules for ANONYMOUS to the whole private set. The
 * private rules come first and unchanged, so their refusals, such as those on private pages and
 * widgets, are part of this set too. Organizations are opened by label: the source is fixed to
 * ANONYMOUS and the targets are derived from the community's organization labels, which is why
 * only autoUpdateTarget is set. The plain ORGANIZATION target has a separate rule after them.
 */
import {
  ALL,
  can,
  permissionsForAttribute,
  type RuleSet,
} from "korvessa-collections/collections/communities/data-creators/defaults/permissions/helpers";
import privatePermissions from "korvessa-collections/collections/communities/data-creators/defaults/permissions/private";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import {
  CRUD,
  GROUPS,
  SIDES,
  SOURCE_ROLES,
  TARGET_ROLES as ON,
} from "korvessa-utilities/constants/permissions";

const { READ, UPDATE } = CRUD;
const { ANONYMOUS, ATTENDEE, ORGANIZATION_STAFF } = SOURCE_ROLES;

/** Visitors see nearly all that members see. */
const publicPermissions: RuleSet = (communityId) => [
  ...privatePermissions(communityId),
  can(ANONYMOUS, [READ], ON.ATTENDEE, GROUPS.PEOPLE_PROFILES),
  can(ANONYMOUS, [READ], [ON.MESSAGE_PUBLIC, ON.MESSAGE_PUBLIC_LIST], GROUPS.MESSAGES),
  can(ANONYMOUS, [READ], [ON.MAP, ON.MEETING, ON.MEETINGS_PUBLIC_LIST], GROUPS.MEETINGS),
  can(ATTENDEE, ALL, ON.WANT_TO_MEET, GROUPS.PRIVATE_MEETINGS),
  can(ANONYMOUS, [READ], [ON.HOME, ON.PAGE, ON.ATTENDEE_LIST], GROUPS.PAGES),
  can(ORGANIZATION_STAFF, [READ, UPDATE], ON.ORGANIZATION_EDIT, GROUPS.PAGES),
  ...permissionsForAttribute(
    { source: ANONYMOUS, can: [READ], group: GROUPS.ORGANIZATIONS_PROFILES, autoUpdateTarget: true },
    { communityId, collectionName: COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES, side: SIDES.TARGET },
  ),
  can(ANONYMOUS, [READ], ON.ORGANIZATION, GROUPS.ORGANIZATIONS_PROFILES),
  can(ANONYMOUS, [READ], [ON.COMMUNITY, ON.HOME], GROUPS.SYSTEM),
  can(ANONYMOUS, [READ], ON.FILE, GROUPS.FILES),
];

export default publicPermissions;
