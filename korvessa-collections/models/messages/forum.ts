import { recordOf } from "korvessa-collections/models/record";
import forumSchema from "korvessa-schema/models/messages/forum";

/** A place where members write. */
export default class Forum extends recordOf(forumSchema) {}
