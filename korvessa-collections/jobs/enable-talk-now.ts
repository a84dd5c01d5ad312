import { getCollection } from "korvessa-platform/collection/registry";
import { handleJobs } from "korvessa-platform/jobs/handlers";
import type { Job } from "korvessa-platform/jobs/job";
import { Id, schema } from "korvessa-platform/schema/schema";
import { enableTalkNow, isTalkNowFlagEnabled } from "korvessa-utilities/common/enable-talk-now";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";

/**
 * Prepares a community for calls to its booths, if it still wants them. One whose pages are being built is looked at
 * again when they are there.
 */
function prepareForCalls(job: Job): void {
  const { communityId } = schema({ communityId: Id }).parse(job.data);
  const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId);
  if (!community?.isCreatingTemplate && isTalkNowFlagEnabled(communityId)) enableTalkNow(communityId);
}

handleJobs(JOB_TYPES.ENABLE_TALK_NOW, prepareForCalls);
