/*
 * Runs a small notification server in its own process for tests to drive over the wire. Two
 * in-memory collections back both the publications and the registered methods, so what one method
 * writes is what the next fetch returns. The last lines listen on a free loopback port, attach the
 * client protocol and send the address to the parent process.
 */
import { once } from "node:events";
import { createServer } from "node:http";
import { Collection } from "korvessa-platform/collection/collection";
import { keepDocumentsIn } from "korvessa-platform/collection/tables";
import { registerMethod } from "korvessa-platform/methods/registry";
import { serveClients } from "korvessa-platform/protocol/server";
import { Channel, publishEvent } from "korvessa-platform/publications/channel";
import { publish } from "korvessa-platform/publications/publish";
import { openStore } from "korvessa-platform/store/store";

/** A small server that tests start as a process: one profile and its notifications. */
const store = openStore({ folder: process.env["DATA_DIR"] ?? "" });
keepDocumentsIn(store);
const profiles = new Collection("people-profiles");
const notifications = new Collection("notifications");
profiles.insert({ _id: "profile", communityId: "community", unreadNotificationsCount: 1 });

publish("profiles", () => profiles.find({}));
publish("notifications/notifications#snoozed", () => new Channel("snoozed"));

type Fetched = Readonly<{ limit?: number; ids?: readonly string[] }>;

const fetchNotifications = ({ limit, ids }: Fetched) => ({
  notifications: notifications
    .find(ids ? { _id: { $in: ids } } : {}, { sort: { createdAt: -1 }, limit })
    .documents(),
});
registerMethod("notifications/notifications#fetch", (terms) =>
  fetchNotifications(typeof terms === "object" ? { ...terms } : {}),
);

/**
 * Shared by every insert, so each notification is one minute newer than the one before: after
 * keeping "a" and then "b", a fetch with limit 1 returns "b".
 */
let minute = 0;
const keep = (title: unknown) =>
  notifications.insert({
    _id: String(title),
    title,
    communityId: "community",
    createdAt: new Date(2026, 0, 1, 0, minute++),
  });
registerMethod("keep", (...titles) => titles.map(keep));
// Unlike "keep", this also raises the unread count, by 2 for two titles.
registerMethod("notify", (...titles) => {
  titles.forEach(keep);
  profiles.update("profile", { $inc: { unreadNotificationsCount: titles.length } });
});
registerMethod("forget", (_id) => notifications.remove(String(_id)));
registerMethod("read", () => profiles.update("profile", { $inc: { unreadNotificationsCount: -1 } }));
registerMethod("tellSnoozed", (event) => publishEvent("snoozed", event));

const http = createServer().listen(0, "127.0.0.1");
await once(http, "listening");
serveClients(http, store);
// The address is known once "listening" has fired, and `send` exists just when the parent opened a
// message channel.
process.send?.(http.address());
