/*
 * Serves notes and one user over HTTP from a store in DATA_DIR, with publications and methods that
 * tests call, some of which fail on purpose. The store is set before any collection is read, and
 * everything is registered before clients are served. The message to the parent process comes
 * last, because the parent takes it as the sign that the site can be used.
 */
import { once } from "node:events";
import { createServer } from "node:http";
import "korvessa-platform/accounts/login";
import "korvessa-platform/accounts/own-user";
import { createUser } from "korvessa-platform/accounts/users";
import { hashPassword } from "korvessa-platform/accounts/passwords";
import { Collection } from "korvessa-platform/collection/collection";
import { StoreAwayError } from "korvessa-platform/collection/table";
import { keepDocumentsIn } from "korvessa-platform/collection/tables";
import { MethodError } from "korvessa-platform/errors";
import { TRY_LATER } from "korvessa-platform/methods/caller-error";
import { registerMethod } from "korvessa-platform/methods/registry";
import { serveClients } from "korvessa-platform/protocol/server";
import { Channel, publishEvent } from "korvessa-platform/publications/channel";
import { publish } from "korvessa-platform/publications/publish";
import { openStore } from "korvessa-platform/store/store";
import { notes } from "korvessa-platform/client/testing/notes";

/** A small server that tests start as a process: notes that everybody sees, and one user. */
const store = openStore({ folder: process.env["DATA_DIR"] ?? "" });
keepDocumentsIn(store);
const users = new Collection("users");
publish("notes", () => notes.find({}));
// Without a user the subscription ends with an error. Otherwise it brings only the notes whose
// `owner` is that user.
publish("own", function () {
  if (this.userId === null) throw new Error("Nobody is signed in");
  return notes.find({ owner: this.userId });
});
/**
 * Belongs to the process: the first subscription after each start fails, and all later ones get
 * the notes.
 */
let isAway = true;
publish("notes of a database that comes back", () => {
  if (!isAway) return notes.find({});
  isAway = false;
  throw new StoreAwayError("no way there");
});
registerMethod("notes/texts", () =>
  notes
    .find({})
    .documents()
    .map(({ text }) => text),
);
publish("news", () => new Channel("news"));
registerMethod("tell", (news) => publishEvent("news", news));
/** Takes each note only when it comes again. */
const secondTime = (error: Error) => {
  // Each method made here has its own set, so a refusal by one does not count for another. A text
  // stays in the set: "a" is refused once and inserted at every later call.
  const refused = new Set<unknown>();
  return (note: unknown) => {
    // Object() turns null or undefined into an empty object, so taking `text` from it cannot
    // throw.
    const { text } = Object(note);
    if (!refused.has(text)) {
      refused.add(text);
      throw error;
    }
    return notes.insert(Object(note));
  };
};
registerMethod("notes/addToFullDisk", secondTime(new Error("The disk is full")));
registerMethod("scanner#scan", secondTime(new MethodError(TRY_LATER, "Too many badges")));
registerMethod("leads#note", (note) => notes.insert(Object(note)));
registerMethod("echo", (argument) => argument);
registerMethod("who", function () {
  return this.userId;
});

const http = createServer().listen(Number(process.env["PORT"] ?? 0), "127.0.0.1");
// The address is known only once the server listens, and with port 0 the system picks the port.
await once(http, "listening");
serveClients(http, store);
// A process that starts again in the same folder finds its user there and adds no second one.
if (users.find({}).count() === 0) createUser({ username: "ada" }, await hashPassword("correct horse"));
// `send` exists only in a process that was forked with a channel; started by hand, the server
// skips this.
process.send?.(http.address());
