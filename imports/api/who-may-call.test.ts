/*
 * Calls each listed method as every kind of caller, and checks who gets through and who is refused
 * without anything being written. One event serves the whole run: what the calls are about is
 * stored while the module loads, since the table of cases carries the ids. The cases then run in
 * the table's order on the same stored rows, so what one leaves behind is there for the next. A
 * last group sends malformed arguments as the administrator, and wants them turned away as
 * invalid.
 */
import { afterAll, beforeAll, expect, test } from "vitest";
import "imports/api/methods";
import { fakeVideoService } from "korvessa-collections/collections/meetings/testing/video-service";
import { statistics } from "korvessa-api/api/statistics/methods/query-statistics-method";
import { type Role, ROLES, TestEvent } from "korvessa-api/utils/testing/event";
import { getCollection, registeredCollections } from "korvessa-platform/collection/registry";
import { methodNames } from "korvessa-platform/methods/registry";
import type { PlainClient } from "korvessa-platform/protocol/testing/plain-client";
import { randomId } from "korvessa-platform/random";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CRUD, GROUPS, TARGET_ROLES, WHEN } from "korvessa-utilities/constants/permissions";

fakeVideoService();
/**
 * Awaited while the module loads and not in a `beforeAll`: the table of cases is built at that
 * time as well, and needs the event's ids.
 */
const event = await TestEvent.start();
afterAll(() => event.stop());

const C = COLLECTIONS_NAMES;
const { accountId, communityId, organizationId, people } = event;
const { member, otherMember, staff } = people;
const { personId, userId } = member;

type Caller = Role | "visitor";
const ALL: readonly Caller[] = ["visitor", ...ROLES];
const SIGNED_IN: readonly Caller[] = ROLES;
/**
 * Spelled out, unlike the two above: a role added to `ROLES` joins `ALL` and `SIGNED_IN` by
 * itself, and is expected to be refused wherever these four are named.
 */
const MEMBERS: readonly Caller[] = ["member", "otherMember", "staff", "administrator"];
const BOOTH: readonly Caller[] = ["staff", "administrator"];
const ADMINISTRATOR: readonly Caller[] = ["administrator"];
/** What the calls are about is the member's. */
const OWNER: readonly Caller[] = ["member"];
const OWNER_OR_ADMINISTRATOR: readonly Caller[] = ["member", "administrator"];

// An empty answer is enough here: the table's statistics queries ask who may call, not what the
// numbers are.
statistics.provide(() => []);
event.openToAll();
for (const [can, target, group] of [
  [CRUD.CREATE, TARGET_ROLES.MEETINGS_MEMBERSHIP, GROUPS.MEETINGS],
  [CRUD.CREATE, TARGET_ROLES.NOTES, GROUPS.MEETINGS],
  [CRUD.CREATE, TARGET_ROLES.MEETINGS_PRIVATE_MEMBERSHIP, GROUPS.PRIVATE_MEETINGS],
  [CRUD.UPDATE, TARGET_ROLES.MEETINGS_PRIVATE_MEMBERSHIP, GROUPS.PRIVATE_MEETINGS],
  [CRUD.READ, TARGET_ROLES.MEETINGS_PRIVATE_EDIT, GROUPS.PRIVATE_MEETINGS],
  [CRUD.CREATE, TARGET_ROLES.WANT_TO_MEET, GROUPS.PRIVATE_MEETINGS],
  [CRUD.DESTROY, TARGET_ROLES.WANT_TO_MEET, GROUPS.PRIVATE_MEETINGS],
  [CRUD.CREATE, TARGET_ROLES.MESSAGE_PUBLIC, GROUPS.MESSAGES],
  [CRUD.DESTROY, TARGET_ROLES.MEETINGS_PRIVATE_PIN, GROUPS.MESSAGES],
  [CRUD.CREATE, TARGET_ROLES.POLL_ANSWER, GROUPS.POLLS],
  [CRUD.READ, TARGET_ROLES.FILE, GROUPS.FILES],
  [CRUD.UPDATE, TARGET_ROLES.ORGANIZATION_EDIT, GROUPS.PAGES],
] as const)
  event.allow({ can, target, group });
// Bound to the owner, unlike the grants above: the table expects that the member can destroy the
// message and that even the administrator is refused.
event.allow({
  can: CRUD.DESTROY,
  target: TARGET_ROLES.MESSAGE_PUBLIC,
  group: GROUPS.MESSAGES,
  when: WHEN.OWNER,
});

const here = { communityId, accountId };
// The table asks `getScopeByDomain` for this very domain, so the two have to be changed together.
event.change(C.COMMUNITIES, communityId, {
  name: "Fair",
  domain: "fair.example",
  timeZone: "UTC",
  isEmailChangeAllowed: true,
  isSignUpEnabled: true,
});
event.store(C.ORGANIZATIONS, { _id: organizationId, accountId });
/**
 * Addressed to the member, which is why the table lets nobody else mark it as read or snooze it.
 */
const notification = event.store(C.NOTIFICATIONS, { ...here, recipientPersonId: personId });

/** The member speaks at this meeting. */
const meetingId = event.store(C.MEETINGS, { ...here, name: "Talk" });
const speaker = event.store(C.MEETINGS_ROLES, { ...here, name: "Speaker" });
event.store(C.MEETINGS_MEMBERSHIPS, { ...here, meetingId, personId, rolesIds: [speaker] });
/**
 * The table's `updateRole` names this role by its key, while the membership below holds its id.
 */
const attendee = event.store(C.MEETINGS_ROLES, { ...here, key: "attendee", isSystem: true });
const privateId = event.store(C.MEETINGS, { ...here, name: "Coffee", isPrivate: true });
const invited = { meetingId: privateId, personId, rolesIds: [attendee] };
const membershipId = event.store(C.MEETINGS_MEMBERSHIPS, { ...here, ...invited });
/**
 * Has a fixed id, so that the same wish can be put back before each call that removes it.
 * Otherwise the member's call would leave the administrator nothing to remove.
 */
const wish = { ...here, _id: randomId(), requesterId: personId, requesteeId: staff.personId, order: 0 };
event.store(C.WANT_TO_MEET, wish);
const forumId = event.store(C.MESSAGES_FORUMS, { ...here, type: "public", name: "Plaza" });
const messageId = event.store(C.MESSAGES, { ...here, forumId, authorId: personId, body: "Hello" });

const boothId = getCollection(C.ORGANIZATIONS_PROFILES).findOne({ organizationId })?._id;
event.change(C.ORGANIZATIONS_PROFILES, String(boothId), { enabledForLeadRetrieval: true });
// Makes staff one of the organization whose booth, files and leads the calls are about. The member
// gets no such row, and is refused wherever the table says `BOOTH`.
event.store(C.ORGANIZATIONS_MEMBERSHIPS, { ...here, organizationId, personId: staff.personId });
const plan = {
  type: "FILE_UPLOADED",
  name: "Plan",
  filename: "plan.pdf",
  size: 5,
  url: "https://a.example/b",
};
/**
 * Two files, because a move needs a neighbour: the table puts the one at position 1 after the one
 * at position 2.
 */
const [fileId, afterId] = [1, 2].map((position) =>
  event.store(C.FILES, { ...here, ...plan, position, _organizationId: organizationId }),
);
const reading = event.store(C.FILE_ACCESS_LOGS, { ...here, personId, fileId });

const question = event.store(C.PROFILES_ATTRIBUTES, { ...here, name: "why", type: "String" });
/**
 * Stores a survey of its own for each place, and answers the instance's id in the shape in which
 * the survey methods take it. The result can be sent as it is, or spread into a larger argument.
 */
const ask = (entityCollectionName: string, entityId: string | undefined) => {
  const surveyId = event.store(C.SURVEYS, { ...here, name: "Poll", attributesIds: [question] });
  const place = { entityCollectionName, entityId, surveyId, type: "poll" };
  return { surveyInstanceId: event.store(C.SURVEYS_INSTANCES, { ...here, ...place }) };
};
/**
 * The same kind of poll in three places, since the place decides who may close it: the member and
 * the administrator at the talk, staff and the administrator at the booth, the administrator alone
 * on the page.
 */
const [atTalk, atBooth, onPage] = [
  ask(C.MEETINGS, meetingId),
  ask(C.ORGANIZATIONS_PROFILES, boothId),
  ask(C.PAGES, "page"),
];
/**
 * Stores nothing, unlike `ask`: this is only the argument with which `upsert` is to make a poll at
 * the given place.
 */
const newPoll = (entityCollectionName: string, entityId: string | undefined) => ({
  survey: { name: "New poll", type: "poll" },
  attributes: [],
  surveyInstance: { entityCollectionName, entityId },
});
/**
 * Points at an answer by poll, question, text and person instead of an id. It has to agree with
 * what otherMember sends to `#answer` earlier in the table, or voting, hiding and removing would
 * name an answer that nobody has given.
 */
const written = { ...atTalk, questionName: "why", answerText: "because", personId: otherMember.personId };

// The table's `assignLeadToPerson` hands this lead to staff, and finds it by the same person.
event.store(C.LEADS, { ...here, organizationId, personId: otherMember.personId, type: "ACTIVE" });
const visit = { organizationId, personId, type: "VISIT" };
const filter = { communityId, startDate: new Date(0), endDate: new Date() };

/** During the trade show the member calls the booth. */
const [hourAgo, inAnHour] = [-3_600_000, 3_600_000].map((time) => new Date(Date.now() + time));
// Runs from 3,600,000 ms ago to 3,600,000 ms from now, so the calls to the booth fall inside it
// with an hour to spare.
event.store(C.MEETINGS, { ...here, isTalkNow: true, startsAt: hourAgo, _endsAt: inAnHour });
/**
 * Names staff as the one to respond, so the table expects `respond` to work for staff alone and to
 * refuse even the administrator.
 */
const ringing = { organizationId, personId, responderId: staff.personId, createdAt: new Date() };
const callId = event.store(C.ORGANIZATIONS_TALK_NOW, { ...here, ...ringing });

/**
 * Somebody besides the callers: resetting this password, or adding this person to the booth and
 * removing them, leaves alone the accounts with which the clients are connected.
 */
const forgetful = event.addPerson({});
const password = "harbour lights";
/**
 * A function and not a value, so that each caller brings a fresh token instead of the one that the
 * caller before has used.
 */
const newPassword = () => {
  const { token } = getCollection(C.PASSWORD_RESET_TOKENS).createNew({
    communityId,
    userId: forgetful.userId,
  });
  return { token, password, confirmPassword: password };
};

/**
 * Each method, with what is sent, and who may do that. Where each call must send something else, a function makes it.
 * They are called in this order.
 */
const CASES: readonly (readonly [string, object | (() => object), readonly Caller[]])[] = [
  ["users.getCurrentTime", {}, ALL],
  ["getScopeByDomain", { domain: "fair.example" }, ALL],
  ["cordovaInitialData", {}, ALL],
  ["offline/documents#fetch", { collectionName: C.MEETINGS }, ALL],
  ["offline/migrations#getLatest", { createdAt: new Date(0) }, ALL],
  ["offline/resources", {}, ALL],
  ["scanner#readLoginCode", { decoded: "code" }, ALL],
  ["users/resetPassword#validateToken", { token: "guessed" }, ALL],
  ["users.resetPassword", newPassword, ALL],
  ["users.signUpTerms", {}, ALL],
  ["users.signUp", { email: "new@fair.example", password }, ALL],

  ["users.checkOrCreateProfile", {}, SIGNED_IN],
  ["users.getQrCode", {}, SIGNED_IN],
  ["users.getAuthenticatedUrl", {}, SIGNED_IN],
  ["users.generateLoginUrl", { userId }, OWNER],
  ["users.changePassword", { userId, newPassword: password }, OWNER],
  ["users/users#isEmailAvailable", { userId, address: "a@b.example" }, OWNER_OR_ADMINISTRATOR],
  ["users/users#isEmailAvailable", { address: "a@b.example" }, ADMINISTRATOR],
  ["person.register", {}, MEMBERS],
  ["person.firstSignedInAt", {}, SIGNED_IN],
  ["person.trackNativeAppSignIn", { isIOS: true, isAndroid: false }, SIGNED_IN],
  [
    "person.update",
    { selector: { _id: personId }, changes: { profile: { firstName: "Ada" } } },
    OWNER_OR_ADMINISTRATOR,
  ],
  ["people/profiles#getProfileEncrypted", { personId }, OWNER_OR_ADMINISTRATOR],

  ["notifications/notifications#setAsRead", { ids: [notification] }, OWNER],
  ["notifications/notifications#snooze", { _id: notification }, OWNER],
  ["notifications/notifications#clear", {}, SIGNED_IN],
  ["messages/messages#create", { doc: { forumId, body: "Hello" } }, MEMBERS],
  ["messages/statuses#updateReadCount", { messageId }, ALL],
  ["messages/statuses#updateLastTypedAt", { messageId }, MEMBERS],
  ["messages/statuses#toggleLiked", { messageId }, MEMBERS],
  ["messages/message#pin", { messageId }, MEMBERS],
  ["messages/message#destroy", { messageId }, OWNER],
  ["games#scores/last", {}, SIGNED_IN],
  ["games#scores/groupedByActivity", {}, SIGNED_IN],
  ["games#scores/pointsByActivity", {}, SIGNED_IN],

  [
    "meetings/memberships#upsert",
    { selector: { personId, meetingId }, changes: { personId, meetingId } },
    OWNER_OR_ADMINISTRATOR,
  ],
  ["meetings/memberships#destroy", { personId, meetingIds: [] }, OWNER_OR_ADMINISTRATOR],
  [
    "meetings/memberships#updateRole",
    { membershipId, meetingId: privateId, roleKey: "attendee" },
    OWNER_OR_ADMINISTRATOR,
  ],
  ["meetings/meetings#ics", { myAgenda: true }, ALL],
  [
    "meetings/meetings#create",
    { doc: { name: "Tea", startsAt: inAnHour, duration: 30, recipientsIds: [forgetful.personId] } },
    MEMBERS,
  ],
  [
    "meetings/meetings#update",
    { selector: { _id: privateId }, changes: { name: "Tea" } },
    OWNER_OR_ADMINISTRATOR,
  ],
  [
    "meetings/meetings#updateVideoSettings",
    { selector: { _id: meetingId }, changes: { releaseVideoOnStart: true } },
    OWNER_OR_ADMINISTRATOR,
  ],
  [
    "meetings/wantToMeet#create",
    {
      doc: { communityId, requesterId: personId, requesteeId: otherMember.personId, requesteeType: "PERSON" },
    },
    OWNER_OR_ADMINISTRATOR,
  ],
  ["meetings/wantToMeet#updateOrder", { _id: wish._id, sourceOrder: 0, targetOrder: 0 }, OWNER],
  [
    "meetings/wantToMeet#remove",
    () => ({ ids: [event.storeOnce(C.WANT_TO_MEET, wish)] }),
    OWNER_OR_ADMINISTRATOR,
  ],
  ["notes#upsert", { selector: { meetingId }, changes: { notes: "Ask" }, doc: { meetingId } }, MEMBERS],
  ["checkIn/checkIn#register", { meetingId }, MEMBERS],
  ["scanner#scan", { decoded: organizationId }, MEMBERS],

  ["files#create", () => ({ doc: { ...plan, name: randomId(), _organizationId: organizationId } }), BOOTH],
  ["files#update", { selector: { _id: fileId }, changes: { name: "Map" } }, BOOTH],
  ["files#move", { id: fileId, afterId }, BOOTH],
  ["files/accessLog#create", { doc: { fileId, type: "WATCH" } }, MEMBERS],
  ["files/accessLog#update", { selector: { _id: reading }, changes: { _plusPlayedSeconds: 1 } }, SIGNED_IN],
  ["files#destroy", { ids: [fileId] }, BOOTH],

  ["organizations/profile#update", { profile: { _id: boothId, name: "Docks" } }, BOOTH],
  ["organizations/profile#addMember", { organizationId, selectedPersonId: forgetful.personId }, BOOTH],
  ["organizations/profile#removeMember", { organizationId, personId: forgetful.personId }, BOOTH],
  ["people/profiles#toggleIsTalkNowStaff", { personId: staff.personId, isTalkNowStaff: true }, BOOTH],
  ["people/profiles#toggleIsInBooth", { isInBooth: true }, ["staff"]],
  ["organizations/talkNow#allStaffBusyPeriods", { organizationId }, MEMBERS],
  ["organizations/talkNow#respond", { _id: callId, action: "decline" }, ["staff"]],
  ["organizations/talkNow#call", { organizationId }, ["member", "otherMember", "administrator"]],
  ["leads#registerLeadInteraction", visit, OWNER],
  ["leads#registerLeadInteraction", { ...visit, type: "EDIT", note: "Rich" }, BOOTH],
  ["leads#addressOf", { organizationId, leadId: randomId() }, BOOTH],
  [
    "leads#assignLeadToPerson",
    { organizationId, leadPersonId: otherMember.personId, assignTo: staff.personId },
    BOOTH,
  ],

  [
    "surveys/surveysInstances#answer",
    { ...atTalk, answersByAttributeKey: { why: { text: "because" } } },
    MEMBERS,
  ],
  ["surveys/surveysAnswer#toggleUpVoteByQuestionAnswer", written, MEMBERS],
  [
    "surveys/surveysAnswer#changeVisibilityByQuestionAnswer",
    { ...written, isHidden: true },
    OWNER_OR_ADMINISTRATOR,
  ],
  ["surveys/surveysAnswer#removeByQuestionAnswer", written, OWNER_OR_ADMINISTRATOR],
  ["surveys/surveysInstances#move", atTalk, OWNER_OR_ADMINISTRATOR],
  ["surveys/surveys#toggleIsClosed", atTalk, OWNER_OR_ADMINISTRATOR],
  ["surveys/surveys#toggleIsClosed", atBooth, BOOTH],
  ["surveys/surveys#toggleIsClosed", onPage, ADMINISTRATOR],
  ["surveys/surveys#upsert", newPoll(C.MEETINGS, meetingId), OWNER_OR_ADMINISTRATOR],
  ["surveys/surveys#upsert", newPoll(C.ORGANIZATIONS_PROFILES, boothId), BOOTH],
  ["surveys/surveys#delete", atBooth, BOOTH],
  ["surveys/surveysAnswers#destroy", { selected: [randomId()] }, ADMINISTRATOR],

  ["dataExport/create", { exportType: "LEADS" }, MEMBERS],
  ["filters#unset", { widgetConfigId: randomId() }, ADMINISTRATOR],
  ["filters#upsert", { name: "Speakers", widgetConfigId: randomId() }, ADMINISTRATOR],
  ["communities/communities#isSlugAvailable", { slug: "fair" }, ADMINISTRATOR],
  [
    "profiles/attributes#isLabelAvailable",
    { label: "Title", collectionName: C.PEOPLE_PROFILES },
    ADMINISTRATOR,
  ],
  ["statistics/statistics#persistEvent", { type: "PAGE_VIEW" }, SIGNED_IN],
  ["statistics/statistics#query", { types: ["TOTAL_USERS"], filter }, ADMINISTRATOR],
  ["statistics/statistics#query", { types: ["TOTAL_USERS"], filter: { ...filter, organizationId } }, BOOTH],
];

// A method that is registered but not in the table fails here by its name, so nobody can add one
// without deciding who may call it. Only `login` and `logout` are excepted.
test("each method is listed here, with who may call it", () => {
  const listed = new Set(["login", "logout", ...CASES.map(([method]) => method)]);
  expect(methodNames().filter((method) => !listed.has(method))).toEqual([]);
});

const clients = new Map<Caller, PlainClient>();
// Each caller keeps one connection for all cases. The visitor's is made without a role.
beforeAll(async () => {
  for (const caller of ALL)
    clients.set(caller, await event.connect(caller === "visitor" ? undefined : caller));
});

/**
 * Reads every registered collection and not just those a method is about, so that comparing two
 * results shows a write anywhere.
 */
const stored = () => registeredCollections().map(({ _name, table }) => [_name, table.find({ selector: {} })]);

/**
 * Only these codes count as a refusal. A caller who should be refused but gets "validation-error"
 * keeps that code in the result, and the case fails: a wrong argument cannot pass for a missing
 * permission.
 */
const REFUSALS: readonly unknown[] = ["permission-denied", "not-allowed", "not-found", "login-required"];

const named = CASES.map(([method, argument, allowed]) => ({ method, argument, allowed }));

test.each(named)("$method is for $allowed", async ({ method, argument, allowed }) => {
  const call = async (caller: Caller) => {
    // Made anew for each call, also for those to be refused. A function that stores something must
    // therefore leave the rows as they were when its case has such callers, as the one for the
    // wish does while the wish is still there.
    const given = typeof argument === "function" ? argument() : argument;
    const answer = await clients.get(caller)?.call(method, { communityId, ...given });
    const error: unknown = answer?.["error"] ? Object(answer["error"]).error : "done";
    return [caller, REFUSALS.includes(error) ? "refused" : error];
  };
  const before = stored();
  // Those to be refused go first, while what the call is about still exists. Had the member
  // destroyed the message before, the others would get "not-found", which counts as refused, and a
  // missing permission check would go unnoticed.
  for (const caller of ALL.filter((one) => !allowed.includes(one)))
    expect(await call(caller)).toEqual([caller, "refused"]);
  // Catches a method that writes first and refuses afterwards.
  expect(stored()).toEqual(before);
  // The allowed callers share one state and go one after another, so a fixed argument has to work
  // repeatedly: `files#destroy` gets the same id from staff and then from the administrator, and
  // both must be answered without an error.
  for (const caller of allowed) expect(await call(caller)).toEqual([caller, "done"]);
});

/**
 * A query operator where a plain text belongs. Passed on into a selector, it could match rows that
 * the caller has not named.
 */
const condition = { $ne: "" };

// The administrator makes these calls, being allowed each of these methods somewhere in the table,
// so the argument is the only thing left to refuse. Some have the wrong shape, others a value out
// of range, such as position -1 or the unknown type "EVERYTHING".
test.each([
  ["surveys/surveys#upsert", { survey: {} }],
  ["surveys/surveysInstances#move", { ...atTalk, position: -1 }],
  ["surveys/surveys#toggleIsClosed", {}],
  ["surveys/surveys#delete", { surveyInstanceId: condition }],
  ["surveys/surveysInstances#answer", { ...atTalk, answersByAttributeKey: "yes" }],
  ["notifications/notifications#clear", { _id: condition }],
  ["filters#upsert", { name: "All", searchBy: [{ field: "$where", value: "1", comparator: "$eq" }] }],
  ["leads#registerLeadInteraction", { ...visit, type: "ASSIGN_LEAD_TO" }],
  ["leads#assignLeadToPerson", { organizationId, leadPersonId: condition, assignTo: staff.personId }],
  ["scanner#scan", { decoded: condition }],
  ["users/resetPassword#validateToken", { token: condition }],
  ["statistics/statistics#query", { types: ["EVERYTHING"], filter }],
] as const)("%s refuses %j, and nothing is written", async (method, argument) => {
  const before = stored();
  const answer = await clients.get("administrator")?.call(method, { communityId, ...argument });
  // Asks for this one code, so a refusal for want of permission fails the test as well.
  expect(answer).toMatchObject({ error: { error: "validation-error" } });
  expect(stored()).toEqual(before);
});
