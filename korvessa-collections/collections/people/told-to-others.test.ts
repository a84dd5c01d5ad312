/*
 * Sets up meetings, calls, a lead and messages between Ann, Bob and Eve, with the letters and
 * notifications about them, removes Ann's profile, and checks what is left for Bob. Letters about
 * her private meetings are emptied even where the notification stays. The order of the steps
 * counts: the id of a membership must be read before it is taken away, and all the news must exist
 * before the profile goes.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { randomId } from "korvessa-platform/random";
import { at, testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";
import { expect, test } from "vitest";

const { CANCELED, REQUESTOR, UNRESPONDED } = ROLES_KEYS;
const noHooks = { noHooks: true, validate: false };

test("nothing that others were told of somebody names them any more once they have left the event", () => {
  const { communityId, ann, bob, eve, as } = testEvent();
  const [notifications, logs] = [
    getCollection("notifications"),
    getCollection("communication-campaignRunLogs"),
  ];
  const profiles = getCollection("people-profiles");
  // Builds the chain that `takeBackTold` follows: the log of a reader's profile leads to its run,
  // the run to its campaign, and the campaign to what it was about. `fields` comes last in the
  // notification, so it can replace the type.
  const tell = (about: Fields, content: string, fields: object = {}, reader = bob): void => {
    const campaignId = getCollection("communication-campaigns").insert(
      { communityId, notificationData: about },
      noHooks,
    );
    const campaignRunId = getCollection("communication-campaignRuns").insert(
      { communityId, campaignId },
      noHooks,
    );
    const profileId = profiles.findOne({ personId: reader })?._id;
    const sent = { emailAddress: "bob@example.org", emailSent: true, sentEmailContent: { summary: content } };
    const campaignRunLogId = logs.insert({ communityId, campaignRunId, profileId, ...sent }, noHooks);
    const campaignData = { campaignId, campaignRunLogId, title: "News", content };
    const notification = { communityId, recipientPersonId: reader, type: "campaign", campaignData };
    notifications.insert({ ...notification, ...fields });
  };
  const _peopleRoles = as({ [ann]: REQUESTOR, [bob]: UNRESPONDED, [eve]: UNRESPONDED });
  const lunch = { communityId, isPrivate: true, name: "Lunch", startsAt: at(1, "12:00"), duration: 30 };
  const meetingId = getCollection("meetings").insert({ ...lunch, _peopleRoles });
  const byEve = as({ [eve]: REQUESTOR, [bob]: UNRESPONDED, [ann]: UNRESPONDED });
  const dinner = { ...lunch, name: "Dinner", startsAt: at(1, "19:00"), _peopleRoles: byEve };
  const dinnerId = getCollection("meetings").insert(dinner);
  const membershipId = getCollection("meetings-memberships").findOne({
    meetingId: dinnerId,
    personId: ann,
  })?._id;
  const place = { communityId, organizationId: randomId(), personId: ann };
  const leadId = getCollection("leads").insert({ ...place, type: "ACTIVE" }, noHooks);
  const talkNowId = getCollection("organizations-talk-now").insert({ ...place, responderId: bob });
  // An answered call is ended when its caller leaves, whereas the one above, without
  // `respondedAt`, is cancelled.
  const spoken = { ...place, responderId: bob, respondedAt: new Date() };
  const spokenId = getCollection("organizations-talk-now").insert(spoken);
  const written = { communityId, isPrivate: true, body: "<p>Hi</p>" };
  const messages = getCollection("messages");
  const messageId = messages.insert({ ...written, authorId: ann, recipientsIds: [bob] });
  const toAnn = messages.insert({ ...written, authorId: bob, recipientsIds: [ann] });
  // She had another name then.
  tell({ meetingId }, "Ann O&apos;Hara has asked you to lunch", { type: "meeting-private", meetingId });
  // This text names Ann, yet it stays: the decision rests on the type and on who has asked, not on
  // the words.
  tell({ meetingId }, "Ann Test's lunch is at one", { type: "meeting-private-changed", meetingId });
  // Eve has asked for this one, so Ann is not among its askers and Bob keeps the notification.
  tell({ meetingId: dinnerId }, "Eve has asked you to dinner", {
    type: "meeting-private",
    meetingId: dinnerId,
  });
  // Nobody is named as who has asked for these: an organiser has arranged one, Eve has called the other off.
  for (const [name, roles] of [
    ["Tea", { [bob]: UNRESPONDED, [ann]: UNRESPONDED }],
    ["Walk", { [eve]: CANCELED, [bob]: UNRESPONDED, [ann]: UNRESPONDED }],
  ] as const) {
    const own = {
      ...lunch,
      name,
      startsAt: at(1, name === "Tea" ? "15:00" : "17:00"),
      _peopleRoles: as(roles),
    };
    const id = getCollection("meetings").insert(own);
    tell({ meetingId: id }, `Invitation: ${name}`, { type: "meeting-private", meetingId: id });
  }
  const answer = { type: "meeting-private-membership-change" };
  // Found by the id of Ann's membership, so it goes although Eve has asked for the dinner.
  tell({ meetingId: dinnerId, membershipId }, "Ann O&apos;Hara comes to dinner", answer);
  // Eve has taken her off again.
  const supper = { ...lunch, name: "Supper", startsAt: at(1, "21:00"), _peopleRoles: byEve };
  const supperId = getCollection("meetings").insert(supper);
  const memberships = getCollection("meetings-memberships");
  // Read while the membership still exists; after its removal below, the answer is traced through
  // the record of removed items.
  const formerId = memberships.findOne({ meetingId: supperId, personId: ann })?._id;
  tell({ meetingId: supperId, membershipId: formerId }, "Ann Test comes to supper", answer);
  tell({ meetingId: supperId }, "Supper with Ann Test and Eve is at nine", {
    reminderData: { meetingId: supperId, startsAt: at(1, "21:00") },
    snoozedUntil: new Date(Date.now() + 60_000),
  });
  const bobs = { meetingId: supperId, personId: bob };
  // Set so that the check at the end can see it cleared, which happens only while `snoozedUntil`
  // still lies ahead.
  memberships.update(bobs, { $set: { reminderSent: true } }, { noHooks: true });
  // Ann is no longer a member of the supper when she leaves the event, so this letter is the way
  // to it: its log carries her profile's id, and its campaign the type and the meeting.
  tell({ meetingId: supperId, type: "meeting-private" }, "Eve has asked you to supper", {}, ann);
  // She has dismissed it.
  notifications.remove({ recipientPersonId: ann });
  memberships.remove({ meetingId: supperId, communityId, personId: ann });
  tell({ leadId }, "A. Test wants to hear from you");
  tell({ talkNowId }, "Missed call from A. Test");
  tell({ messageId }, "A. Test: Hi");
  tell({}, "Welcome");
  notifications.update(
    { "campaignData.content": "A. Test: Hi" },
    { $set: { messageData: { messageId } } },
    noHooks,
  );

  // Runs with hooks, unlike much of the setting up: the whole clean-up hangs on this one removal.
  profiles.remove({ personId: ann, communityId });
  const left = notifications
    .find({ recipientPersonId: bob })
    .map(({ campaignData }) => campaignData?.content);
  // Of Bob's twelve notifications seven go: the invitation to lunch, two answers, the reminder,
  // the lead, the missed call and the message.
  expect(left).toEqual([
    "Ann Test's lunch is at one",
    "Eve has asked you to dinner",
    "Invitation: Tea",
    "Invitation: Walk",
    "Welcome",
  ]);
  expect(profiles.findOne({ personId: bob })?.unreadNotificationsCount).toBe(5);
  // He had put the reminder of the supper off.
  expect(memberships.findOne(bobs)?.reminderSent).toBeUndefined();
  const copies = logs.find({ communityId, emailSent: true, emailAddress: "bob@example.org" });
  // The letters about lunch, dinner, tea and walk are empty too, although notifications of them
  // stay.
  expect(copies.map(({ sentEmailContent }) => sentEmailContent?.summary).filter(Boolean)).toEqual([
    "Welcome",
  ]);
  // Thirteen logs were written with this address. The one of Ann's own profile loses it, and the
  // emptied ones still count as sent.
  expect(copies.count()).toBe(12);
  // Bob's own message outlives Ann, but can no longer be found by her name.
  expect(messages.findOne(toAnn)?._searchCache).toMatchObject([{ value: "hi bob test" }]);
  expect(getCollection("organizations-talk-now").findOne(spokenId)?.endedAt).toBeInstanceOf(Date);
  // It rings no longer either.
  expect(getCollection("organizations-talk-now").findOne(talkNowId)).toMatchObject({
    cancelledAt: expect.any(Date),
    _searchCache: [{ value: "bob test" }],
  });
});
