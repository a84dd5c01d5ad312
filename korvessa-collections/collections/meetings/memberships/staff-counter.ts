/*
 * Queues the jobs of the private-meeting staff counter, either for a whole meeting, held back
 * until its end, or for one person who has left, with no delay. Both look for a job that still
 * waits before they add another.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { JOB_STATUS } from "korvessa-utilities/constants/jobs/status";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import createJob from "korvessa-utilities/lib/ddp/remote/create-job";

const type = JOB_TYPES.PRIVATE_MEETING_LEAD_STAFF_COUNTER;

/** Once a private meeting with an exhibitor's staff is over, its members are leads who have met them. */
export function countStaffAfterwards(meeting: Meeting): void {
  const { _id: meetingId, communityId, isPrivate, _endsAt: after } = meeting;
  if (!isPrivate) return;
  const selector = {
    communityId,
    personId: { $in: meeting.peopleIds() },
    staffOrganizationId: { $ne: null },
  };
  // One profile with a staffOrganizationId is enough, so a meeting without any such person gets no
  // job.
  if (!getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).findOne(selector, { fields: { _id: 1 } })) return;
  const params = { communityId, meetingId };
  // Only a waiting job blocks a new one: calling this twice before the end leaves one job, while a
  // finished job doesn't count.
  const waiting = { type, status: JOB_STATUS.WAITING.value, "data.meetingId": meetingId, data: params };
  if (!getCollection("jobs").findOne(waiting)) createJob({ type, params, options: { after } });
}

/** Somebody has left a meeting and has met nobody there. */
export function countStaffWithout(attendeePersonId: unknown, meetingId: unknown): void {
  // An id that is not a string ends here, before the jobs are searched.
  if (typeof meetingId !== "string" || getCollection("jobs").isThereStaffCounterJobWaiting(meetingId)) return;
  createJob({ type, params: { meetingId, attendeePersonId } });
}
