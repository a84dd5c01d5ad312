/*
 * Links a credit to its meeting by a lookup through meetingId at each call; the schema's own
 * "meeting" is omitted, which leaves that name free for the method.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import { collectedRecordOf } from "korvessa-collections/models/record";
import { ceuCreditSchema } from "korvessa-schema/models/meetings/ceu-credit";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Credits that somebody has got for a meeting. */
export default class CeuCreditModel extends collectedRecordOf(ceuCreditSchema.omit("meeting")) {
  meeting(): Meeting | undefined {
    return getCollection(COLLECTIONS_NAMES.MEETINGS).findOne(this.meetingId);
  }
}
