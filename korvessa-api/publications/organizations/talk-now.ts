import { now } from "korvessa-platform/reactivity/now";
import { publication } from "korvessa-api/publications/publication";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { TALK_NOW_MEETING_DURATION } from "korvessa-utilities/constants/talk-now";

const { ORGANIZATIONS_PROFILES, ORGANIZATIONS_TALK_NOW, PEOPLE_PROFILES } = COLLECTIONS_NAMES;

/** A call that nobody has ended is over when the meeting that was booked for it is. */
const LONGEST_CALL = TALK_NOW_MEETING_DURATION * 60_000;

/** The calls to booths in which the reader is, as the one who calls or who is rung, with the other side. */
publication("organizations/talkNow#current", ({ viewer: { personId }, select }) => {
  if (!personId) return null;
  const calls = select(ORGANIZATIONS_TALK_NOW, {
    $or: [{ personId }, { responderId: personId }],
    endedAt: null,
    cancelledAt: null,
    createdAt: { $gte: new Date(now().getTime() - LONGEST_CALL) },
  });
  const peopleIds = [...calls.values("personId"), ...calls.values("responderId")];
  return [
    calls,
    select(PEOPLE_PROFILES, { personId: { $in: peopleIds } }),
    select(ORGANIZATIONS_PROFILES, { organizationId: { $in: calls.values("organizationId") } }),
  ];
});
