import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { isServer } from "korvessa-platform/environment";
import { handleJobs } from "korvessa-platform/jobs/handlers";
import type { Job } from "korvessa-platform/jobs/job";
import { Id, schema } from "korvessa-platform/schema/schema";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import createJob from "korvessa-utilities/lib/ddp/remote/create-job";

const mandatoryMeeting = schema({ communityId: Id, meetingId: Id });

/** Puts a meeting on every member's agenda: a job, since there may be thousands. */
export function makeMandatory(params: Readonly<{ communityId: string; meetingId: string }>): void {
  if (isServer) createJob({ type: JOB_TYPES.MEETINGS_MAKE_MANDATORY, params });
}

/** So many members at a time, then others have their turn. */
const BATCH = 10;

/** Who has the meeting on their agenda keeps it as it is, so the job may run again. */
async function carryOut(job: Job): Promise<void> {
  const { communityId, meetingId } = mandatoryMeeting.parse(job.data);
  const meetings = getCollection(COLLECTIONS_NAMES.MEETINGS);
  const profiles = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES);
  const people = profiles.table.find({ selector: { communityId, removedAt: null }, fields: { personId: 1 } });
  for (const [index, { _id, personId }] of people.entries()) {
    if (index % BATCH === 0) {
      await new Promise((resolve) => setImmediate(resolve));
      job.signal.throwIfAborted();
      job.progress(index, people.length);
    }
    const isOver = atomic(
      () => {
        const meeting = meetings.findOne({ _id: meetingId, communityId, removedAt: null });
        if (!meeting?.mandatory) return true;
        // Some may have left the event since.
        const isHere = profiles.findOne({ _id, removedAt: null }, { fields: { _id: 1 } }) !== undefined;
        if (isHere && typeof personId === "string" && !meeting.getMembershipFor({ personId }))
          meeting.createMembership(personId);
        return false;
      },
      { mayRepeat: true },
    );
    if (isOver) return;
  }
}

if (isServer) handleJobs(JOB_TYPES.MEETINGS_MAKE_MANDATORY, carryOut);
