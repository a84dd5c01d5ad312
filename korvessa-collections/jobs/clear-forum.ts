import { getCollection } from "korvessa-platform/collection/registry";
import { ONLY_IDS } from "korvessa-platform/collection/table";
import { handleJobs } from "korvessa-platform/jobs/handlers";
import { inBatches } from "korvessa-platform/store/batches";
import { currentStore } from "korvessa-platform/store/current";
import { Id, schema } from "korvessa-platform/schema/schema";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import { chunk } from "korvessa-vendor/lodash";

const removedForum = schema({ communityId: Id, forumId: Id });

/** Phones hear of so many removals by one note. */
const TOGETHER = 50;

/** A hall has written thousands of lines in the chat of a session that was removed. */
handleJobs(JOB_TYPES.MESSAGES_CLEAR_FORUM, async (job) => {
  const ofForum = removedForum.parse(job.data);
  const { communityId } = ofForum;
  const messages = getCollection(COLLECTIONS_NAMES.MESSAGES);
  // With a message go all answers to it at once: so these go first.
  for (const parentId of [{ $ne: null }, null]) {
    const found = messages.table.find({ selector: { ...ofForum, parentId }, fields: ONLY_IDS });
    await inBatches(currentStore(), chunk(found, TOGETHER), (some) => {
      job.signal.throwIfAborted();
      messages.remove({ _id: { $in: some.map(({ _id }) => _id) }, communityId }, { communityId });
    });
  }
});
