import { afterAll, beforeAll, expect, test } from "vitest";
import "imports/api/methods";
import { statistics } from "korvessa-api/api/statistics/methods/query-statistics-method";
import { type Role, ROLES, TestEvent } from "korvessa-api/utils/testing/event";
import { getCollection, registeredCollections } from "korvessa-platform/collection/registry";
import type { PlainClient } from "korvessa-platform/protocol/testing/plain-client";
import { randomId } from "korvessa-platform/random";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CRUD, GROUPS, TARGET_ROLES } from "korvessa-utilities/constants/permissions";

const event = await TestEvent.start();
afterAll(() => event.stop());

const C = COLLECTIONS_NAMES;
const { accountId, communityId, organizationId, people } = event;
const { member, otherMember, staff } = people;

type Caller = Role | "visitor";
const CALLERS: readonly Caller[] = ["visitor", ...ROLES];
const MEMBERS: readonly Caller[] = ["member", "otherMember", "staff", "administrator"];
const SIGNED_IN: readonly Caller[] = ROLES;

statistics.provide(() => []);
event.allow({ can: CRUD.CREATE, target: TARGET_ROLES.MEETINGS_MEMBERSHIP, group: GROUPS.MEETINGS });

const here = { communityId, accountId };
event.change(C.COMMUNITIES, communityId, {
  name: "Fair",
  domain: "fair.example",
  isEmailChangeAllowed: true,
});
event.store(C.ORGANIZATIONS, { _id: organizationId, accountId });
const notification = event.store(C.NOTIFICATIONS, { ...here, recipientPersonId: member.personId });

/** The member speaks at this meeting. */
const meetingId = event.store(C.MEETINGS, { ...here, name: "Talk" });
const speaker = event.store(C.MEETINGS_ROLES, { ...here, name: "Speaker" });
event.store(C.MEETINGS_MEMBERSHIPS, { ...here, meetingId, personId: member.personId, rolesIds: [speaker] });
const boothId = getCollection(C.ORGANIZATIONS_PROFILES).findOne({ organizationId })?._id;
const ask = (entityCollectionName: string, entityId: string | undefined) => {
  const surveyId = event.store(C.SURVEYS, { ...here, name: "Poll", entityCollectionName });
  const place = { entityCollectionName, entityId, surveyId, type: "poll" };
  return { surveyInstanceId: event.store(C.SURVEYS_INSTANCES, { ...here, ...place }) };
};
const [atTalk, atBooth, onPage] = [
  ask(C.MEETINGS, meetingId),
  ask(C.ORGANIZATIONS_PROFILES, boothId),
  ask(C.PAGES, "page"),
];
const newPoll = (entityCollectionName: string, entityId: string | undefined) => ({
  survey: { name: "New poll", type: "poll" },
  attributes: [],
  surveyInstance: { entityCollectionName, entityId },
});
event.store(C.LEADS, { ...here, organizationId, personId: otherMember.personId, type: "ACTIVE" });
const visit = { organizationId, personId: member.personId, type: "VISIT" };
const filter = { communityId, startDate: new Date(0), endDate: new Date() };

const DENIED = "permission-denied";
const NOT_ALLOWED = "not-allowed";
const ALL = CALLERS;
const BOOTH: readonly Caller[] = ["staff", "administrator"];
const ADMINISTRATOR: readonly Caller[] = ["administrator"];

/** Each method, with what is sent, who may do that, and what the other members are told. Strangers are denied. */
const CASES: readonly (readonly [string, object, readonly Caller[], string?])[] = [
  ["users.getCurrentTime", {}, ALL],
  ["cordovaInitialData", { communityId }, ALL],
  ["scanner#readLoginCode", { decoded: "code" }, ALL],
  ["users/resetPassword#validateToken", { token: "guessed" }, ALL],
  ["users.signUpTerms", {}, ALL],
  ["meetings/meetings#ics", { myAgenda: true }, ALL],
  ["users.getQrCode", {}, SIGNED_IN],
  ["games#scores/last", {}, SIGNED_IN],
  ["games#scores/groupedByActivity", {}, SIGNED_IN],
  ["games#scores/pointsByActivity", {}, SIGNED_IN],
  ["statistics/statistics#persistEvent", { type: "PAGE_VIEW" }, SIGNED_IN],
  ["notifications/notifications#setAsRead", { ids: [notification] }, ["member"]],
  ["notifications/notifications#snooze", { _id: notification }, ["member"]],
  ["notifications/notifications#clear", {}, SIGNED_IN],
  [
    "users/users#isEmailAvailable",
    { userId: member.userId, address: "a@b.example" },
    ["member", "administrator"],
  ],
  ["users/users#isEmailAvailable", { address: "a@b.example" }, ADMINISTRATOR],
  ["people/profiles#getProfileEncrypted", { personId: member.personId }, ["member", "administrator"]],
  ["people/profiles#toggleIsInBooth", { isInBooth: true }, [], NOT_ALLOWED],
  ["organizations/talkNow#allStaffBusyPeriods", { organizationId }, MEMBERS],
  ["organizations/talkNow#call", { organizationId }, [], NOT_ALLOWED],
  ["organizations/talkNow#respond", { _id: randomId(), action: "accept" }, [], NOT_ALLOWED],
  [
    "checkIn/checkIn#register",
    { meetingId },
    ["member", "administrator"],
    "This session could not be found in this event",
  ],
  ["dataExport/create", { exportType: "LEADS" }, MEMBERS],
  ["filters#unset", { widgetConfigId: randomId() }, ADMINISTRATOR],
  ["filters#upsert", { name: "Speakers", widgetConfigId: randomId() }, ADMINISTRATOR],
  ["communities/communities#isSlugAvailable", { slug: "fair" }, ADMINISTRATOR],
  [
    "profiles/attributes#isLabelAvailable",
    { label: "Title", collectionName: C.PEOPLE_PROFILES },
    ADMINISTRATOR,
  ],
  ["leads#registerLeadInteraction", visit, ["member"]],
  ["leads#registerLeadInteraction", { ...visit, type: "EDIT", note: "Rich" }, BOOTH],
  ["leads#addressOf", { organizationId, leadId: randomId() }, BOOTH],
  [
    "leads#assignLeadToPerson",
    { organizationId, leadPersonId: otherMember.personId, assignTo: staff.personId },
    BOOTH,
  ],
  ["surveys/surveysInstances#move", atTalk, ["member", ...ADMINISTRATOR], NOT_ALLOWED],
  ["surveys/surveys#toggleIsClosed", atTalk, ["member", ...ADMINISTRATOR], NOT_ALLOWED],
  ["surveys/surveys#toggleIsClosed", atBooth, BOOTH, NOT_ALLOWED],
  ["surveys/surveys#toggleIsClosed", onPage, ADMINISTRATOR, NOT_ALLOWED],
  ["surveys/surveys#upsert", newPoll(C.MEETINGS, meetingId), ["member", ...ADMINISTRATOR], NOT_ALLOWED],
  ["surveys/surveys#upsert", newPoll(C.ORGANIZATIONS_PROFILES, boothId), BOOTH, NOT_ALLOWED],
  ["surveys/surveys#delete", atBooth, BOOTH, NOT_ALLOWED],
  ["surveys/surveysAnswers#destroy", { selected: [randomId()] }, ADMINISTRATOR],
  ["statistics/statistics#query", { types: ["TOTAL_USERS"], filter }, ADMINISTRATOR],
  ["statistics/statistics#query", { types: ["TOTAL_USERS"], filter: { ...filter, organizationId } }, BOOTH],
];

const clients = new Map<Caller, PlainClient>();
beforeAll(async () => {
  for (const caller of CALLERS)
    clients.set(caller, await event.connect(caller === "visitor" ? undefined : caller));
});

const stored = () => registeredCollections().map(({ _name, table }) => [_name, table.find({ selector: {} })]);

const named = CASES.map(([method, argument, allowed, code = DENIED]) => ({
  method,
  argument,
  allowed,
  code,
}));

test.each(named)("$method is for $allowed", async ({ method, argument, allowed, code }) => {
  const call = async (caller: Caller) => {
    const answer = await clients.get(caller)?.call(method, { communityId, ...argument });
    return answer?.["error"] ? Object(answer["error"]).error : "done";
  };
  const before = stored();
  for (const caller of CALLERS.filter((one) => !allowed.includes(one)))
    expect([caller, await call(caller)]).toEqual([caller, MEMBERS.includes(caller) ? code : DENIED]);
  expect(stored()).toEqual(before);
  for (const caller of allowed) expect([caller, await call(caller)]).toEqual([caller, "done"]);
});

const condition = { $ne: "" };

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
  expect(answer).toMatchObject({ error: { error: "validation-error" } });
  expect(stored()).toEqual(before);
});
