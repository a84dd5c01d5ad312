/*
 * Checks the cards made from stored notifications and from flashes: their titles, texts, targets
 * and buttons. Most tests go through cardOf, which fills in a minimal campaign notification and
 * lets each test override fields. Others replace the snooze call, the clock, a collection lookup
 * or the analytics function, and put it back afterwards so that later tests are not affected.
 */
import { openCache } from "imports/startup/client/open-cache";
import snooze from "korvessa-api/api/notifications/methods/snooze";
import "korvessa-collections/collections";
import Meeting from "korvessa-collections/models/meetings/meeting";
import Notification from "korvessa-collections/models/notifications/notification";
import store from "imports/ui/store";
import { buildNotification, truncate } from "korvessa-ui/components/widgets/notifications/builders/utils";
import { getCollection } from "korvessa-platform/collection/registry";
import { countClicks } from "korvessa-ui/components/widgets/notifications/count-clicks";
import moment from "korvessa-utilities/common/dates";
import { getNavigationUrlForCampaign } from "korvessa-utilities/constants/communication/campaigns";
import { FLASH_ICONS, FLASH_SUCCESS } from "korvessa-utilities/constants/flashes";
import { TYPES } from "korvessa-utilities/constants/notifications";
import { valuesOf } from "korvessa-utilities/constants/table";
import { expect, test, vi } from "vitest";

openCache();

const _id = "aaaaaaaaaaaaaaaaa";
/**
 * The markup matters: descriptions further down expect the bare "Come in".
 */
const campaignData = { campaignId: _id, campaignRunLogId: _id, title: "Hello", content: "<p>Come in</p>" };
const messageData = {
  sendingPersonId: _id,
  sendingPersonName: "Ada Lee",
  forumId: _id,
  messageId: _id,
  messageContent: "<p>A text that is too long for a card</p>",
};
const leadData = { leadId: _id, personId: _id, fullName: "Ada Lee" };
const talkNowData = { callerId: _id, callerName: "Ada Lee", talkNowId: _id };

/**
 * The given fields come last, so they replace the defaults, the type included. Without any, this
 * is a campaign that has no texts.
 */
const cardOf = (fields: object) =>
  buildNotification(
    new Notification({ _id, recipientPersonId: _id, communityId: _id, type: TYPES.CAMPAIGN, ...fields }),
    store.dispatch,
  );

test("whatever somebody can be notified of has a card with a title", () => {
  // Runs through the constants themselves, so a new type without a card fails here. The type is
  // part of the compared pair so that a failure names it.
  for (const type of valuesOf(TYPES))
    expect([type, cardOf({ type, campaignData, messageData, leadData, talkNowData })]).toEqual([
      type,
      expect.objectContaining({ _id, type, title: expect.stringMatching(/\w/) }),
    ]);
});

test.each([
  ["a session that begins later", TYPES.MEETING_PUBLIC_REMINDER, 10, ["see-details", "snooze"]],
  ["a session that begins now", TYPES.MEETING_PUBLIC_REMINDER, 4, ["see-details"]],
  ["a session that is canceled", TYPES.MEETING_CANCELLED, 10, ["check-my-agenda"]],
])("of %s one can be reminded again while that makes sense", (_, type, minutes, actions) => {
  // Counted from the current time: ten minutes ahead leaves room for another reminder, four does
  // not. The canceled session is also ten minutes away, which shows that its type, not the time,
  // removes the button.
  const startsAt = new Date(Date.now() + minutes * 60_000);
  const fields = { type, navigationUrl: "/talk", reminderData: { meetingId: _id, startsAt } };
  expect(cardOf(fields).actions?.map((action) => action.type)).toEqual(actions);
});

test("whoever wants to be reminded again too late is told that it begins before", async () => {
  // On a busy machine reading it may take longer than a notice lasts.
  await import("korvessa-ui/notifications/screen-notices");
  // Six minutes ahead, the card must still offer the snooze button; the clock is moved only after
  // it has been built.
  const startsAt = new Date(Date.now() + 6 * 60_000);
  const { actions } = cardOf({
    type: TYPES.MEETING_PUBLIC_REMINDER,
    reminderData: { meetingId: _id, startsAt },
  });
  // Stands in for the server and answers at once with false, a refusal without an error.
  const refused = vi.spyOn(snooze, "call").mockImplementation((_terms, answer) => {
    answer?.(undefined, false);
    return undefined;
  });
  // Two minutes later, four of the six remain, so the click comes too late. Only Date is faked:
  // the real timers keep running, and waitFor needs them.
  vi.useFakeTimers({ now: Date.now() + 2 * 60_000, toFake: ["Date"] });
  actions?.find(({ type }) => type === "snooze")?.onClick({ appRouter: undefined });
  vi.useRealTimers();
  refused.mockRestore();
  // The notice is drawn some time after the click, so the test waits for it instead of looking
  // once.
  await vi.waitFor(() => expect(document.body.textContent).toContain("It begins before"));
});

test.each([TYPES.MEETING_PRIVATE, TYPES.MEETING_PRIVATE_CHANGED, TYPES.MEETING_PRIVATE_MEMBERSHIP_CHANGE])(
  "%s: whoever is told of a private meeting sees what it is about, and when",
  (type) => {
    const lunch = new Meeting({ _id, name: "Lunch" });
    // Set directly as the local time, so the expected text does not depend on the time zone of the
    // machine.
    lunch.startsAtInTimeZone = moment("2027-05-04 09:00");
    // The card looks the meeting up by its id; this answers without a stored record.
    const known = vi.spyOn(getCollection("meetings"), "findOne").mockReturnValue(lunch);
    const { description } = cardOf({ type, meetingId: _id, campaignData });
    // Made of the campaign's content without its markup, then the meeting's name, then time and
    // day.
    expect(description).toBe("Come in: Lunch, 9:00 AM - Tue, May 4");
    known.mockRestore();
  },
);

test.each([TYPES.MEETING_CANCELLED, TYPES.MEETING_PRIVATE_CANCELED])(
  "%s: whoever meets somebody several times sees which meeting is off",
  (type) => {
    // The start is a finished text with its time zone and must reach the card unchanged. No
    // meeting is put in the collection here, so the text has to come from the notification.
    const { description } = cardOf({ type, campaignData, meetingData: { start: "May 4, 9:00 AM CEST" } });
    expect(description).toBe("Come in: May 4, 9:00 AM CEST");
  },
);

test("the analytics count the button that is used, and the card that is followed", () => {
  const counted = vi.fn();
  vi.stubGlobal("gtag", counted);
  // The wrapper keeps the card's own behaviour and adds the counting, so the handlers are called
  // just as a click would call them.
  const { onClick, actions } = countClicks(cardOf({ type: TYPES.MEETING_CANCELLED, navigationUrl: "/talk" }));
  onClick?.();
  for (const action of actions ?? []) action.onClick({ appRouter: undefined });
  // The event's name is the second argument of each gtag call. The button's name follows from its
  // type: "check-my-agenda" becomes "check_my_agenda" after the prefix.
  expect(counted.mock.calls.map(([, event]: unknown[]) => event)).toEqual([
    "notification_action_body_click",
    "notification_action_check_my_agenda",
  ]);
  // Takes the stub away again, so later tests do not find a gtag.
  vi.unstubAllGlobals();
});

// Each row gives the fields of a notification and the part of its card that matters. An empty
// expectation means that no card can be made. Among the edge cases, "inbox/1" gains its leading
// slash, a message with empty markup has null as its description, and the title of a public
// message depends on whether there is a parent message.
test.each([
  ["a campaign without texts", {}, {}],
  [
    "a campaign, of which lists and pop-ups have only the notification",
    { navigationUrl: "/maps", campaignData: { ...campaignData, ctaLabel: "See the boats" } },
    { redirectTo: "/maps", actions: [expect.objectContaining({ text: "See the boats" })] },
  ],
  [
    "a campaign that leads nowhere else",
    { campaignData },
    { redirectTo: getNavigationUrlForCampaign({ campaignRunLogId: _id }) },
  ],
  ["a lead without a person", { type: TYPES.LEAD }, {}],
  [
    "a private message, which may be empty",
    {
      type: TYPES.MESSAGE_PRIVATE,
      navigationUrl: "inbox/1",
      messageData: { ...messageData, messageContent: "<p></p>" },
    },
    { description: null, redirectTo: "/inbox/1", title: "Ada Lee sent you a new private message." },
  ],
  [
    "a reply",
    { type: TYPES.MESSAGE_PUBLIC, messageData: { ...messageData, parentMessageContent: "<p>Taxi?</p>" } },
    { title: "Ada Lee replied to Taxi?", description: "A text that is too long…" },
  ],
  [
    "a topic at the reader's booth",
    { type: TYPES.MESSAGE_PUBLIC, messageData },
    { title: "Ada Lee has begun a discussion at your booth" },
  ],
])("%s", (_, fields, expected) => {
  const card = cardOf(fields);
  // Handled apart because toMatchObject({}) would accept any card, so a wrongly made one would
  // pass unnoticed.
  if (Object.keys(expected).length === 0) expect(card).toEqual({});
  else expect(card).toMatchObject(expected);
});

// A message of up to 15 characters serves as the title. With 16 it moves to the description below
// "Success", unless the flash brings a description of its own, in which case it stays the title. A
// jobId puts the spinner in place of the given icon.
test.each([
  [{ message: "Fifteen letters" }, { title: "Fifteen letters", dataCy: FLASH_ICONS[FLASH_SUCCESS] }],
  [{ message: "Sixteen letters!" }, { title: "Success", description: "Sixteen letters!" }],
  [
    { message: "Sixteen letters!", description: "More" },
    { title: "Sixteen letters!", description: "More" },
  ],
  [
    { message: "Short", jobId: "1", icon: "far fa-star" },
    { icon: "fas fa-spinner", dataCy: undefined },
  ],
])("the flash %j becomes a card", (flash, expected) => {
  expect(buildNotification({ id: "1", type: FLASH_SUCCESS, ...flash })).toMatchObject(expected);
});

test("a text is cut between characters, never within one", () => {
  // The limit includes the ellipsis. "abc" has exactly three characters and stays whole; "ab👍👍"
  // has four, though six UTF-16 units, and comes back as three with the ellipsis.
  expect([truncate("abc", 3), truncate("ab👍👍", 3)]).toEqual(["abc", "ab…"]);
});
