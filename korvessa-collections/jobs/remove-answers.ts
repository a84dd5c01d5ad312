/*
 * Deletes the answers given to one survey instance of a community, one at a time through
 * eachDocument.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { handleJobs } from "korvessa-platform/jobs/handlers";
import { eachDocument } from "korvessa-collections/jobs/each-document";
import { Id, schema } from "korvessa-platform/schema/schema";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";

const { SURVEYS_ANSWERS } = COLLECTIONS_NAMES;

const removedInstance = schema({ communityId: Id, surveyInstanceId: Id });

/** A large audience has answered thousands of times. */
handleJobs(JOB_TYPES.SURVEYS_REMOVE_ANSWERS, (job) => {
  // The parsed data is itself the selector, so a field added to the schema would also narrow down
  // which answers are deleted.
  const given = removedInstance.parse(job.data);
  const { communityId } = given;
  return eachDocument(job, SURVEYS_ANSWERS, given, ({ _id }) => {
    getCollection(SURVEYS_ANSWERS).remove({ _id, communityId }, { noHooks: true, communityId });
  });
});
