/*
 * Works off a job that names one meeting by computing credits for its memberships that carry a
 * check-in. The job's data becomes a selector, eachDocument hands over what matches, and
 * computeCeuCredits gets each membership together with its meeting.
 */
import { computeCeuCredits } from "korvessa-collections/collections/meetings/memberships/credits";
import { eachDocument } from "korvessa-collections/jobs/each-document";
import { getCollection } from "korvessa-platform/collection/registry";
import { handleJobs } from "korvessa-platform/jobs/handlers";
import type { Job } from "korvessa-platform/jobs/job";
import { Id, schema } from "korvessa-platform/schema/schema";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";

const attendedMeeting = schema({ communityId: Id, meetingId: Id });

/** Gives all who have been at a meeting the credits that it has got since. */
function giveCredits(job: Job): Promise<void> {
  const { communityId, meetingId } = attendedMeeting.parse(job.data);
  // `$ne: null` also leaves out memberships without the field, so nobody counts as present by
  // default.
  const present = { communityId, meetingId, checkedInAt: { $ne: null } };
  return eachDocument(job, COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS, present, ({ _id }) => {
    // Read anew by id; a membership or meeting that is gone by then is skipped.
    const membership = getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS).findOne(_id);
    const meeting = membership?.getMeeting();
    if (membership && meeting) computeCeuCredits({ membership, meeting });
  });
}

handleJobs(JOB_TYPES.MEETINGS_GIVE_CREDITS, giveCredits);
