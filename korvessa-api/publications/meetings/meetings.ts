import { now } from "korvessa-platform/reactivity/now";
import { besideMeetings } from "korvessa-api/publications/meetings/cards";
import { busyTimes } from "korvessa-api/publications/meetings/busy-times";
import { publication } from "korvessa-api/publications/publication";
import { SOONEST_FIRST } from "korvessa-collections/models/meetings/listed-fields";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";

const {
  MEETINGS,
  MEETINGS_MEMBERSHIPS,
  MEETINGS_ROLES,
  MEETINGS_SEARCH,
  MEETINGS_TIME_SLOT_SETS,
  NOTES,
  ORGANIZATIONS,
  ORGANIZATIONS_PROFILES,
  PEOPLE_PROFILES,
  RESOURCES_LOCATIONS,
} = COLLECTIONS_NAMES;

/** Of a large audience a meeting's page shows the beginning. Lists of people ask for the rest page by page. */
const MOST_MEMBERS = 200;

/** A meeting with all that its page shows: the place, those who take part, who hosts it, the reader's notes. */
publication("meetings/meetings#byId", ({ terms: { id }, find, select, selectWith }) => {
  const meeting = find(MEETINGS, "id", { id });
  const [meetingId] = meeting.values();
  if (!meetingId) return meeting;
  const organizationsIds = meeting.values("organizationIds");
  const speaking = select(MEETINGS_ROLES, { key: { $ne: ROLES_KEYS.ATTENDEE } }).values();
  const memberships = [
    select(MEETINGS_MEMBERSHIPS, { meetingId, rolesIds: { $in: speaking } }),
    select(MEETINGS_MEMBERSHIPS, { meetingId }, { limit: MOST_MEMBERS }),
  ];
  return [
    meeting,
    find(RESOURCES_LOCATIONS, "ids", { ids: meeting.values("locationId") }),
    select(MEETINGS_TIME_SLOT_SETS, { meetingId }),
    select(NOTES, { meetingId }),
    ...memberships,
    selectWith(memberships, "personId", PEOPLE_PROFILES),
    select(ORGANIZATIONS, { _id: { $in: organizationsIds } }),
    select(ORGANIZATIONS_PROFILES, { organizationId: { $in: organizationsIds } }),
  ];
});

publication("meetings/meetings#byIds", ({ find }) => find(MEETINGS, "ids"));

publication("meetings/meetings#byCurrentCommunity", ({ find }) => find(MEETINGS, "community"));

publication("meetings/meetings#appBySearch", (ask) => {
  const meetings = ask.find(MEETINGS, "search");
  return [meetings, ...besideMeetings(meetings, ask)];
});

publication("meetings/meetings#bySearch", ({ find }) => find(MEETINGS, "search").published(MEETINGS_SEARCH));

/** The next meetings of the reader's own agenda, and all their memberships, by which the others are counted. */
publication("meetings/meetings#UpcomingForUser", (ask) => {
  const { viewer, terms, find, select } = ask;
  const { personId } = viewer;
  // Whoever has just signed out still has the page that asks.
  if (!personId) return null;
  const memberships = find(MEETINGS_MEMBERSHIPS, "personId", { personId });
  const limit = typeof terms["limit"] === "number" && terms["limit"] > 0 ? Math.floor(terms["limit"]) : 4;
  const isAhead = { canceledAt: null, $or: [{ _endsAt: null }, { _endsAt: { $gte: now() } }] };
  const mine = { _id: { $in: memberships.values("meetingId") }, ...isAhead };
  const meetings = select(MEETINGS, mine, { sort: SOONEST_FIRST, limit });
  return [meetings, memberships, find(MEETINGS_ROLES, "community", {}), ...besideMeetings(meetings, ask)];
});

/** What an organisation offers. What has ended is hidden by the browser, which knows the moment. */
publication("meetings/meetings#byOrganization", (ask) => {
  const { organizationId, isChildTradeShow } = ask.terms;
  const meetings = ask.find(MEETINGS, "search", { organizationId, isChildTradeShow, isPrivate: false });
  return [meetings, ...besideMeetings(meetings, ask)];
});

/** The meetings in which somebody does more than listen, those inside other ones too. */
publication("meetings/meetings#bySpeaker", (ask) => {
  const { terms, find, select } = ask;
  const roles = find(MEETINGS_ROLES, "community", {
    excludeKeys: [ROLES_KEYS.ATTENDEE],
    hideOnDetails: false,
  });
  const personId = textOf(terms, "speakerPersonId") ?? "";
  const memberships = select(MEETINGS_MEMBERSHIPS, { personId, rolesIds: { $in: roles.values() } });
  const includeIds = memberships.values("meetingId");
  const meetings = find(MEETINGS, "search", { includeIds, isPrivate: false, withChildren: true });
  return [meetings, roles, memberships, ...besideMeetings(meetings, ask)];
});

/** The times at which booths take calls. The calls themselves are private meetings of the same kind. */
publication("meetings/meetings#talkNowSessions", ({ select }) =>
  select(MEETINGS, { isTalkNow: true, isPrivate: { $ne: true } }, { sort: { _endsAt: 1 } }),
);

/** When people have time: their meetings, and of those that are not for the reader only how long they take. */
publication("meetings/meetings#byHasMembership", ({ viewer, terms, find }) => {
  const { personId, peopleIds = [personId] } = terms;
  const people = find(PEOPLE_PROFILES, "peopleIds", { peopleIds }).values("personId");
  const memberships = find(MEETINGS_MEMBERSHIPS, "peopleIds", { peopleIds: people });
  return [
    find(MEETINGS_ROLES, "community", {}),
    memberships,
    find(MEETINGS, "ids", { ids: memberships.values("meetingId") }),
    ...(viewer.isMember && !viewer.isAdministrator ? busyTimes(viewer, people) : []),
  ];
});
