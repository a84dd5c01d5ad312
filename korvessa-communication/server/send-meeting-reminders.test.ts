/*
 * Moves the clock towards a meeting step by step and checks who is reminded at each, first for the
 * time planned at the beginning and then after the meeting was put off.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { sendMeetingReminders } from "korvessa-communication/server/send-meeting-reminders";
import { afterEach, expect, test, vi } from "vitest";

afterEach(() => void vi.useRealTimers());

test("those who come are reminded once, each when they want to be", () => {
  const { communityId, ann, bob, eve, as, sent } = testEvent();
  const noHooks = { noHooks: true, validate: false, filter: false };
  getCollection("communities").update(
    communityId,
    { $set: { isPublicMeetingsReminderEnabled: true } },
    noHooks,
  );
  // Ann is left with the usual 15 minutes.
  const communicationPreferences = { all: { "meeting-reminder-time": 30 } };
  getCollection("people-profiles").update(
    { personId: bob },
    { $set: { "membership.communicationPreferences": communicationPreferences } },
    noHooks,
  );
  const startsAt = new Date(Date.now() + 40 * 60_000);
  const _peopleRoles = as({ [ann]: "speaker", [bob]: "attendee", [eve]: "declined" });
  getCollection("meetings").insert({ communityId, name: "Talk", startsAt, _peopleRoles });
  // Nobody is told when something begins that has a day and no hour.
  getCollection("meetings").insert({
    communityId,
    name: "Fair",
    startsAt,
    hasStartTime: false,
    _peopleRoles,
  });
  // Timers stay real; just the clock that `Date` reads is moved.
  vi.useFakeTimers({ toFake: ["Date"] });
  // Counts back from the first `startsAt`, also after the meeting was moved. Campaigns from before
  // the call are cut off, so the answer names those who were reminded by it.
  const remindedAt = (minutesBefore: number): unknown[] => {
    vi.setSystemTime(startsAt.getTime() - minutesBefore * 60_000);
    const before = sent().length;
    sendMeetingReminders();
    const people = getCollection("people");
    return getCollection("communication-campaigns")
      .find({ status: "queued" })
      .fetch()
      .slice(before)
      .flatMap(({ audienceList = [] }) =>
        audienceList.map((userId) => people.findOne({ userId })?.firstName),
      );
  };
  // Bob's 30 minutes are reached at 29 and Ann's 15 at 14; Eve has declined and appears nowhere.
  expect([35, 29, 28, 14, 13].map(remindedAt)).toEqual([[], ["Bob"], [], ["Ann"], []]);
  expect(sent()).toEqual(["Public Meeting Reminder Notification", "Public Meeting Reminder Notification"]);

  // It begins later than they were told.
  getCollection("meetings").update(
    { communityId, name: "Talk" },
    { $set: { startsAt: new Date(+startsAt + 10 * 60_000) } },
  );
  // With ten minutes more, 13 means 23 left, which is within Bob's 30 but not Ann's 15; 4 means
  // 14, and Ann follows.
  expect([13, 4, 3].map(remindedAt)).toEqual([["Bob"], ["Ann"], []]);
});
