/*
 * Sends codes to scanner#scan through connected clients of several roles, and checks the answers
 * as well as what is left in the collections. One event serves all tests: it has a booth that
 * collects leads, an open meeting, a full one, a private one and a survey. Limits, seats and leads
 * are cleared before each test, while changes to profiles and to the community stay. Two tables
 * cover scans that succeed and scans that are refused; the tests after them follow several scans
 * through counters, times and rate limits.
 */
import { afterAll, beforeEach, expect, test } from "vitest";
import "korvessa-api/api/scanner/methods/scan";
import { type Role, TestEvent } from "korvessa-api/utils/testing/event";
import { getCollection } from "korvessa-platform/collection/registry";
import { currentTables } from "korvessa-platform/collection/tables";
import { randomId } from "korvessa-platform/random";
import { RateLimit } from "korvessa-platform/rate-limit";
import { CAMPAIGN_STATUS } from "korvessa-utilities/constants/communication/campaign-status";
import { SYSTEM_CAMPAIGNS } from "korvessa-utilities/constants/communication/system-campaigns";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CRUD, GROUPS, TARGET_ROLES } from "korvessa-utilities/constants/permissions";

/**
 * Shared by the whole file, so what a test changes on a profile is still there for the tests after
 * it.
 */
const event = await TestEvent.start();
afterAll(() => event.stop());
event.openToAll();
event.allow({ can: CRUD.CREATE, target: TARGET_ROLES.MEETINGS_MEMBERSHIP, group: GROUPS.MEETINGS });

const C = COLLECTIONS_NAMES;
const { accountId, communityId, organizationId, people } = event;
const { member, otherMember, staff } = people;
event.change(C.COMMUNITIES, communityId, { name: "Fair", isEventCheckInEnabled: true });
event.store(C.ORGANIZATIONS, { _id: organizationId, accountId });
const booth = getCollection(C.ORGANIZATIONS_PROFILES).findOne({ organizationId })?._id ?? "";
event.change(C.ORGANIZATIONS_PROFILES, booth, { enabledForLeadRetrieval: true });
event.change(C.PEOPLE_PROFILES, otherMember.profileId, { firstName: "Ada", lastName: "Lovelace" });
const meetingId = event.store(C.MEETINGS, { communityId, accountId, name: "Talk" });
/**
 * One seat, and it is taken: a further check-in has to meet the limit.
 */
const full = event.store(C.MEETINGS, {
  communityId,
  accountId,
  name: "Dinner",
  capacity: 1,
  membershipsCount: 1,
});
const secret = event.store(C.MEETINGS, { communityId, accountId, name: "Board", isPrivate: true });
const survey = event.store(C.SURVEYS_INSTANCES, {
  communityId,
  surveyId: "survey",
  entityId: meetingId,
  entityCollectionName: C.MEETINGS,
});
const staffOrganizationId = organizationId;
const HOUR = 60 * 60_000;

/** As when their time is over. */
const forgetLimits = () => currentTables().open("rateLimits").remove({});

// The limits are counted in a table, so without this the scans of one test would use up those of
// the next. A check-in to the event itself is not undone here.
beforeEach(() => {
  forgetLimits();
  for (const name of [C.MEETINGS_MEMBERSHIPS, C.LEADS]) getCollection(name).table.remove({});
});

/**
 * Gives the result of a scan, or just the code of its error, so that the tables can compare either
 * with one expectation. The terms in more are added to the arguments last.
 */
const scan = async (role: Role, decoded: string | undefined, more: object = {}) => {
  const client = await event.connect(role);
  const { result, error } = await client.call("scanner#scan", { communityId, decoded, ...more });
  return error ? Object(error).error : result;
};

/**
 * The code on a badge is the user's id, whereas leads are stored under personId.
 */
const badge = otherMember.userId;
const CHECKED_IN = { isCheckIn: true, isFastScan: true };

// The order of the rows matters in one place: "and only once" expects the check-in to the event
// that the row before it has made, which outlives the clearing between tests.
test.each([
  [
    "a survey wins over everything",
    "administrator",
    survey,
    { meetingIdToCheckIn: meetingId },
    { isSurvey: true, pathToRedirect: expect.stringContaining(survey) },
  ],
  [
    "staff collects leads",
    "staff",
    badge,
    { staffOrganizationId },
    { isLead: true, organizationId, personId: otherMember.personId },
  ],
  [
    "a booth's code makes its reader a lead",
    "member",
    organizationId,
    {},
    { isLead: true, personId: member.personId },
  ],
  [
    "a meeting's code checks its reader in",
    "member",
    meetingId,
    {},
    {
      ...CHECKED_IN,
      fastScanMessage: 'You are checked-in into "Talk".',
      pathToRedirect: `/meetings/${meetingId}`,
    },
  ],
  [
    "the event's code too",
    "member",
    communityId,
    {},
    { ...CHECKED_IN, fastScanMessage: 'You are checked-in into "Fair".' },
  ],
  [
    "and only once",
    "member",
    communityId,
    {},
    { fastScanMessage: 'You are already checked-in into "Fair".' },
  ],
  [
    "exhibitors are no leads of their own booth by a place's code",
    "staff",
    meetingId,
    { staffOrganizationId },
    { ...CHECKED_IN, fastScanMessage: 'You are checked-in into "Talk".' },
  ],
  [
    "event staff checks others in",
    "administrator",
    badge,
    { communityIdToCheckIn: communityId },
    { ...CHECKED_IN, fastScanMessage: 'Ada Lovelace is checked-in into "Fair".' },
  ],
  [
    "who has no seat is asked about",
    "administrator",
    badge,
    { meetingIdToCheckIn: meetingId },
    { isCheckIn: true, decoded: badge, isMissingMembership: true, personFullName: "Ada Lovelace" },
  ],
  [
    "and let in",
    "administrator",
    badge,
    { meetingIdToCheckIn: meetingId, isForceCheckIn: true },
    { ...CHECKED_IN, fastScanMessage: 'Ada Lovelace checked-in into "Talk".' },
  ],
] as const)("%s", async (_what, role, decoded, more, answer) => {
  expect(await scan(role, decoded, more)).toMatchObject(answer);
});

// Each row expects the exact code of the error. For errors made with a single argument that is the
// sentence itself.
test.each([
  ["nothing was read", "member", undefined, {}, "decoded needs to be informed"],
  [
    "the code is from elsewhere",
    "member",
    people.memberElsewhere.userId,
    {},
    "Scanned data was not found in this event",
  ],
  [
    "members check nobody else in",
    "member",
    badge,
    { meetingIdToCheckIn: meetingId, isForceCheckIn: true },
    "Only event staff can check other people in",
  ],
  [
    "members do not force their way in",
    "member",
    full,
    { isForceCheckIn: true },
    '"Dinner" is already full.',
  ],
  ["nor into private meetings", "member", secret, {}, "This session could not be found in this event"],
  [
    "members collect no leads",
    "member",
    badge,
    { staffOrganizationId },
    "Only the staff of an organization can scan badges for it",
  ],
  [
    "staff does not for other booths",
    "staff",
    badge,
    { staffOrganizationId: "anotherAnother234" },
    "This organization does not collect leads in this event",
  ],
] as const)("%s: nothing is written", async (_what, role, decoded, more, code) => {
  expect(await scan(role, decoded, more)).toBe(code);
  // Both tables were emptied before the test, so an id found here could come from nothing but the
  // refused scan.
  expect([...event.idsIn(C.MEETINGS_MEMBERSHIPS), ...event.idsIn(C.LEADS)]).toEqual([]);
});

test("who was let in without a connection is checked in once, at that time, and a refusal names them", async () => {
  // The member has no seat and isForceCheckIn is not sent. A numeric madeAgo is enough to let them
  // in, where the table above got isMissingMembership for the same badge.
  const door = { meetingIdToCheckIn: meetingId, madeAgo: HOUR };
  for (const done of ["checked-in into", "is already checked-in into"])
    expect(await scan("administrator", badge, door)).toMatchObject({
      fastScanMessage: `Ada Lovelace ${done} "Talk".`,
    });
  const [seat] = getCollection(C.MEETINGS_MEMBERSHIPS).find({}).fetch();
  // If there were no seat this would be NaN, and both comparisons below would fail.
  const ago = Date.now() - Number(seat?.checkedInAt);
  expect(ago).toBeGreaterThanOrEqual(HOUR);
  // The upper bound leaves time for the test to run, and still shows that the hour was subtracted
  // once and not twice.
  expect(ago).toBeLessThan(2 * HOUR);

  // Calls the method directly, because scan() drops the details of an error.
  const client = await event.connect("administrator");
  const elsewhere = { communityId, decoded: badge, meetingIdToCheckIn: "anotherAnother234" };
  const { error } = await client.call("scanner#scan", elsewhere);
  expect(error).toMatchObject({ details: { personFullName: "Ada Lovelace" } });
});

test("a lead gathers all contacts, and does not learn what is written about them", async () => {
  const client = await event.connect("otherMember");
  const visit = { communityId, organizationId, personId: otherMember.personId, type: "VISIT" };
  const hide = (isHidden: boolean) =>
    event.change(C.PEOPLE_PROFILES, otherMember.profileId, { "membership.isVisible": !isHidden });
  // Two visits, one while the profile is hidden and one while it is visible, must end in one lead
  // with one visit. The loop finishes with the profile visible again, as the scans below find it.
  for (const isHidden of [true, false]) {
    hide(isHidden);
    await client.call("leads#registerLeadInteraction", visit);
  }
  const leads = () => getCollection(C.LEADS).find({}).fetch();
  expect(leads()).toMatchObject([{ type: "PASSIVE", visitsCount: 1 }]);
  const booth = () => getCollection(C.ORGANIZATIONS_PROFILES).findOne({ organizationId, communityId });
  expect(booth()).toMatchObject({ passivesCount: 1 });
  const scanned = await scan("staff", badge, { staffOrganizationId, note: "Buys cranes" });
  expect(scanned).toMatchObject({ notes: [{ message: "Buys cranes", personId: staff.personId }] });
  // The scan turns the existing lead from passive to active: the counters go from 0 and 1 to 1 and
  // 0, and no second lead appears.
  expect(booth()).toMatchObject({ activesCount: 1, passivesCount: 0 });
  const own = await scan("otherMember", organizationId, { message: "Call me", note: "Give a discount" });
  // The full list of keys is compared, so notes or any other field that slipped into the lead's
  // own answer would fail here.
  expect(Object.keys(Object(own)).toSorted()).toEqual(["_id", "isLead", "organizationId", "personId"]);
  // Arrays have to match in length too. The "Give a discount" that the lead sent as a note must
  // therefore be missing from notes, while their message is kept.
  expect(leads()).toMatchObject([
    {
      type: "ACTIVE",
      visitsCount: 1,
      scannedCount: 1,
      selfScannedCount: 1,
      interactions: [
        { type: "VISIT" },
        { type: "SCANNED", personId: staff.personId },
        { type: "SELF_SCANNED" },
      ],
      notes: [{ message: "Buys cranes" }],
      messages: [{ message: "Call me" }],
    },
  ]);
});

test("whoever counts on from badge to badge is stopped for now, and the organisers hear of it", async () => {
  const key = `${communityId} ${organizationId}`;
  // The name and the key have to be those that scan uses, since they decide which counter is
  // filled. With 99 of 100 taken, the next new lead is the last one allowed, and that is when the
  // organisers are told.
  new RateLimit("new lead of a booth among many", 100).take(key, 99);
  const notice = { name: SYSTEM_CAMPAIGNS.SEND_ADMIN_MANY_LEADS, status: CAMPAIGN_STATUS.QUEUED };
  const template = { communityId, isSystem: true, status: CAMPAIGN_STATUS.TEMPLATE, modalities: ["email"] };
  // The status of template overrides that of notice, so this record is no queued campaign and
  // told() starts at 0.
  event.store(C.COMMUNICATION_CAMPAIGNS, { ...notice, ...template, contentLayoutId: randomId() });
  const told = () => getCollection(C.COMMUNICATION_CAMPAIGNS).find(notice).count();
  expect(told()).toBe(0);
  const isLead = { isLead: true };
  expect(await scan("staff", badge, { staffOrganizationId })).toMatchObject(isLead);
  expect(told()).toBe(1);
  // The scan above took 1 and this takes 299, which makes 300: the next new badge is refused.
  new RateLimit("new lead of a booth", 300).take(key, 299);
  const next = event.addPerson({ firstName: "Next" });
  const scanNext = (more?: object) => scan("staff", next.userId, { staffOrganizationId, ...more });
  // Anybody can say that they had no connection.
  expect([await scanNext(), await scanNext({ madeAgo: HOUR })]).toEqual(["try-later", "try-later"]);
  // This badge is already a scanned lead of the booth, so it is let through before anything is
  // counted.
  expect(await scan("staff", badge, { staffOrganizationId })).toMatchObject(isLead);
  forgetLimits();
  expect(await scanNext({ madeAgo: HOUR })).toMatchObject(isLead);
  const late = getCollection(C.LEADS).findOne({ personId: next.personId })?.interactions?.[0]?.createdAt;
  expect(Date.now() - Number(late)).toBeGreaterThanOrEqual(HOUR);
  // After the clearing the booth stands at 1 of 100 again, far from the point where a second
  // notice would go out.
  expect(told()).toBe(1);
});

test("nobody finds out by guessing who takes part, and a booth that scans all day is not stopped", async () => {
  // P-1007 now belongs to somebody and P-9999 to nobody. Equal answers for both are what the first
  // loop asks for.
  event.change(C.PEOPLE_PROFILES, otherMember.profileId, { "membership.externalId": "P-1007" });
  // Without the right to read badges there is one answer for those of members and all others.
  for (const [role, terms] of [
    ["member", {}],
    ["member", { staffOrganizationId }],
    ["staff", { meetingIdToCheckIn: meetingId }],
  ] as const)
    expect(await scan(role, "P-1007", terms)).toBe(await scan(role, "P-9999", terms));

  const lead = { isLead: true, personId: otherMember.personId };
  // Only the first of these scans counts as a new lead, and known badges take nothing from the 30
  // unknown codes that a caller may try.
  for (let badges = 0; badges < 100; badges++)
    expect(await scan("staff", badge, { staffOrganizationId })).toMatchObject(lead);
  const answers = new Set<unknown>();
  // Of these 40 codes the first 30 are answered as not found and use up the limit; the other 10
  // get try-later. A Set keeps the order of first appearance, so the comparison below checks that
  // order too.
  for (let number = 2000; number < 2040; number++)
    answers.add(await scan("staff", `P-${number}`, { staffOrganizationId }));
  expect([...answers]).toEqual(["Scanned data was not found in this event", "try-later"]);
  // With the limit used up even a real code is refused, because the limit is checked before the
  // code is looked up. Otherwise a different answer would give the real one away.
  for (const more of [{}, { madeAgo: HOUR }])
    expect(await scan("staff", "P-1007", { staffOrganizationId, ...more })).toBe("try-later");
});
