import { collectedRecordOf } from "korvessa-collections/models/record";
import { noteSchema } from "korvessa-schema/models/note";

/** A private note of a member, mostly on a meeting. */
export class Note extends collectedRecordOf(noteSchema) {}
