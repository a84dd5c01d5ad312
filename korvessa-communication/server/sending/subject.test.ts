/*
 * Checks what describeSubject makes of a campaign's notification data: the path it leads to, the
 * tags it fills in, or nothing at all. One long test stores a meeting, forums, messages, a lead
 * and calls for a single event, then describes campaigns that exist only in memory. The steps
 * share these records and change them as they go: the meeting is called off, the company gains a
 * helper and then staff, and the community changes its clock. An expectation therefore holds only
 * at its place in the order.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { randomId } from "korvessa-platform/random";
import { at, testEvent } from "korvessa-collections/collections/meetings/testing/event";
import Campaign from "korvessa-collections/models/communication/campaign";
import { describeSubject } from "korvessa-communication/server/sending/subject";
import notificationSchema from "korvessa-schema/models/notifications/notification";
import { expect, test } from "vitest";

test("a campaign says what its readers need to know of what it is about, and leads there", () => {
  const { communityId, ann, bob, eve, as } = testEvent();
  // Writes straight to the table. The fields come last, so a caller can replace the defaults.
  const store = (collection: string, fields: Fields): string => {
    const _id = randomId();
    getCollection(collection).table.insert({ _id, communityId, createdAt: new Date(), ...fields });
    return _id;
  };
  const organizationId = randomId();
  const locationId = store("resources-locations", { name: "Room 4" });
  const _peopleRoles = as({ [ann]: "requestor", [bob]: "declined" });
  // This one goes through the collection's own insert, because Bob's membership, looked up below,
  // is stored by nobody else here.
  const meetingId = getCollection("meetings").insert({
    communityId,
    name: "Coffee",
    isPrivate: true,
    startsAt: at(1, "09:00"),
    _peopleRoles,
  });
  getCollection("meetings").table.update({ _id: meetingId }, { $set: { locationId } });
  const membershipId = getCollection("meetings-memberships").findOne({ personId: bob, meetingId })?._id;
  // The forum decides the page of a public message: the meeting's if it has one, else the
  // organization's, else the discussions.
  const [inMeeting, inBooth, open] = [{ meetingId }, { organizationId }, {}].map((of) =>
    store("messages-forums", of),
  );
  const write = (forumId: string | undefined, fields: Fields = {}) =>
    store("messages", { forumId, authorId: ann, body: "<p>Hi</p>", ...fields });
  const post = write(open);
  // The last two answer the post above, so their paths must carry its id and not their own.
  const [publicId, boothId, answer, empty] = [
    write(inMeeting),
    write(inBooth),
    write(open, { isPrivate: true, postId: post, parentId: post }),
    write(open, { body: "", postId: post, parentId: post }),
  ];
  // Only Ann has a lead. Her call can lead to it, while Bob's has to fall back to the list.
  const leadId = store("leads", { organizationId, personId: ann, interactions: [] });
  const [talkNowId, strangersCall] = [ann, bob].map((personId) =>
    store("organizations-talk-now", { organizationId, personId }),
  );

  const community = getCollection("communities").findOne(communityId);
  // Gives the path and the tags that aren't empty, in the order in which the subject lists them,
  // or undefined when there is nothing to tell.
  const describe = (notificationData: Fields | undefined, audienceList?: unknown) => {
    const document = { _id: randomId(), communityId, notificationData, audienceList };
    const subject = community && describeSubject(new Campaign(document), community);
    if (!subject) return undefined;
    // What a notification keeps of it can be stored.
    const kept = { ...subject.data, type: subject.type, recipientPersonId: bob, communityId };
    notificationSchema.validate(notificationSchema.clean(kept, { write: "insert" }));
    return [subject.path, Object.values(subject.tags).filter(Boolean)];
  };
  const meeting = `/meetings/private/${meetingId}`;
  const answered = { meetingId, membershipId, type: "meeting-private-membership-change" };
  // The meeting starts at 09:00 UTC, which the community's clocks show two hours later as 11:00
  // CEST.
  const told = ["Coffee", "May 1, 11:00 AM CEST", "(Room 4)", "Ann Test", "Bob Test", "declined"];
  expect(describe(answered)).toEqual([meeting, told]);
  const reminder = { meetingId, type: "meeting-private-reminder" };
  const reminding = new Campaign({ _id: randomId(), communityId, notificationData: reminder });
  // Asked directly, since the helper above leaves out the company.
  const company = community && describeSubject(reminding, community)?.company;
  // Bob has refused.
  expect(company?.map(({ personId }) => personId)).toEqual([ann]);
  // Whoever was taken off a private meeting can't open it, and hears nothing once they are in it again.
  const membership = { meetingId, membershipId: randomId(), name: "Coffee", startsAt: at(1, "09:00") };
  // No membership has this random id. For this type the readers are checked before the membership
  // is looked for, so the missing one does not silence the news by itself.
  const takenOff = { ...membership, type: "meeting-private-canceled" };
  // An audience lists user ids, while memberships hold person ids.
  const userOf = (personId: string) => getCollection("people").findOne(personId)?.userId;
  // Eve is not in the meeting, so name and start come from the notification data and the path
  // avoids the meeting's page.
  expect(describe(takenOff, [userOf(eve)])).toEqual(["/my-agenda", ["Coffee", "May 1, 11:00 AM CEST"]]);
  expect(describe(takenOff, [userOf(bob)])).toBeUndefined();
  // So may whoever was asked a moment ago.
  expect(describe({ ...membership, type: "meeting-private" }, [userOf(eve)])).toBeUndefined();
  // What has waited may be wrong by then.
  const news = ["meeting-private-changed", "meeting-private-reminder", "meeting-private-canceled"];
  // Without a membershipId only the state of the meeting decides which of the three are told.
  const toldNow = () => news.filter((type) => describe({ meetingId, type }));
  expect(toldNow()).toEqual(news.slice(0, 2));
  // The meeting stays called off for the rest of the test.
  getCollection("meetings").table.update({ _id: meetingId }, { $set: { canceledAt: new Date() } });
  expect(toldNow()).toEqual(["meeting-private-canceled"]);
  expect(describe({ messageId: publicId, type: "message-meeting" })).toEqual([
    `${meeting}#/?messageId=${publicId}`,
    ["Ann Test", "Hi"],
  ]);
  expect(describe({ messageId: boothId, type: "message-public" })?.[0]).toBe(
    `/organizations/${organizationId}#/?messageId=${boothId}`,
  );
  // A private answer opens the conversation, which goes by the id of its first message.
  expect(describe({ messageId: answer, type: "message-private" })?.[0]).toBe(`/inbox/${post}`);
  expect(describe({ messageId: empty, type: "message-public" })).toEqual([
    `/discussions#/?messageId=${post}`,
    ["Ann Test", "…"],
  ]);
  const toLead = `/leads/lead-details/${leadId}`;
  // As long as nobody works there the organisers hear of it, or a helper from another booth, who would see the leads of theirs.
  expect(describe({ leadId, type: "lead" })).toEqual([`/leads/${organizationId}`, []]);
  // A helper ends the fallback to the organization's list: the path now leads to the person behind
  // the lead.
  store("organizations-memberships", { organizationId, personId: bob });
  expect(describe({ leadId, type: "lead" })).toEqual([`/people/${ann}`, []]);
  // One profile on the organization's staff is enough for the lead's own page, and this outranks
  // the helpers.
  getCollection("people-profiles").update(
    { personId: eve },
    { $set: { staffOrganizationId: organizationId } },
  );
  expect(describe({ leadId, type: "lead" })).toEqual([toLead, []]);
  expect(describe({ talkNowId, type: "talk-now-missed-call" })).toEqual([toLead, ["Ann Test"]]);
  expect(describe({ talkNowId: strangersCall, type: "talk-now-missed-call" })?.[0]).toBe(
    `/leads/${organizationId}`,
  );
  expect(describe({ messageId: randomId(), type: "message-private" })).toBeUndefined();
  // A campaign without notification data still has a subject, only without a path; undefined would
  // mean that there is nothing to tell.
  expect(describe(undefined)).toEqual([undefined, []]);
  // Who wanted to come hears of a session that was taken out of the programme, but is not reminded of it.
  const gone = { meetingId: randomId(), name: "Talk", startsAt: at(1, "09:00"), isPrivate: false };
  // No meeting has this id, so everything told comes from the notification data.
  expect(describe({ ...gone, type: "meeting-cancelled" })).toEqual([
    "/my-agenda",
    ["Talk", "May 1, 11:00 AM CEST"],
  ]);
  // Without a start time the day stands alone.
  expect(describe({ ...gone, hasStartTime: false, type: "meeting-cancelled" })?.[1]).toEqual([
    "Talk",
    "May 1",
  ]);
  expect(describe({ ...gone, type: "meeting-reminder" })).toBeUndefined();

  getCollection("communities").table.update(
    { _id: communityId },
    { $set: { isUSDateFormat: false, timeFormat: "HH:mm zz" } },
  );
  // The date pattern is taken from the community handed over, so it is read again after the
  // update.
  const changed = getCollection("communities").findOne(communityId);
  // Uses the campaign declared below it, so it must not be called before that line has run.
  const tagsNow = () => Object.values((changed && describeSubject(campaign, changed)?.tags) ?? {});
  // The change of a membership is told whether or not the meeting is off, so the cancellation
  // above does not silence it.
  const campaign = new Campaign({ _id: randomId(), communityId, notificationData: answered });
  // The zone at the end of "HH:mm zz" is cut off before one is added, so CEST appears once and not
  // twice.
  expect(tagsNow()).toContain("1 May, 11:00 CEST");
  // Neither the notification data nor the meeting has a name now, which leaves the general words.
  getCollection("meetings").table.update({ _id: meetingId }, { $set: { name: "", hasStartTime: false } });
  expect(tagsNow()).toEqual(expect.arrayContaining(["A meeting", "1 May"]));
});
