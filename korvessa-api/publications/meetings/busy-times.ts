import { getCollection } from "korvessa-platform/collection/registry";
import type { Document } from "korvessa-platform/documents/types";
import { SeededIds } from "korvessa-platform/methods/seeded-ids";
import { randomSecret } from "korvessa-platform/random";
import type { Viewer } from "korvessa-api/utils/access/viewer";
import { Made } from "korvessa-api/publications/made";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { MEETINGS, MEETINGS_MEMBERSHIPS } = COLLECTIONS_NAMES;

/** With it nobody can tell from an id which meeting it stands for. */
const secret = randomSecret();

/** Without a day and an hour a calendar has no place for it. */
const TIMES = { startsAt: 1, _endsAt: 1, duration: 1, hasStartDate: 1, hasStartTime: 1 } as const;

/**
 * When people are in private meetings of which the viewer knows nothing, as a calendar draws it. Each person's
 * meeting gets ids of its own, so that nobody learns who meets whom.
 */
export function busyTimes({ communityId, meetingsIds }: Viewer, peopleIds: readonly string[]): Made[] {
  const memberships = getCollection(MEETINGS_MEMBERSHIPS)
    .find(
      {
        communityId,
        personId: { $in: peopleIds },
        meetingId: { $nin: meetingsIds },
        removedAt: null,
      },
      { fields: { personId: 1, meetingId: 1, rolesIds: 1 } },
    )
    .documents();
  const selector = {
    _id: { $in: memberships.map(({ meetingId }) => meetingId) },
    communityId,
    isPrivate: true,
    canceledAt: null,
    removedAt: null,
  };
  const meetings = new Map(
    getCollection(MEETINGS)
      .find(selector, { fields: TIMES })
      .documents()
      .map((meeting) => [meeting._id, meeting]),
  );
  const [busy, attending]: [Document[], Document[]] = [[], []];
  for (const { personId, meetingId, rolesIds } of memberships) {
    const times = meetings.get(String(meetingId));
    if (!times) continue;
    const ids = new SeededIds(`${secret}/${String(personId)}/${times._id}`);
    const _id = ids.next(MEETINGS);
    busy.push({ ...times, _id, communityId, isPrivate: true });
    attending.push({
      _id: ids.next(MEETINGS_MEMBERSHIPS),
      communityId,
      personId,
      meetingId: _id,
      rolesIds,
    });
  }
  return [new Made(MEETINGS, busy), new Made(MEETINGS_MEMBERSHIPS, attending)];
}
