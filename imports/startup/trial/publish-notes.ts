/*
 * Publishes the notes sorted by text and offers two ways to add one, at once or in two writes with
 * a pause between them.
 */
import { notes, UNFINISHED } from "imports/startup/trial/notes";
import { registerMethod } from "korvessa-platform/methods/registry";
import { publish } from "korvessa-platform/publications/publish";

publish("trialNotes", () => notes.find({}, { sort: { text: 1 } }));
registerMethod("trialNotes#add", (text) => notes.insert({ text: String(text) }));
registerMethod("trialNotes#addSlowly", async (text) => {
  // Subscribers see the placeholder for about half a second, which gives a test time to act during
  // the call.
  const id = notes.insert({ text: UNFINISHED });
  await new Promise((resolve) => setTimeout(resolve, 500));
  notes.update(id, { $set: { text: String(text) } });
  return id;
});
