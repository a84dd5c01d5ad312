/*
 * Sends reports of visitors' actions through the persisting method under several roles, then reads
 * back what was stored. The tests share one event, and the system events are emptied before each
 * test while other collections keep their contents. They cover which fields the server sets
 * itself, which reports are refused or ignored, how clicks are attributed to booths, and which
 * actions turn a visitor into a lead.
 */
import { afterAll, beforeEach, expect, test } from "vitest";
import "korvessa-api/api/files/methods/log-access";
import "korvessa-api/api/statistics/methods/persist-system-event-method";
import { type Role, TestEvent } from "korvessa-api/utils/testing/event";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CRUD, GROUPS, TARGET_ROLES } from "korvessa-utilities/constants/permissions";

const event = await TestEvent.start();
afterAll(() => event.stop());

const { communityId, organizationId, elsewhere } = event;
const { member, otherMember } = event.people;
const events = () => getCollection(COLLECTIONS_NAMES.SYSTEM_EVENTS);
beforeEach(() => void events().table.remove({}));

/**
 * Gives the method's boolean, or the error code when the call fails, so one comparison covers both
 * outcomes.
 */
const report = (role: Role, argument: object) =>
  event.call(role, "statistics/statistics#persistEvent", argument);

const PHONE =
  "Mozilla/5.0 (iPhone; CPU iPhone OS 17_0 like Mac OS X) AppleWebKit/605.1.15 (KHTML, like Gecko) Version/17.0 Mobile/15E148 Safari/604.1";

test("what a member does is stored with who they are and what they hold, whatever the client says", async () => {
  const view = { type: "PAGE_VIEW", page_title: "Talks", userAgent: PHONE, organizationId };
  const forged = { personEventId: otherMember.personId, ip: "1.2.3.4" };
  const eventDate = new Date("2030-01-02T03:04:05Z");
  // The awaits run one after the other, which lets the two stored events be told apart by position
  // below.
  expect([
    await report("member", { ...view, ...forged }),
    await report("member", { ...view, eventDate }),
  ]).toEqual([true, true]);
  const [first, second] = events().find({}).fetch();
  expect(first).toMatchObject({
    communityId,
    page_title: "Talks",
    personEventId: member.personId,
    device_type: "mobile",
    os_name: "iOS",
    browser_name: "Mobile Safari",
  });
  // The server writes its own `ip` and `personEventId` over those that were sent.
  expect(first?.ip).not.toBe("1.2.3.4");
  // Without an `eventDate` the time of storing is used; the second report shows that a given date
  // is kept.
  expect(Date.now() - Number(first?.eventDate)).toBeLessThan(60_000);
  expect(second?.eventDate).toEqual(eventDate);
});

test("nobody fills the store with figures", async () => {
  // The limit of 50,000 characters applies to all fields together: 40,000 pass, while 40,000 and
  // 20,000 are refused although neither is too long alone.
  const [page_title, page_url] = ["x".repeat(40_000), "y".repeat(20_000)];
  expect(await report("member", { type: "PAGE_VIEW", page_title })).toBe(true);
  expect(await report("member", { type: "PAGE_VIEW", page_title, page_url })).toBe("invalid");
});

// The answers differ by where a report stops: `false` for people whose actions do not count, an
// error code for an unknown type or an unknown event.
test.each([
  ["administrators", "administrator", { type: "PAGE_VIEW" }, false],
  ["staff at its own booth", "staff", { type: "PAGE_VIEW", organizationId }, false],
  ["pages that strangers see", "memberElsewhere", { type: "PAGE_VIEW" }, false],
  ["clicks of strangers", "memberElsewhere", { type: "LINK_CLICK" }, false],
  ["what nobody can do", "member", { type: "FLYING" }, "validation-error"],
  [
    "what happens nowhere",
    "member",
    { type: "PAGE_VIEW", communityId: "nowhereNowhere234" },
    "scope-not-found",
  ],
] as const)("%s: nothing is stored", async (_what, role, argument, answer) => {
  expect(await report(role, argument)).toBe(answer);
  expect(events().find({}).count()).toBe(0);
});

test("who takes no part yet counts, and nobody says of themselves that they are staff", async () => {
  const { personId } = event.people.otherMember;
  // Removing the profile does not stop the report from counting, as the account still belongs to
  // this person.
  event.change(COLLECTIONS_NAMES.PEOPLE_PROFILES, event.people.otherMember.profileId, {
    removedAt: new Date(),
  });
  expect(await report("otherMember", { type: "PAGE_VIEW", isStaff: true })).toBe(true);
  const [view] = events().find({}).fetch();
  expect(view).toMatchObject({ personEventId: personId });
  expect(view).not.toHaveProperty("isStaff");
});

test("a followed link is one event, wherever its member is at home", async () => {
  const click = { type: "LINK_CLICK", link_url: "https://example.org/cranes", organizationId };
  expect(await report("member", click)).toBe(true);
  // The later `communityId` moves the click to the other event, where this member does belong.
  expect(await report("memberElsewhere", { ...click, communityId: elsewhere.communityId })).toBe(true);
  // Exactly two documents: clicks are stored by `captureLog` alone and skip the general insert,
  // which would otherwise store each of them twice.
  expect(events().find({}).fetch()).toMatchObject([
    { ...click, communityId, personEventId: member.personId, isStaff: false },
    { communityId: elsewhere.communityId },
  ]);
});

test("a link on the page of a session is followed at the exhibitors that present it", async () => {
  const meetingId = event.store(COLLECTIONS_NAMES.MEETINGS, {
    communityId,
    organizationIds: [organizationId],
  });
  const click = { type: "LINK_CLICK", link_url: "https://example.org/cranes", meetingId };
  // Staff get `true` here, unlike at their own booth, because the click names a meeting and no
  // `organizationId`. Their standing is recorded in `isStaff` instead.
  for (const role of ["member", "staff"] as const) expect(await report(role, click)).toBe(true);
  expect(events().find({}).fetch()).toMatchObject([
    { organizationIds: [organizationId], isStaff: false },
    { organizationIds: [organizationId], isStaff: true },
  ]);
});

test("a booth hears what its visitors have opened there, and at the sessions that it presents", async () => {
  const leads = getCollection(COLLECTIONS_NAMES.LEADS);
  const presented = { communityId, organizationIds: [organizationId] };
  const meetingId = event.store(COLLECTIONS_NAMES.MEETINGS, presented);
  event.allow({ can: CRUD.READ, group: GROUPS.FILES, target: TARGET_ROLES.FILE });
  const fileId = event.store(COLLECTIONS_NAMES.FILES, { communityId, type: "VIDEO_UPLOADED", name: "Film" });
  const film = { fileId, isVideo: true, type: "WATCH", _context: { organizationId } };
  // Clicks in earlier tests leave leads behind, and `beforeEach` clears only the system events.
  leads.table.remove({});
  const open = async (role: Role) => {
    await report(role, { type: "LINK_CLICK", link_url: "https://example.org/cranes", organizationId });
    await report(role, { type: "FILE_DOWNLOADED", fileName: "Price list", organizationId });
    await report(role, { type: "FILE_DOWNLOADED", fileName: "Slides", meetingId });
    await report(role, { type: "LINK_CLICK", link_url: "https://example.org/slides", meetingId });
    await event.call(role, "files/accessLog#create", { doc: film });
    // The repeated playback reports must not raise the video count, which comes from the access
    // log entry above.
    for (const value of [30, 30])
      await report(role, { type: "VIDEO_WATCHED", fileId, organizationId, value });
  };
  for (const role of ["member", "staff", "administrator"] as const) await open(role);
  // The booth's link and the session's link make 2 clicks. Only the price list counts as a
  // document, since the slides were opened at a session, and the film counts once.
  const counts = { clickCount: 2, documentViewsCount: 1, videoViewsCount: 1 };
  const lead = { organizationId, personId: member.personId, type: "PASSIVE", ...counts };
  // A single lead also proves that staff and administrators, who opened the same things, left
  // none.
  expect(leads.find({}).fetch()).toMatchObject([lead]);
  // Who looks again is counted, and their history stays as short as it was.
  const told = leads.findOne({})?.interactions.map(({ type }) => type);
  expect(told).toEqual(["CLICK", "DOCUMENT_VIEW", "VIDEO_VIEW"]);
  // Who hides looks at booths unseen.
  event.change(COLLECTIONS_NAMES.PEOPLE_PROFILES, member.profileId, { membership: { isVisible: false } });
  await open("member");
  // The counts are still 2, 1 and 1 after another full round.
  expect(leads.find({}).fetch()).toMatchObject([lead]);
});
