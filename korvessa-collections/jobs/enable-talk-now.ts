import { getCollection } from "korvessa-platform/collection/registry";
import { handleJobs } from "korvessa-platform/jobs/handlers";
import type { Job } from "korvessa-platform/jobs/job";
import { eachDocument } from "korvessa-collections/jobs/each-document";
import { Id, schema } from "korvessa-platform/schema/schema";
import { enableTalkNow, isTalkNowFlagEnabled, markStaff } from "korvessa-utilities/common/enable-talk-now";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";

/**
 * Prepares a community for calls to its booths, if it still wants them. One whose pages are being built is looked at
 * again when they are there.
 */
async function prepareForCalls(job: Job): Promise<void> {
  const { communityId } = schema({ communityId: Id }).parse(job.data);
  const isWanted = (): boolean => {
    const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId);
    return !community?.isCreatingTemplate && isTalkNowFlagEnabled(communityId);
  };
  if (!isWanted()) return;
  // Thousands work at a trade show: all at once they would hold up everybody else for half a minute.
  const staff = { communityId, staffOrganizationId: { $ne: null } };
  await eachDocument(job, COLLECTIONS_NAMES.PEOPLE_PROFILES, staff, ({ _id }) =>
    markStaff({ communityId, _id }),
  );
  if (isWanted()) enableTalkNow(communityId);
}

handleJobs(JOB_TYPES.ENABLE_TALK_NOW, prepareForCalls);
