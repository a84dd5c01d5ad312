/*
 * Starts a test server, fills it with the example event and tells the process that started it the
 * event's details and port. The imports without names are there for their effects alone.
 */
import "imports/api/methods";
import "korvessa-api/publications";
import "korvessa-api/services";
import "korvessa-collections/collections";
import "korvessa-communication/server/setup/communication";
import "korvessa-platform/accounts/login";
import { openExampleEvent } from "imports/startup/server/example-event/example-event";
import { EVENT } from "imports/startup/server/example-event/write-event";
import { getCollection } from "korvessa-platform/collection/registry";
import { randomId } from "korvessa-platform/random";
import { startTestServer } from "korvessa-platform/protocol/testing/test-server";

const { http } = await startTestServer();
await openExampleEvent();
const { communityId } = EVENT;
const recipientPersonId = getCollection("people").findOne({ firstName: "Maya" })?._id;
for (const type of ["message-private", "lead"])
  getCollection("notifications").table.insert({ _id: randomId(), communityId, recipientPersonId, type });
const address = http.address();
// Sent last, so whoever gets the message finds the notifications stored. Without a channel to a
// parent process nothing is sent.
process.send?.({ ...EVENT, port: typeof address === "object" ? address?.port : undefined });
