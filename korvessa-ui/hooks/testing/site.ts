/*
 * Runs as a child process that starts an event on a server, stores a meeting with its host, a file
 * and a survey for it, and registers the `test.*` methods by which the page of a test reads and
 * changes that data. The settings are imported first because later modules may read them while
 * they load. The ids go to the parent in one message at the very end, when the methods are already
 * registered, so whoever waits for it can call them at once.
 */
import "korvessa-ui/hooks/testing/settings";
import "imports/api/methods";
import "korvessa-api/publications";
import "korvessa-api/services";
import "korvessa-communication/api/methods/set-player-id";
import { statistics } from "korvessa-api/api/statistics/methods/query-statistics-method";
import { TestEvent } from "korvessa-api/utils/testing/event";
import { createLoginToken } from "korvessa-platform/accounts/login-tokens";
import { getCollection } from "korvessa-platform/collection/registry";
import { isFields } from "korvessa-platform/ejson";
import { MethodError } from "korvessa-platform/errors";
import { registerMethod } from "korvessa-platform/methods/registry";
import { COLLECTIONS_NAMES as C } from "korvessa-utilities/constants/collections-names";
import { CRUD, GROUPS, TARGET_ROLES } from "korvessa-utilities/constants/permissions";
import { encryptAes } from "korvessa-vendor/crypto";

/** An event on a server that tests start as a process. Its people are those whom a rule of access can tell apart. */
const event = await TestEvent.start();
event.openToAll();
for (const can of [CRUD.CREATE, CRUD.DESTROY])
  event.allow({ can, target: TARGET_ROLES.WANT_TO_MEET, group: GROUPS.PRIVATE_MEETINGS });
event.allow({ can: CRUD.CREATE, target: TARGET_ROLES.NOTES, group: GROUPS.MEETINGS });
event.allow({ can: CRUD.READ, target: TARGET_ROLES.FILE, group: GROUPS.FILES });
const { communityId, accountId, siteId, organizationId, people } = event;
event.change(C.COMMUNITIES, communityId, { name: "Fair", isAgendaCheckInEnabled: true });

/**
 * Stored before the membership below, which refers to the role by this id.
 */
const host = event.store(C.MEETINGS_ROLES, { communityId, name: "Host", enabledForWebinarHost: true });
const meetingId = event.store(C.MEETINGS, { communityId, name: "Keynote", isChatDisabled: true });
const { personId } = people.otherMember;
event.store(C.MEETINGS_MEMBERSHIPS, { communityId, meetingId, personId, rolesIds: [host] });
const fileId = event.store(C.FILES, { communityId, _meetingId: meetingId, name: "Slides" });
const surveyId = event.store(C.SURVEYS, { communityId, name: "How was it?", type: "survey" });
const entity = { communityId, entityId: meetingId, entityCollectionName: C.MEETINGS };
const surveyInstanceId = event.store(C.SURVEYS_INSTANCES, { ...entity, surveyId, type: "survey" });

// Answers with what was asked, the types and the organization, so that a test can see which query
// arrived.
statistics.provide((types, { organizationId: booth }) => ({ types, booth }));

/**
 * The name comes from another process. It is compared with the own entries instead of being used
 * as a key, so "constructor" finds nobody and throws.
 */
const roleOf = (name: unknown) => {
  const found = Object.entries(people).find(([role]) => role === name)?.[1];
  if (!found) throw new MethodError("no-such-role", "Nobody has this role");
  return found;
};
registerMethod("test.token", (role) => createLoginToken(roleOf(role).userId).token);
// The key repeats `loginQrCodeSecret` of the settings, so both have to change together.
registerMethod("test.loginCode", (role, address) =>
  encryptAes(
    `${String(address)}/people?authToken=${createLoginToken(roleOf(role).userId).token}`,
    "badge key",
  ),
);
// A `communityId` among the fields wins over the event's own, as it is spread later.
registerMethod("test.store", (collection, fields) =>
  event.store(String(collection), isFields(fields) ? { communityId, ...fields } : {}),
);
registerMethod("test.change", (collection, _id, fields) => {
  if (isFields(fields)) event.change(String(collection), String(_id), fields);
});
registerMethod("test.find", (collection) => getCollection(String(collection)).find({}).documents());

const address = event.server.http.address();
// `process.send` exists only when a parent has opened a channel, as `fork` does.
process.send?.({
  port: typeof address === "object" ? address?.port : undefined,
  communityId,
  accountId,
  siteId,
  organizationId,
  meetingId,
  fileId,
  surveyInstanceId,
  people,
});
