import { takesPart } from "korvessa-api/utils/access/standing";
import { getCollection } from "korvessa-platform/collection/registry";
import { eachInBatches } from "korvessa-platform/store/batches";
import type { Migration } from "korvessa-platform/store/migrations";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { WANT_TO_MEET_TYPE } from "korvessa-utilities/constants/want-to-meet";

const { WANT_TO_MEET } = COLLECTIONS_NAMES;

/** Who had wanted to meet a booth that was taken out counted as a wish left whenever meetings were arranged. */
export const forgetGoneBooths: Migration = {
  number: 26,
  name: "forget who wanted to meet booths that were taken out",
  run: (store) =>
    eachInBatches(
      store,
      WANT_TO_MEET,
      { requesteeType: WANT_TO_MEET_TYPE.ORGANIZATION },
      ({ _id, communityId, requesteeId }) => {
        if (!takesPart(String(requesteeId), String(communityId)))
          getCollection(WANT_TO_MEET).remove({ _id }, { communityId: String(communityId) });
      },
    ),
};
