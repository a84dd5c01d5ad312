/*
 * Cuts the note schema in two: the meeting on one side, the notes on the other.
 */
import { noteSchema } from "korvessa-schema/models/note";

export const notesSelectorSchema = noteSchema.pick("meetingId");
export const notesChangesSchema = noteSchema.pick("notes");
export const notesDocSchema = noteSchema.pick("meetingId");
