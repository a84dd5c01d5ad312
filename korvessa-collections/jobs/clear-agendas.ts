import { getCollection } from "korvessa-platform/collection/registry";
import { handleJobs } from "korvessa-platform/jobs/handlers";
import { eachDocument } from "korvessa-collections/jobs/each-document";
import { Id, schema } from "korvessa-platform/schema/schema";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";

const { PEOPLE_PROFILES } = COLLECTIONS_NAMES;

const removedMeeting = schema({ communityId: Id, meetingId: Id });

/** The profiles of thousands may name a session that was removed. */
handleJobs(JOB_TYPES.MEETINGS_CLEAR_AGENDAS, (job) => {
  const { communityId, meetingId } = removedMeeting.parse(job.data);
  return eachDocument(job, PEOPLE_PROFILES, { communityId, meetingsIds: meetingId }, ({ _id }) => {
    const $pull = { meetingsIds: meetingId };
    getCollection(PEOPLE_PROFILES).update({ _id, communityId }, { $pull }, { noHooks: true, communityId });
  });
});
