import { DocumentCollection } from "korvessa-platform/collection/collection";

export type Note = Readonly<{ _id: string; text: string }>;

/** The browser test's own collection: both halves of the app are built with it for that test only. */
export const notes = new DocumentCollection<Note>("trialNotes");

/** What stands in the place of a note while it is slowly written. */
export const UNFINISHED = "Somebody is writing …";
