/*
 * Opens a community part of the way, by adding to the whole private set what ANONYMOUS may read.
 * People are opened by the labels of meeting roles, not through ATTENDEE as in the public set:
 * labels with the ids "a" and "b" give two rules, with the targets { labelId: "a" } and { labelId:
 * "b" }, and no labels give no rule. The labels are read when the set is built, so the returned
 * list does not cover one that is added later. The attendee list is refused to visitors by name.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import {
  ALL,
  can,
  cannot,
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

const { READ } = CRUD;
const { ANONYMOUS, ATTENDEE, ORGANIZATION_STAFF } = SOURCE_ROLES;

/** Visitors see the event, its agenda and its speakers, but not who comes. */
const semiPrivatePermissions: RuleSet = (communityId) => [
  ...privatePermissions(communityId),
  ...getCollection(COLLECTIONS_NAMES.MEETINGS_ROLES)
    .findLabels({ communityId })
    .map(({ _id }) => can(ANONYMOUS, [READ], { labelId: _id }, GROUPS.PEOPLE_PROFILES)),
  can(ANONYMOUS, [READ], [ON.MEETING, ON.MEETINGS_PUBLIC_LIST], GROUPS.MEETINGS),
  can(ATTENDEE, ALL, ON.WANT_TO_MEET, GROUPS.PRIVATE_MEETINGS),
  cannot(ANONYMOUS, [READ], ON.ATTENDEE_LIST, GROUPS.PAGES),
  can(ANONYMOUS, [READ], [ON.HOME, ON.PAGE], GROUPS.PAGES),
  can(ATTENDEE, [READ], [ON.HOME, ON.PAGE, ON.GAMIFICATION], GROUPS.PAGES),
  can(ORGANIZATION_STAFF, [READ], ON.ORGANIZATION_EDIT, GROUPS.PAGES),
  ...permissionsForAttribute(
    { source: ANONYMOUS, can: [READ], group: GROUPS.ORGANIZATIONS_PROFILES, autoUpdateTarget: true },
    {
      communityId,
      collectionName: COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES,
      side: SIDES.TARGET,
      extra: [ON.ORGANIZATION],
    },
  ),
  can(ANONYMOUS, [READ], [ON.COMMUNITY, ON.HOME], GROUPS.SYSTEM),
  can(ATTENDEE, [READ], [ON.SCANNER, ON.MY_QR_CODE], GROUPS.SYSTEM),
];

export default semiPrivatePermissions;
