import type { PublishedPart } from "korvessa-platform/publications/publish";
import type { Ask } from "korvessa-api/publications/publication";
import type { Found } from "korvessa-api/utils/access/readable";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";

const { MEETINGS, MEETINGS_MEMBERSHIPS, MEETINGS_ROLES, PEOPLE_PROFILES, RESOURCES_LOCATIONS } =
  COLLECTIONS_NAMES;

/**
 * What the cards of these meetings show beside the meetings themselves: where they take place, who does more than
 * listen, and the reader's own places. Of private meetings everybody who takes part.
 */
export function besideMeetings(
  meetings: Found,
  { viewer, find, select, selectWith }: Ask,
): readonly (Found | readonly PublishedPart[])[] {
  const meetingIds = meetings.values();
  if (meetingIds.length === 0) return [];
  const meetingId = { $in: meetingIds };
  const roles = find(MEETINGS_ROLES, "community", {
    excludeKeys: [ROLES_KEYS.ATTENDEE],
    hideOnDetails: false,
  });
  const privateIds = select(MEETINGS, { _id: meetingId, isPrivate: true }).values();
  const memberships = [
    select(MEETINGS_MEMBERSHIPS, { meetingId, rolesIds: { $in: roles.values() } }),
    ...(privateIds.length > 0 ? [select(MEETINGS_MEMBERSHIPS, { meetingId: { $in: privateIds } })] : []),
  ];
  const { personId } = viewer;
  return [
    roles,
    ...memberships,
    ...(personId ? [select(MEETINGS_MEMBERSHIPS, { meetingId, personId })] : []),
    selectWith(memberships, "personId", PEOPLE_PROFILES),
    selectWith([meetings], "locationId", RESOURCES_LOCATIONS, "_id"),
  ];
}
