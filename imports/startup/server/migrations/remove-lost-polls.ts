/*
 * Goes through the poll instances of sessions and then of booths in batches, and hands those whose
 * session or booth no longer exists to deleteSurvey. Instances with a living entity are left as
 * they are.
 */
import { deleteSurvey } from "korvessa-collections/collections/surveys/assignment";
import { getCollection } from "korvessa-platform/collection/registry";
import { eachInBatches } from "korvessa-platform/store/batches";
import type { Migration } from "korvessa-platform/store/migrations";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { MEETINGS, ORGANIZATIONS_PROFILES, SURVEYS_INSTANCES } = COLLECTIONS_NAMES;

/** The polls of sessions and booths stayed when these were removed, and nobody could open them any more. */
export const removeLostPolls: Migration = {
  number: 27,
  name: "remove the polls of sessions and booths that were removed",
  run: async (store) => {
    for (const entityCollectionName of [MEETINGS, ORGANIZATIONS_PROFILES])
      await eachInBatches(
        store,
        SURVEYS_INSTANCES,
        { entityCollectionName },
        ({ _id: surveyInstanceId, communityId, entityId: _id }) => {
          // The instance's entityId is looked up as an _id in the collection of this round. One
          // match settles whether it exists, hence the limit of 1.
          if (getCollection(entityCollectionName).table.count({ selector: { _id }, limit: 1 }) === 0)
            deleteSurvey({ communityId: String(communityId), surveyInstanceId });
        },
      );
  },
};
