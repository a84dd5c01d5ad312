/*
 * Defines the index of meetings, with one entry for each meeting. `build` wraps the stored
 * document in the `Meeting` model, copies its dates and flags, and adds what `describeMembers`
 * finds out about the people in a private one. Changes to a membership lead back to the meeting
 * through `getIds`.
 */
import { ElasticSearchIndex } from "korvessa-collections/elastic-search/elastic-search-index";
import { ElasticSearchRelation } from "korvessa-collections/elastic-search/elastic-search-relation";
import { labelsOf } from "korvessa-collections/elastic-search/labels-of";
import Meeting from "korvessa-collections/models/meetings/meeting";
import { getCollection } from "korvessa-platform/collection/registry";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";
import { MEETINGS_ES_INDEX_NAME } from "korvessa-utilities/constants/search-indexes";
import { uniq } from "korvessa-vendor/lodash";

export { MEETINGS_ES_INDEX_NAME };

/** Who meets in private, as figures ask for it. Of public sessions, with thousands of members, none does. */
function describeMembers(meeting: Meeting) {
  const { communityId, organizationIds = [], isPrivate } = meeting;
  // Entries of public meetings have no `staffIds`, `attendeesCount` or `labelsIds` at all, rather
  // than empty ones.
  if (!isPrivate) return { organizationIds };
  // The profiles give both lists: with `organizationIds` of `["a"]` and one member on the staff of
  // `a` and one of `b`, the entry names `["a", "b"]` and both people in `staffIds`. The community
  // is part of the query because a person may have a profile in others.
  const staff = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES)
    .find(
      { personId: { $in: meeting.peopleIds() }, communityId, staffOrganizationId: { $ne: null } },
      { fields: { personId: 1, staffOrganizationId: 1 } },
    )
    .fetch();
  // Labels come from the first requestor alone; without one, `labelsOf` is asked with an undefined
  // person.
  const [requestor] = meeting.getMemberships({ withRoleKey: ROLES_KEYS.REQUESTOR });
  return {
    /** Those that present the meeting, and those whose staff takes part. */
    organizationIds: uniq([
      ...organizationIds,
      ...staff.flatMap(({ staffOrganizationId }) => staffOrganizationId ?? []),
    ]),
    staffIds: staff.map(({ personId }) => personId),
    /** Who has accepted. */
    attendeesCount: meeting.getMemberships({ withRoleKey: ROLES_KEYS.ATTENDEE, count: true }),
    labelsIds: labelsOf(requestor?.personId, communityId),
  };
}

export const MeetingsIndex = new ElasticSearchIndex({
  name: MEETINGS_ES_INDEX_NAME,
  collections: [
    new ElasticSearchRelation({
      name: COLLECTIONS_NAMES.MEETINGS,
      isMain: true,
      fields: ["organizationIds", "isPrivate", "startsAt", "_endsAt", "duration", "canceledAt"],
    }),
    new ElasticSearchRelation({
      name: COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS,
      fields: ["rolesIds"],
      // A membership that names no meeting concerns none, and the list is empty.
      getIds: (membership) => [textOf(membership, "meetingId") ?? []].flat(),
    }),
  ],
  // Cancelled meetings are described like others and carry `canceledAt`, so it is up to the query
  // to leave them out.
  build(document) {
    const meeting = new Meeting(document);
    const { communityId, isPrivate, createdAt, startsAt, canceledAt, removedAt } = meeting;
    return {
      communityId,
      isPrivate: Boolean(isPrivate),
      eventDate: createdAt,
      startsAt,
      endsAt: meeting.endsAt(),
      canceledAt,
      removedAt,
      ...describeMembers(meeting),
    };
  },
});
