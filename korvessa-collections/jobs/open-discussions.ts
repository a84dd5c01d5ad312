/*
 * Goes through a community's organisation profiles and then its meetings, handing each to the
 * createForum of its own collection. Both passes share one job and one selector. No feature is
 * checked here; that is left to the two creators.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { handleJobs } from "korvessa-platform/jobs/handlers";
import type { Job } from "korvessa-platform/jobs/job";
import { Id, schema } from "korvessa-platform/schema/schema";
import { createForum as createMeetingForum } from "korvessa-collections/collections/meetings/create-forum";
import { createForum as createBoothForum } from "korvessa-collections/collections/organizations/create-forum";
import { eachDocument } from "korvessa-collections/jobs/each-document";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";

const { MEETINGS, ORGANIZATIONS_PROFILES } = COLLECTIONS_NAMES;

/** Meetings and organisations that are older than the community's wish for discussions get a place for them. */
async function openDiscussions(job: Job): Promise<void> {
  const { communityId } = schema({ communityId: Id }).parse(job.data);
  // `removedAt: null` also matches documents that lack the field, so those marked as removed are
  // what it leaves out.
  const present = { communityId, removedAt: null };
  await eachDocument(job, ORGANIZATIONS_PROFILES, present, ({ _id }) => {
    const profile = getCollection(ORGANIZATIONS_PROFILES).findOne(_id);
    if (profile) createBoothForum(profile);
  });
  await eachDocument(job, MEETINGS, present, ({ _id }) => {
    // The document handed over serves for its id alone; the creator gets the freshly loaded model.
    const meeting = getCollection(MEETINGS).findOne(_id);
    if (meeting) createMeetingForum(meeting);
  });
}

handleJobs(JOB_TYPES.OPEN_DISCUSSIONS, openDiscussions);
