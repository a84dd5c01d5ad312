import type { Collection } from "korvessa-platform/collection/collection";
import { getCollection } from "korvessa-platform/collection/registry";
import { handleJobs } from "korvessa-platform/jobs/handlers";
import type { Job } from "korvessa-platform/jobs/job";
import { allCollections } from "korvessa-collections/collections/helpers/get-by-name";
import { removeVideoMeeting } from "korvessa-collections/collections/meetings/video/follow-meeting";
import { eachDocument } from "korvessa-collections/jobs/each-document";
import { Id, schema } from "korvessa-platform/schema/schema";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import { sortBy } from "korvessa-vendor/lodash";

const removedCommunity = schema({ communityId: Id });

/** Nobody is left whom a single record could concern. */
const ALL = { allowKorvessaAdminRemoval: true, force: true, noHooks: true };

/** Removes all that belonged to a community, a little at a time. One that is there again keeps everything. */
async function clearUpAfterCommunity(job: Job): Promise<void> {
  const { communityId } = removedCommunity.parse(job.data);
  if (getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId)) return;
  await eachDocument(job, COLLECTIONS_NAMES.MEETINGS, { communityId }, ({ _id }) => {
    const meeting = getCollection(COLLECTIONS_NAMES.MEETINGS).findOne(_id);
    if (meeting) removeVideoMeeting(meeting);
  });
  // Each change is noted in the bundles of its data, removals too: these go last.
  const isLast = ({ _name }: Collection): boolean => _name === COLLECTIONS_NAMES.TIMESTAMP_BUNDLES;
  for (const collection of sortBy(allCollections(), isLast))
    if (collection._name)
      await eachDocument(job, collection._name, { communityId }, ({ _id }) => {
        collection.remove({ _id, communityId }, ALL);
      });
}

handleJobs(JOB_TYPES.CLEANUP_DATABASE, clearUpAfterCommunity);
