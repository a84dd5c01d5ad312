import { getCollection } from "korvessa-platform/collection/registry";
import type { Migration } from "korvessa-platform/store/migrations";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import createJob from "korvessa-utilities/lib/ddp/remote/create-job";

/** Where discussions had been switched on later, the pages of what was there before had none. */
export const openDiscussions: Migration = {
  number: 13,
  name: "open discussions that were switched on later",
  run() {
    for (const { _id: communityId } of getCollection(COLLECTIONS_NAMES.COMMUNITIES).find({}).fetch())
      createJob({ type: JOB_TYPES.OPEN_DISCUSSIONS, params: { communityId } });
  },
};
