/*
 * Tries the meeting rules through inserts and updates on the collections, and the trade show range
 * by a direct call. A table of single updates comes first; its documents are stored with noHooks,
 * so that even a state which the rules would refuse can be the starting point. The later tests are
 * sequences in which one write prepares the next, so their steps can't be reordered. Refusals are
 * recognised by a part of their message, so rewording a message breaks the rows that quote it.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { validateTradeShowRange } from "korvessa-collections/collections/meetings/rules";
import { at, testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { fakeVideoService } from "korvessa-collections/collections/meetings/testing/video-service";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";
import { expect, test } from "vitest";

const meetings = getCollection("meetings");
/**
 * Taken once, so that a row which stores it and writes it again repeats the very same moment and
 * doesn't count as moved.
 */
const past = new Date(Date.now() - 3_600_000);
const morning = { startsAt: at(1, "09:00"), duration: 60 };
const privately = { ...morning, isPrivate: true };
const openCall = { ...morning, name: "Calls", isTalkNow: true };
const live = { ...morning, enabledForZEMLO: true, meetingZEMLOMode: "WEBINAR" };
/**
 * Runs for 60 minutes from 09:00. Writing only a duration of 60 is refused, as the start is then
 * missing from the write; writing the whole of morning repeats both and passes.
 */
const started = { ...live, externalWebinar: { id: "1", isStarted: true } };

/** What is stored, what is written to it, and the reason for which that is refused, if it is. */
const updates: [what: string, stored: Fields, $set: Fields, reason: string][] = [
  ["into the past", privately, { startsAt: past }, "schedule a private meeting in the past"],
  ["a past one where it is", { ...privately, startsAt: past }, { isPrivate: true, startsAt: past }, ""],
  [
    "a trade show's time",
    { ...morning, isTradeShow: true },
    { duration: 30 },
    "the duration of a trade show",
  ],
  [
    "a trade show before the event",
    { ...live, startsAt: new Date(Date.now() + 3_600_000) },
    { isTradeShow: true },
    "Trade shows must be created during the event period, from 05/01/",
  ],
  [
    "another kind of a started one",
    started,
    { meetingZEMLOMode: "GROUP_MEETING" },
    "have their type changed",
  ],
  ["a started one away", started, { removedAt: new Date() }, "currently started cannot be removed"],
  ["only the duration of a started one", started, { duration: 60 }, "while a live meeting is started"],
  ["a started one as it is", started, { ...morning }, ""],
  ["where it is held there", live, { "externalWebinar.joinUrl": "https://a.example" }, "change zoom data"],
  ["the same by the video code", live, { "externalWebinar.autoUpdated": true, _updatingZemloData: true }, ""],
  [
    "an open call onto another",
    { ...openCall, startsAt: at(2, "09:00") },
    { startsAt: at(1, "09:30") },
    "Talk now session: Other calls overlaps",
  ],
  [
    "an open call around another",
    { ...openCall, startsAt: at(2, "09:00") },
    { startsAt: at(1, "09:59") },
    "Talk now session: Other calls overlaps",
  ],
  [
    "an open call to the end of another",
    { ...openCall, startsAt: at(2, "09:00") },
    { startsAt: at(1, "11:00") },
    "",
  ],
  ["an open call up to another", { ...openCall, startsAt: at(2, "09:00") }, { startsAt: at(1, "09:00") }, ""],
];

test.each(updates)("moving %s", (_what, stored, $set, reason) => {
  const { communityId } = testEvent([COMMUNITY_FEATURES.MEETINGS_ZEMLO.value]);
  fakeVideoService();
  const noHooks = { noHooks: true };
  // The obstacle takes 10:00 to 11:00. Moves to 09:30 and 09:59 cover its start and are refused;
  // one to 09:00 ends as it begins and one to 11:00 begins as it ends, so both pass.
  meetings.insert({ ...openCall, name: "Other calls", startsAt: at(1, "10:00"), communityId }, noHooks);
  const id = meetings.insert({ ...stored, communityId }, noHooks);
  const before = meetings.findOne(id);
  const update = () => meetings.update(id, { $set });
  // An empty reason means that the update goes through. It needs its own branch, since toThrow
  // with an empty string would accept any error message.
  if (reason === "") expect(update()).toBe(1);
  else {
    expect(update).toThrow(reason);
    expect(meetings.findOne(id)).toEqual(before);
  }
});

test("an open call that is called off is in nobody's way until it takes place after all", () => {
  const { communityId } = testEvent();
  const [off, other] = [1, 2].map((day) =>
    meetings.insert({ ...openCall, name: `Day ${day}`, startsAt: at(day, "09:00"), communityId }),
  );
  const update = (id: string | undefined, modifier: object) => () =>
    meetings.update({ _id: id, communityId }, modifier);
  const move = (time: string) => ({ $set: { startsAt: at(1, time) } });
  // Day 2 would run from 09:30 to 10:30, and Day 1 ends within that, at 10:00.
  expect(update(other, move("09:30"))).toThrow("Talk now session: Day 1 overlaps");
  expect(update(off, { $set: { canceledAt: new Date() } })()).toBe(1);
  expect(update(other, move("09:30"))()).toBe(1);
  // Day 1 is still stored from 09:00 to 10:00, and Day 2 now begins at 09:30, so clearing
  // canceledAt alone is refused.
  expect(update(off, { $unset: { canceledAt: "" } })).toThrow("Talk now session: Day 2 overlaps");
  expect(update(off, move("09:15"))()).toBe(1);
  // The check takes the new start from the same write: 08:00 to 09:00 is over before Day 2 begins.
  expect(update(off, { $set: move("08:00").$set, $unset: { canceledAt: "" } })()).toBe(1);
});

test("only the meeting of an accepted call may have begun before it is stored, and it stays where it is", () => {
  const { communityId } = testEvent();
  const begun = { name: "Call", isPrivate: true, startsAt: past, duration: 60, communityId };
  const refusal = "schedule a private meeting in the past";
  expect(() => meetings.insert(begun)).toThrow(refusal);
  const call = meetings.insert({ ...begun, isTalkNow: true });
  // One millisecond makes it another start. The exemption for calls covers only the insert, so a
  // stored call is held against the clock.
  const earlier = { isPrivate: true, isTalkNow: true, startsAt: new Date(past.getTime() - 1) };
  expect(() => meetings.update(call, { $set: earlier })).toThrow(refusal);
});

test("parts of a meeting stay within it", () => {
  const { communityId } = testEvent();
  const parent = meetings.insert({ ...morning, communityId });
  const part = meetings.insert({ startsAt: at(1, "09:30"), duration: 30, parentId: parent, communityId });
  const within = "must start and end on the same range";
  // The parent would end at 09:45, before its part does at 10:00.
  expect(() => meetings.update(parent, { $set: { duration: 45 } })).toThrow(within);
  expect(() => meetings.update(part, { $set: { parentId: parent, duration: 31 } })).toThrow(within);
  // Equal bounds count as within: both now run from 09:30 to 10:00.
  expect(meetings.update(parent, { $set: { startsAt: at(1, "09:30"), duration: 30 } })).toBe(1);
});

test("rooms and people of a private meeting are free for it", () => {
  const { communityId, ann, bob, as } = testEvent();
  const organizationId = getCollection("organizations").insert({ name: "Acme", accountId: communityId });
  getCollection("organizations-profiles").insert(
    { organizationId, communityId, name: "Acme" },
    { noHooks: true },
  );
  getCollection("organizations-memberships").insert(
    { organizationId, communityId, personId: bob },
    { noHooks: true },
  );
  const location = getCollection("resources-locations").insert({
    communityId,
    name: "Booth",
    organizationsIds: [organizationId],
  });
  const meeting = { ...privately, communityId, _locationIdOrName: location };
  const alone = { ...meeting, _peopleRoles: as({ [ann]: "requestor" }) };
  const refusal = "This location is reserved for meetings with Acme.";
  expect(() => meetings.insert(alone)).toThrow(refusal);
  const elsewhere = meetings.insert({ ...alone, _locationIdOrName: "Lounge" });
  // The update names no people, so the rule falls back on those stored: Ann alone, who is not on
  // the staff of Acme.
  expect(() => meetings.update(elsewhere, { $set: { _locationIdOrName: location } })).toThrow(refusal);
  expect(
    meetings.insert({ ...meeting, _peopleRoles: as({ [ann]: "requestor", [bob]: "unresponded" }) }),
  ).toBeTruthy();
});

test("dates are told as the community writes them", () => {
  const event = { startsAt: at(1, "10:00"), endsAt: at(2, "10:00"), timeZone: "Europe/Berlin" };
  const check = (community: object, tradeShowEndsAt: Date) => () =>
    validateTradeShowRange({
      community,
      tradeShowEndsAt,
      // Joined in the order in which validateTradeShowRange builds them: event start, event end,
      // show start, show end. No show start is passed, hence the Unknown.
      getMessageError: (dates) => Object.values(dates).join(", "),
    });
  // Berlin is two hours ahead of UTC in May: 21:59 is 23:59 on the event's last day there, and
  // 22:01 is already 00:01 on the next.
  expect(check(event, at(2, "21:59"))).not.toThrow();
  const year = at(1, "00:00").getUTCFullYear();
  expect(check(event, at(2, "22:01"))).toThrow(
    `05/01/${year}, 05/02/${year}, Unknown, 05/03/${year} 12:01 AM`,
  );
  expect(check({ ...event, isUSDateFormat: false, timeFormat: "HH:mm" }, at(3, "12:00"))).toThrow(
    `01/05/${year}, 02/05/${year}, Unknown, 03/05/${year} 14:00`,
  );
});
