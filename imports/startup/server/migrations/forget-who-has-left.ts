import { getCollection } from "korvessa-platform/collection/registry";
import { eachInBatches } from "korvessa-platform/store/batches";
import type { Migration } from "korvessa-platform/store/migrations";
import { takeBack } from "korvessa-collections/collections/communication/take-back";
import { type Fields, isFields } from "korvessa-platform/ejson";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { COMMUNICATION_CAMPAIGNS, LEADS, MESSAGES, ORGANIZATIONS_TALK_NOW, PEOPLE_PROFILES } =
  COLLECTIONS_NAMES;

/** What campaigns tell of: how they name it, where it lies, and which of its fields says whose doing it is. */
const DOINGS = [
  ["messageId", MESSAGES, "authorId"],
  ["leadId", LEADS, "personId"],
  ["talkNowId", ORGANIZATIONS_TALK_NOW, "personId"],
] as const;

/** Whether a campaign tells of somebody's doing who is no longer in the event, or of what is no longer there. */
const isOver = (about: Fields): boolean =>
  DOINGS.some(([named, collection, whose]) => {
    const _id = textOf(about, named);
    if (!_id) return false;
    const [found] = getCollection(collection).table.find({ selector: { _id }, limit: 1 });
    const own = { personId: found?.[whose], communityId: found?.["communityId"] };
    return !own.personId || getCollection(PEOPLE_PROFILES).table.count({ selector: own, limit: 1 }) === 0;
  });

/** What others were told of people who have left still named them, and so did what messages and calls are found by. */
export const forgetWhoHasLeft: Migration = {
  number: 25,
  name: "forget the names of those who have left",
  run: async (store) => {
    await eachInBatches(store, COMMUNICATION_CAMPAIGNS, { notificationData: { $ne: null } }, (campaign) => {
      const about = campaign["notificationData"];
      if (isFields(about) && isOver(about)) takeBack(campaign._id);
    });
    for (const [name, selector] of [
      [MESSAGES, { recipientsIds: { $ne: null } }],
      [ORGANIZATIONS_TALK_NOW, {}],
    ] as const)
      await eachInBatches(store, name, selector, ({ _id }) => {
        getCollection(name).findOne(_id)?.updateSearchCache({ clearAll: true });
      });
  },
};
