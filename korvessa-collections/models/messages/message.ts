import { collectedRecordOf } from "korvessa-collections/models/record";
import messageSchema from "korvessa-schema/models/messages/message";

/** Something that a member has written. */
export default class Message extends collectedRecordOf(messageSchema) {}
