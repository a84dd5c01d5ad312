import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { MethodError } from "korvessa-platform/errors";

/** Between two meetings, so that whoever starts at the same time wants each at the same moment. */
const PACE = 15;

/** Puts every meeting on a person's agenda that has a seat left. Answers how many had none. */
export function bookAll(personId: string, startsAt: number): number {
  const memberships = getCollection("meetings-memberships");
  const meetings = getCollection("meetings")
    .find({}, { sort: { name: 1 } })
    .fetch();
  let refusals = 0;
  for (const [index, { _id: meetingId, communityId }] of meetings.entries()) {
    while (Date.now() < startsAt + index * PACE);
    try {
      atomic(() => {
        memberships.canCreateOrThrow({ meetingId, personId });
        memberships.upsert({ meetingId, personId }, { $set: { meetingId, personId, communityId } });
      });
    } catch (error) {
      if (!(error instanceof MethodError)) throw error;
      refusals++;
    }
  }
  return refusals;
}
