import type { Found } from "korvessa-api/utils/access/readable";
import { now } from "korvessa-platform/reactivity/now";
import { type Ask, publication } from "korvessa-api/publications/publication";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { TALK_NOW_MEETING_DURATION } from "korvessa-utilities/constants/talk-now";

const { ORGANIZATIONS_PROFILES, ORGANIZATIONS_TALK_NOW, PEOPLE_PROFILES } = COLLECTIONS_NAMES;

const MINUTE = 60_000;

/** A call that nobody has ended is over when the meeting that was booked for it is. */
const LONGEST_CALL = TALK_NOW_MEETING_DURATION * MINUTE;

const withPeople = (calls: Found, { select }: Ask): readonly Found[] => {
  const peopleIds = [...calls.values("personId"), ...calls.values("responderId")];
  return [calls, select(PEOPLE_PROFILES, { personId: { $in: [...new Set(peopleIds)].toSorted() } })];
};

/**
 * The calls to booths in which the reader is, as the one who calls or who is rung, with the other side. One that has
 * ended stays for a minute: both sides see how.
 */
publication("organizations/talkNow#current", (ask) => {
  const { viewer, select } = ask;
  const { personId } = viewer;
  if (!personId) return null;
  const minute = now().getTime();
  const recent = { $gte: new Date(minute - MINUTE) };
  const calls = select(ORGANIZATIONS_TALK_NOW, {
    $and: [
      { $or: [{ personId }, { responderId: personId }] },
      { $or: [{ endedAt: null, cancelledAt: null }, { endedAt: recent }, { cancelledAt: recent }] },
    ],
    createdAt: { $gte: new Date(minute - LONGEST_CALL - MINUTE) },
  });
  const booths = { organizationId: { $in: calls.values("organizationId") } };
  return [...withPeople(calls, ask), select(ORGANIZATIONS_PROFILES, booths)];
});

/** The list of calls to a booth, for its staff. */
publication("organizations/talkNow#bySearch", (ask) => {
  const { isAdministrator, organizationId } = ask.viewer;
  if (!isAdministrator && !organizationId) return null;
  // Staff may have called other booths themselves.
  const among = isAdministrator ? undefined : { organizationId };
  return withPeople(ask.find(ORGANIZATIONS_TALK_NOW, "search", ask.terms, among), ask);
});
