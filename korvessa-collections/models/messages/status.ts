import { recordOf } from "korvessa-collections/models/record";
import statusSchema from "korvessa-schema/models/messages/status";

/** What one person has done with one message. */
export default class MessageStatus extends recordOf(statusSchema) {}
