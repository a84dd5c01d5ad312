/*
 * Leads from a status to the person and the message whose ids it holds, with a fresh lookup on
 * each call. The schema is taken without message and person, which leaves those names to the
 * methods.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type Message from "korvessa-collections/models/messages/message";
import type Person from "korvessa-collections/models/people/person";
import { collectedRecordOf } from "korvessa-collections/models/record";
import statusSchema from "korvessa-schema/models/messages/status";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** What one person has done with one message. */
export default class MessageStatus extends collectedRecordOf(statusSchema.omit("message", "person")) {
  person(): Person | undefined {
    return getCollection(COLLECTIONS_NAMES.PEOPLE).findOne(this.personId);
  }

  message(): Message | undefined {
    return getCollection(COLLECTIONS_NAMES.MESSAGES).findOne(this.messageId);
  }
}
