/*
 * Handles the job that follows the removal of a meeting: it first removes the memberships of that
 * meeting, then takes its id out of the profiles that still list it, both within one community.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { handleJobs } from "korvessa-platform/jobs/handlers";
import { eachDocument } from "korvessa-collections/jobs/each-document";
import { Id, schema } from "korvessa-platform/schema/schema";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";

const { MEETINGS_MEMBERSHIPS, PEOPLE_PROFILES } = COLLECTIONS_NAMES;

const removedMeeting = schema({ communityId: Id, meetingId: Id });

/** Thousands may have been members of a session that was removed, and their profiles name it. */
handleJobs(JOB_TYPES.MEETINGS_CLEAR_AGENDAS, async (job) => {
  const { communityId, meetingId } = removedMeeting.parse(job.data);
  const quietly = { noHooks: true, communityId };
  await eachDocument(job, MEETINGS_MEMBERSHIPS, { communityId, meetingId }, ({ _id }) => {
    getCollection(MEETINGS_MEMBERSHIPS).remove({ _id, communityId }, quietly);
  });
  // `meetingsIds` is an array, so the selector matches profiles that contain the id, and `$pull`
  // takes out that id alone: [a, b, c] without b becomes [a, c]. A profile already done no longer
  // matches, so a repeated run finds only what is left.
  await eachDocument(job, PEOPLE_PROFILES, { communityId, meetingsIds: meetingId }, ({ _id }) => {
    const $pull = { meetingsIds: meetingId };
    getCollection(PEOPLE_PROFILES).update({ _id, communityId }, { $pull }, quietly);
  });
});
