/*
 * Defines the collection and the methods that the browser tests and their server share. A method's
 * body can run twice for one call, first as a simulation in the browser and then on the server,
 * and `isSimulation` tells it which run this is.
 */
import { DocumentCollection } from "korvessa-platform/collection/collection";
import { MethodError } from "korvessa-platform/errors";
import { newDocumentId } from "korvessa-platform/methods/document-ids";
import { ValidatedMethod } from "korvessa-platform/methods/validated-method";

/** What both sides of the tests know. */
export const notes = new DocumentCollection("notes");

type NewNote = Readonly<{ text: string }>;

export const addNote = new ValidatedMethod({
  name: "notes/add",
  validate: null,
  run({ text }: NewNote): string {
    return notes.insert({
      _id: newDocumentId("notes"),
      text,
      owner: this.userId,
      isSimulated: this.isSimulation,
    });
  },
});

/** The server refuses what the browser has already shown. */
export const removeNotes = new ValidatedMethod({
  name: "notes/remove",
  validate: null,
  // The simulation empties the list, while the server throws before it touches a document.
  run(): number {
    if (!this.isSimulation) throw new MethodError("not-allowed", "Notes are kept");
    return notes.remove({});
  },
});

export const addSlowly = new ValidatedMethod({
  name: "notes/addSlowly",
  validate: null,
  // The simulation inserts nothing, so both notes come from the server, ten seconds apart: "x,
  // begun" and then "x, ended".
  async run({ text }: NewNote): Promise<string> {
    this.unblock();
    if (this.isSimulation) return "";
    notes.insert({ text: `${text}, begun` });
    await new Promise((resolve) => setTimeout(resolve, 10_000));
    return notes.insert({ text: `${text}, ended` });
  },
});
