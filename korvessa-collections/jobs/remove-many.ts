import { getCollection } from "korvessa-platform/collection/registry";
import { handleJobs } from "korvessa-platform/jobs/handlers";
import type { Job } from "korvessa-platform/jobs/job";
import { eachDocument } from "korvessa-collections/jobs/each-document";
import { Id, schema } from "korvessa-platform/schema/schema";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";

const removal = schema({
  collectionName: String,
  selected: Array,
  "selected.$": Id,
  /** What the documents have in common, such as their community. */
  scope: { type: Object, blackbox: true },
  /** The field that marks them as removed. */
  deferDateAttribute: { type: String, defaultValue: "removedAt" },
  includingAccount: { type: Boolean, defaultValue: false },
});

/** Removes for good what is marked as removed, with all that follows. What has come back since stays. */
function removeMany(job: Job): Promise<void> {
  const { collectionName, selected, scope, deferDateAttribute, includingAccount } = removal.parse(job.data);
  const collection = getCollection(collectionName);
  const marked = { ...scope, _id: { $in: selected }, [deferDateAttribute]: { $ne: null } };
  return eachDocument(job, collectionName, marked, ({ _id }) => {
    collection.remove({ ...scope, _id }, { includingAccount });
  });
}

handleJobs(JOB_TYPES.REMOVE_MANY, removeMany);
