/*
 * Checks the rules of the notification preferences and the choice of a meeting's reminder type.
 * The preferences are made into one schema, which the first two tests share.
 */
import { expect, test } from "vitest";
import { schema } from "korvessa-platform/schema/schema";
import { COMMUNICATION_PREFERENCES, getNotificationTypeByMeeting } from "./notifications";

const preferences = schema(COMMUNICATION_PREFERENCES);

// Both limits are inclusive: 5 and 30 pass, while 4 and 31 just miss.
test.each([
  [4, false],
  [5, true],
  [30, true],
  [31, false],
])("a reminder %i minutes ahead: %s", (minutes, isAccepted) => {
  expect(preferences.accepts({ "meeting-reminder-time": minutes })).toBe(isAccepted);
});

test("notices of cancelled private meetings follow those of public ones", () => {
  const canceled = "meeting-private-canceled";
  const cancelled = "meeting-cancelled";
  // The insert leaves out the public choice, so its default of true applies and also replaces the
  // false given for private meetings.
  expect(preferences.clean({ [canceled]: false }, { write: "insert" })).toMatchObject({
    [canceled]: true,
    [cancelled]: true,
  });
  const change = { $set: { [canceled]: true, [cancelled]: false } };
  expect(preferences.clean(change, { write: "update", isModifier: true })).toEqual({
    $set: { [canceled]: false, [cancelled]: false },
  });
  // Without the public choice in the same change, the private one is dropped and only the lead
  // choice remains.
  const alone = { $set: { [canceled]: false, lead: false } };
  expect(preferences.clean(alone, { write: "update", isModifier: true })).toEqual({ $set: { lead: false } });
});

test("a private meeting of a trade show is reminded of as the trade show", () => {
  expect(getNotificationTypeByMeeting({ isPrivate: true, isChildTradeShow: true })).toBe(
    "virtual-tradeshow-reminder",
  );
  expect(getNotificationTypeByMeeting({ isPrivate: true })).toBe("meeting-private-reminder");
  expect(getNotificationTypeByMeeting({})).toBe("meeting-reminder");
});
