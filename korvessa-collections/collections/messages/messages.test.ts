/*
 * Follows messages from writing to removal: how replies are counted, who may read and write, who
 * is told of what, and what remains when an author leaves. `testForums` sets up an event with a
 * public and a private forum. The first message of a private conversation queues a campaign at
 * once, while an answer leaves a job that waits until `pass` runs it. `takeTold` then reads the
 * queued campaigns and clears them, so the usual order is write, `pass`, `takeTold`. Where times
 * are compared, tests wait a few milliseconds or set `createdAt` themselves.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { randomId } from "korvessa-platform/random";
import { jobHandlers } from "korvessa-platform/jobs/handlers";
import { Job } from "korvessa-platform/jobs/job";
import { at, testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { findReadable } from "korvessa-collections/collections/messages/messages/access";
import { notifyOfRest } from "korvessa-collections/collections/messages/messages/notify";
import createPermissions from "korvessa-collections/collections/communities/data-creators/defaults/permissions/creator";
import privateRules from "korvessa-collections/collections/communities/data-creators/defaults/permissions/private";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";
import { SYSTEM_CAMPAIGNS } from "korvessa-utilities/constants/communication/system-campaigns";
import { GROUPS, WHEN } from "korvessa-utilities/constants/permissions";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";
import { expect, test, vi } from "vitest";

const { ATTENDEE, REQUESTOR, SPEAKER, UNRESPONDED } = ROLES_KEYS;
const messages = getCollection("messages");
const forums = getCollection("messages-forums");
const statuses = getCollection("messages-statuses");

/** An event with a place for all and one for private messages. */
function testForums() {
  const event = testEvent([COMMUNITY_FEATURES.MEETINGS_MESSAGES.value]);
  const { communityId } = event;
  createPermissions(communityId, privateRules);
  return {
    ...event,
    plaza: forums.insert({ communityId, name: "General", isPrivate: false }),
    inbox: forums.insert({ communityId, name: "Private Messages", isPrivate: true }),
    // `fields` comes last, so a test can set the forum, the parent or the recipients and also
    // override what stands before it. The result is the id of the message.
    write: (authorId: string, body: string, fields: Fields) =>
      messages.appendOrInsert({ communityId, authorId, body: `<p>${body}</p>`, ...fields }),
  };
}

/** Lets the time pass after which those are told who have not read an answer. */
async function pass(): Promise<void> {
  // No time really passes: the handlers are called by hand, the earliest job first. The list is
  // fetched beforehand, so a job that a handler adds waits for the next `pass`. Each job is taken
  // out afterwards, or it would run again then.
  const jobs = getCollection("jobs");
  for (const job of jobs.find({ type: "MESSAGES_TELL_OF_ANSWER" }, { sort: { after: 1 } }).fetch()) {
    await jobHandlers.get(job.type)?.(new Job(jobs, job));
    jobs.table.remove({ _id: job._id });
  }
}

/** The users who were told of something since this was last asked. */
function takeTold(communityId: string): unknown[] {
  // The ids are read before the campaigns are removed. A user stands in the result once for each
  // campaign that names them, so a test can see when somebody is told twice.
  const campaigns = getCollection("communication-campaigns");
  const sent = campaigns.find({ communityId, status: "queued" }).map(({ audienceList }) => audienceList);
  campaigns.remove({ communityId, status: "queued" });
  return sent.flatMap((userIds) => userIds ?? []);
}

/**
 * Campaigns name users while the tests deal in people, so ids have to be translated before they
 * are compared.
 */
const userOf = (personId: string) => getCollection("people").findOne(personId)?.userId;

test("a topic counts its replies, and takes them along", async () => {
  const { communityId, ann, bob, eve, plaza, write, sent } = testForums();
  const topic = write(ann, "Who is hungry?", { forumId: plaza });
  // No forum is named here. The reply takes it from its parent, as the total of 3 in the forum
  // shows further down.
  const reply = write(bob, "Me", { parentId: topic });
  const deeper = write(eve, "Me too", { parentId: reply, forumId: plaza });
  expect(messages.findOne(deeper)).toMatchObject({ postId: topic, parentId: reply, forumId: plaza });
  // `messagesCount` holds the direct replies, here one; `totalMessagesCount` also holds deeper
  // ones and the topic itself, so 1 + 2 = 3. In the forum the first number counts topics.
  expect(messages.findOne(topic)).toMatchObject({
    messagesCount: 1,
    totalMessagesCount: 3,
    lastReplyId: deeper,
    _author: { firstName: "Ann", personId: ann },
  });
  expect(forums.findOne(plaza)).toMatchObject({ messagesCount: 1, totalMessagesCount: 3 });
  await pass();
  // Two entries for two replies, and none for the topic.
  expect(sent()).toEqual(Array(2).fill(SYSTEM_CAMPAIGNS.SEND_PUBLIC_MESSAGE_REPLY_NOTIFICATION));
  expect(messages.findOne({ "_searchCache.value": /hungry/ })?._id).toBe(topic);

  // The deeper reply goes with the one that it answers. The topic is left with itself, a total of
  // 1, and must drop `lastReplyId`, which would point to a message that is gone.
  messages.remove({ _id: reply, communityId });
  expect(messages.findOne(deeper)).toBeUndefined();
  expect(messages.findOne(topic)).toMatchObject({ messagesCount: 0, totalMessagesCount: 1 });
  expect(messages.findOne(topic)).not.toHaveProperty("lastReplyId");
  expect(forums.findOne(plaza)).toMatchObject({ messagesCount: 1, totalMessagesCount: 1 });
  // With a single message left in a public forum, the messages are removed at once and not by a
  // job, so they can be looked for right away.
  forums.remove({ _id: plaza, communityId });
  expect(messages.find({ communityId }).count()).toBe(0);
});

test("a private conversation is for its people", () => {
  const { communityId, ann, bob, eve, inbox, write, sent } = testForums();
  // The forum decides: `isPrivate: false` is overruled by the private inbox. It works the other
  // way round as well, for `unplaced` names no forum and lands in the inbox because it is private.
  const note = write(ann, "Psst", { forumId: inbox, recipientsIds: [bob], isPrivate: false });
  const reply = write(bob, "What?", { parentId: note });
  const unplaced = write(ann, "By the way", { recipientsIds: [bob], isPrivate: true });
  for (const id of [note, reply, unplaced])
    expect(messages.findOne(id)).toMatchObject({ isPrivate: true, forumId: inbox });
  // Three messages but two notices: those that begin a conversation are told of at once, while the
  // answer waits for a job that is not run here.
  expect(sent()).toEqual(Array(2).fill(SYSTEM_CAMPAIGNS.SEND_PRIVATE_MESSAGE_NOTIFICATION));
  // To somebody outside the conversation the message does not seem to exist; the error speaks of
  // nothing found and not of a missing right.
  expect(() => write(eve, "I hear you", { parentId: reply })).toThrow("could not be found");
  // Eve is no recipient. Her like raises no error but does not count, so the 1 is Bob's, and his
  // second toggle takes it back to 0.
  for (const personId of [eve, bob]) statuses.toggleLiked({ personId, messageId: note, communityId });
  expect(messages.findOne(note)).toMatchObject({ likedCount: 1 });
  statuses.toggleLiked({ personId: bob, messageId: note, communityId });
  expect(messages.findOne(note)).toMatchObject({ likedCount: 0 });
});

test("one is told of a private conversation once until one has looked at it, and not while one reads", async () => {
  const { communityId, ann, bob, eve, inbox, write } = testForums();
  const told = () => takeTold(communityId);
  const [annsUser, bobsUser, evesUser] = [ann, bob, eve].map(userOf);
  // Times are kept in milliseconds. Without a pause, a message and the moment of reading could
  // fall on the same one, and it would be open which came first.
  const wait = () => new Promise((resolve) => setTimeout(resolve, 2));
  // Waits on both sides, so that reading comes clearly after what was written before and clearly
  // before what is written next. It uses `note`, which is declared below, and can only be called
  // once that is there.
  const read = async (personId: string): Promise<void> => {
    await wait();
    statuses.updateReadCount({ personId, messageId: note, communityId });
    await wait();
  };
  const note = write(ann, "Lunch?", { forumId: inbox, recipientsIds: [bob, eve] });
  expect(new Set(told())).toEqual(new Set([bobsUser, evesUser]));
  // Neither Bob nor Eve has looked since the first notice, so three more lines tell them nothing.
  for (const line of ["At noon", "By the clock", "Hello?"]) write(ann, line, { parentId: note });
  await pass();
  expect(told()).toEqual([]);

  await read(bob);
  // Two lines, but one notice for Ann. Eve is left out because she still has not looked at the
  // conversation since she was first told.
  write(bob, "Fine", { parentId: note });
  await wait();
  write(bob, "I bring Yuki", { parentId: note });
  await pass();
  expect(told()).toEqual([annsUser]);

  // They read what comes, and then only Ann is still there.
  await Promise.all([read(ann), read(bob)]);
  // Bob reads this line before the jobs run, so it gives him no notice; the next one does. Eve has
  // yet to look and stays untold.
  write(ann, "Good", { parentId: note });
  await read(bob);
  write(ann, "See you", { parentId: note });
  await pass();
  expect(told()).toEqual([bobsUser]);
});

test("whoever has not opened a private conversation hears of it again an hour after the last news", async () => {
  const { communityId, ann, bob, eve, inbox, write } = testForums();
  // Five hours back, so that the latest minute used below, 185, still lies in the past.
  const start = Date.now() - 300 * 60_000;
  const tellAt = async (minute: number, authorId: string, fields: Fields): Promise<unknown[]> => {
    const _id = write(authorId, `At ${minute}`, fields);
    // Goes straight to the table to set the time that the test pretends. This has to happen before
    // `pass`, since the handlers judge by the time of the message.
    messages.table.update({ _id }, { $set: { createdAt: new Date(start + minute * 60_000) } });
    await pass();
    return takeTold(communityId);
  };
  const [anns, bobs, eves] = [ann, bob, eve].map(userOf);
  expect(await tellAt(0, ann, { forumId: inbox, recipientsIds: [bob, eve] })).toEqual([bobs, eves]);
  const parentId = messages.findOne({ communityId })?._id;
  // Each row holds the minute, the author and who is told. The hour runs from the last notice and
  // not from the last line: at 120 the notice of minute 0 is two hours old, and at 185 that of 120
  // is 65 minutes old, although lines came at 121 and 170. At 170 it is 50 minutes old, so Eve
  // hears nothing.
  const lines = [
    [1, ann, []],
    [59, ann, []],
    [120, ann, [bobs, eves]],
    [121, ann, []],
    // Ann has heard of nothing yet, and Bob's own words are no news to him.
    [170, bob, [anns]],
    // Somebody writes every now and then, and there is never an hour's silence.
    [185, ann, [bobs, eves]],
  ] as const;
  // The minute stands on both sides, so that a failure shows which row it belongs to. The rows
  // build on each other and must run in turn.
  for (const [minute, author, told] of lines)
    expect([minute, await tellAt(minute, author, { parentId })]).toEqual([minute, told]);

  // Where the later news go, the app still has the first.
  const [later] = messages.find({ body: "<p>At 120</p>" }).map(({ _id }) => _id);
  const sender = { sendingPersonId: ann, sendingPersonName: "Ann", forumId: inbox, messageContent: "…" };
  for (const messageId of [parentId, later]) {
    const messageData = { ...sender, messageId };
    getCollection("notifications").insert({
      communityId,
      recipientPersonId: eve,
      type: "message-private",
      messageData,
    });
  }
  messages.remove({ _id: later, communityId });
  expect(takeTold(communityId)).toEqual([]);
});

test("one hears once of what was written after that which one has read without a connection", async () => {
  const { communityId, ann, bob, eve, inbox, write } = testForums();
  const note = write(ann, "Lunch?", { forumId: inbox, recipientsIds: [bob] });
  const lines = [note, ...["In hall 7", "By the door"].map((line) => write(ann, line, { parentId: note }))];
  // The three lines lie one millisecond apart and about a minute back, so that a time can stand
  // for having read exactly up to one of them.
  const times = lines.map((_id, index) => {
    const createdAt = new Date(Date.now() - 60_000 + index);
    messages.table.update({ _id }, { $set: { createdAt } });
    return createdAt;
  });
  // Clears the jobs and campaigns that writing has caused, so that what follows comes from
  // `notifyOfRest` alone.
  await pass();
  takeTold(communityId);
  const unread = () => messages.findOne(note)?.unreadCountFor(bob);
  const read = (until?: Date) =>
    statuses.updateReadCount({ personId: bob, messageId: note, communityId }, until);
  // Read up to the first of three lines, which leaves two.
  read(times[0]);
  expect(unread()).toBe(2);
  // Eve does not belong to the conversation and gets nothing, while Bob is asked for twice and
  // told once. The campaign names `lines[1]`, the first line that he has not read.
  for (const personId of [bob, eve, bob]) {
    notifyOfRest(note, { personId, communityId });
    await pass();
  }
  const [campaign] = getCollection("communication-campaigns").find({ communityId, status: "queued" }).fetch();
  expect(campaign?.notificationData?.messageId).toBe(lines[1]);
  expect(takeTold(communityId)).toEqual([userOf(bob)]);

  // Who has them all by the time at which they would hear of them need not be told, whatever arrives from another device.
  notifyOfRest(note, { personId: bob, communityId });
  // The older time arrives last and must not turn back what has been read: the count stays at 0
  // and does not return to 2.
  for (const until of [times[2], times[0]]) read(until);
  expect(unread()).toBe(0);
  await pass();
  expect(takeTold(communityId)).toEqual([]);

  // A page from before says nothing of the lines that it has.
  write(ann, "Still there?", { parentId: note });
  expect(unread()).toBe(1);
  // Without a time, reading counts up to the present, which has to be later than the line just
  // written.
  await new Promise((resolve) => setTimeout(resolve, 2));
  read();
  expect(unread()).toBe(0);
});

test("of an answer in a discussion those are told whom it answers and who have not seen it", async () => {
  const { communityId, ann, bob, eve, plaza, write } = testForums();
  const topic = write(ann, "Who is hungry?", { forumId: plaza });
  const reply = write(bob, "Me", { parentId: topic });
  // Ann sees the reply before the job runs, and so there is nobody left to tell.
  statuses.updateReadCount({ personId: ann, messageId: reply, communityId });
  await pass();
  expect(takeTold(communityId)).toEqual([]);
  // Both lines concern Ann, who began the topic, and Bob, whose reply they answer: 2 lines times 2
  // people make 4 entries with two different users. Unlike in a private conversation, the second
  // line is told as well.
  for (const line of ["Me too", "Very"]) write(eve, line, { parentId: reply });
  await pass();
  const told = takeTold(communityId);
  expect([told.length, new Set(told)]).toEqual([4, new Set([ann, bob].map(userOf))]);
});

test("whoever works for a booth hears of a new topic on its page", () => {
  const { communityId, ann, bob, write, sent } = testForums();
  // No organisation is stored under this id; the membership and the forum that carry it are enough
  // to find who is to be told.
  const organizationId = randomId();
  getCollection("organizations-memberships").addMembers({ communityId, organizationId, peopleIds: [ann] });
  const forumId = forums.insert({ communityId, organizationId, isPrivate: false });
  // Two topics but one notice: the second is Ann's own, and nobody else works for the booth.
  for (const author of [bob, ann]) write(author, "Do you have 500 of them?", { forumId });
  expect(sent()).toEqual([SYSTEM_CAMPAIGNS.SEND_PUBLIC_MESSAGE_NOTIFICATION]);
  expect(takeTold(communityId)).toEqual([userOf(ann)]);
});

test("what others write is unread until somebody looks", async () => {
  const { communityId, ann, bob, plaza, write } = testForums();
  const topic = write(ann, "News", { forumId: plaza });
  write(ann, "More news", { parentId: topic });
  const unread = () => [ann, bob].map((person) => messages.findOne(topic)?.unreadCountFor(person));
  // One's own words are never unread, so Ann has 0 and Bob has 2, the topic and its reply.
  expect(unread()).toEqual([0, 2]);
  for (let times = 0; times < 2; times++)
    statuses.updateReadCount({ personId: bob, messageId: topic, communityId });
  expect(unread()).toEqual([0, 0]);
  expect(messages.findOne(topic)?.statusFor(bob)).toMatchObject({ readCount: 2 });
  // The next message must be later than Bob's reading, or it could pass for read.
  await new Promise((resolve) => setTimeout(resolve, 2));
  const latest = write(ann, "Still more", { parentId: topic });
  expect(unread()).toEqual([0, 1]);
  expect(messages.findOne(topic)?.mostRecentMessage()?._id).toBe(latest);
});

test("meetings on the net have a chat; in a private one only members write", () => {
  const { communityId, ann, bob, eve, as, write } = testForums();
  const plan = (fields: Fields) =>
    getCollection("meetings").insert({ communityId, startsAt: at(1, "10:00"), duration: 30, ...fields });
  const talk = plan({ enabledForVirtualVideos: true, _peopleRoles: as({ [ann]: SPEAKER }) });
  const chat = forums.findOrCreate({ meetingId: talk, communityId });
  expect(forums.find({ meetingId: talk }).count()).toBe(1);
  // Written without a parent, the line is hung below the root message of the chat, which is both
  // its `parentId` and its `postId`.
  const line = write(eve, "Hello", { forumId: chat?._id });
  const root = chat?.getChatRootMessage();
  expect(messages.findOne(line)).toMatchObject({ parentId: root?._id, postId: root?._id });
  expect(root).toMatchObject({ isRoot: true });

  const session = plan({});
  // Going online adds a chat with `maxLevel` 1 beside the discussion with 2. The discussion stays,
  // but `forum()` now returns the chat.
  getCollection("meetings").update(session, { $set: { enabledForVirtualVideos: true } });
  expect(forums.find({ meetingId: session }).map(({ maxLevel }) => maxLevel)).toEqual([2, 1]);
  expect(getCollection("meetings").findOne(session)?.forum()?.maxLevel).toBe(1);

  const lunch = plan({ isPrivate: true, _peopleRoles: as({ [ann]: REQUESTOR, [bob]: UNRESPONDED }) });
  const forumId = forums.findOrCreate({ meetingId: lunch, communityId })?._id;
  // No recipients are given. They come from the members of the meeting without the author, which
  // leaves Bob.
  const secret = write(ann, "Pizza?", { forumId });
  expect(messages.findOne(secret)).toMatchObject({ isPrivate: true, recipientsIds: [bob] });
  expect(() => write(eve, "For me too", { forumId })).toThrow("could not be found");

  getCollection("meetings").update(lunch, { $set: { enabledForVirtualVideos: true } });
  const online = getCollection("meetings").findOne(lunch)?.forum()?._id;
  const remote = write(ann, "I sit at home", { forumId: online });
  // Whoever leaves the meeting loses sight of what was written in both of its forums, the
  // discussion from before and the chat.
  getCollection("meetings-memberships").remove({ meetingId: lunch, personId: bob });
  for (const id of [secret, remote]) expect(messages.findOne(id)?.recipientsIds).toEqual([]);
});

test("in a closed chat only those write who look after it", () => {
  const { communityId, ann, bob, eve, as, write } = testForums();
  const meetings = getCollection("meetings");
  const meetingId = meetings.insert({
    communityId,
    startsAt: at(1, "10:00"),
    duration: 30,
    enabledForVirtualVideos: true,
    _peopleRoles: as({ [ann]: SPEAKER, [eve]: ATTENDEE }),
  });
  const forumId = forums.findOrCreate({ meetingId, communityId })?._id;
  const line = write(eve, "Hello", { forumId });
  // Ann may go on writing through the role that she has in the meeting, Bob as an administrator.
  // Eve is a plain attendee and has neither.
  getCollection("meetings-roles").update(
    { communityId, key: SPEAKER },
    { $set: { enabledForWebinarPanelist: true } },
  );
  getCollection("people-profiles").update(
    { personId: bob, communityId },
    { $set: { "membership.isAdmin": true } },
  );
  const mayWrite = () =>
    [ann, bob, eve].map((personId) => {
      // A refusal becomes its error code, so that one array can show the answer for all three
      // people.
      try {
        return Boolean(write(personId, "Still there?", { parentId: line }));
      } catch (error) {
        return Object(error).error;
      }
    });
  // Sets both switches each time, the one of the meeting and the one of the whole community, so
  // that each can be tried while the other is off.
  const change = (isChatDisabled: boolean, features: string[]) => {
    meetings.update(meetingId, { $set: { isChatDisabled } });
    getCollection("communities").update(communityId, { $set: { features } });
  };
  expect(mayWrite()).toEqual([true, true, true]);
  change(true, []);
  expect(mayWrite()).toEqual([true, true, "not-allowed"]);
  change(false, [COMMUNITY_FEATURES.EMERGENCY_DISABLE_CHAT.value]);
  expect(mayWrite()).toEqual([true, true, "not-allowed"]);
});

test("members remove what they have written, administrators everything", () => {
  const { communityId, ann, bob, plaza, write } = testForums();
  const profiles = getCollection("people-profiles");
  const profileOf = (personId: string) => profiles.findOne({ personId, communityId });
  profiles.update({ personId: bob, communityId }, { $set: { "membership.isAdmin": true } });
  const remove = (personId: string, id: string) =>
    messages.securelyRemoveBy(
      "id",
      communityId,
      profileOf(personId),
      { id },
      { when: WHEN.OWNER, group: GROUPS.MESSAGES },
    );
  const [one, two] = [write(ann, "One", { forumId: plaza }), write(bob, "Two", { forumId: plaza })];
  // Comes before the removals below, while Bob's message is still there to be refused.
  expect(() => remove(ann, two)).toThrow("not allowed");
  // The numbers are messages removed. Ann's second attempt finds nothing and gives 0 instead of an
  // error.
  expect([remove(ann, one), remove(ann, one), remove(bob, two)]).toEqual([1, 0, 1]);
});

test("what others have answered stays when whoever they answered leaves the event", () => {
  const { communityId, ann, bob, plaza, inbox, write } = testForums();
  const topic = write(ann, "Who has a car?", { forumId: plaza, subject: "Ride" });
  const answer = write(ann, "To the airport", { parentId: topic });
  const offer = write(bob, "I have", { parentId: answer });
  write(ann, "Thanks", { parentId: topic });
  const letter = write(ann, "My number is 12", { forumId: inbox, isPrivate: true, recipientsIds: [bob] });
  const reply = write(bob, "Mine is 34", { parentId: letter });
  write(ann, "Anybody else?", { forumId: plaza });
  // Ann's messages that have answers stay as empty shells, so that Bob's keep their place;
  // "Thanks" and "Anybody else?" have none and go. The topic then counts itself, `answer` and
  // `offer`, hence 3.
  getCollection("people-profiles").remove({ personId: ann, communityId });
  expect(messages.find({}).map(({ _id }) => _id)).toEqual([topic, answer, offer, letter, reply]);
  expect(messages.findOne(topic)).toMatchObject({ messagesCount: 1, totalMessagesCount: 3 });
  // Searches the stored rows as text, so that a leftover in some other field, such as the subject,
  // the author's name or the search cache, is noticed too.
  expect(JSON.stringify(messages.table.find({ selector: {} }))).not.toMatch(/car|airport|number|Ride|Ann/);
  expect(findReadable(reply, { communityId, personId: bob })).toBeDefined();

  // What was emptied goes with its last answer, whether that is taken back or its author leaves too.
  messages.remove({ _id: offer, communityId });
  // Without `offer` nothing hangs below the emptied `answer`, and then nothing below the topic, so
  // the removal climbs up through both. The letter still has Bob's reply.
  expect(messages.find({}).map(({ _id }) => _id)).toEqual([letter, reply]);
  getCollection("people-profiles").remove({ personId: bob, communityId });
  expect(messages.find({}).count()).toBe(0);
  expect(forums.findOne(plaza)).toMatchObject({ messagesCount: 0, totalMessagesCount: 0 });
});

test("what somebody has written who has left stands in nobody's notifications", () => {
  const { communityId, ann, bob, eve, plaza, write } = testForums();
  const topic = write(bob, "Boat?", { forumId: plaza });
  const parentMessageId = write(ann, "Call 0171", { parentId: topic });
  const messageId = write(eve, "Will do", { parentId: parentMessageId });
  const notifications = getCollection("notifications");
  const eves = { sendingPersonId: eve, sendingPersonName: "Eve", forumId: plaza, messageContent: "Will do" };
  // The notification is about Eve's message but quotes the one that it answers, which is Ann's.
  // Her words are therefore also kept in a notification that she did not cause.
  const messageData = { ...eves, messageId, parentMessageId, parentMessageContent: "Call 0171" };
  notifications.insert({ communityId, recipientPersonId: bob, type: "message-public", messageData });
  getCollection("people-profiles").remove({ personId: ann, communityId });
  // Only the quote changes, to what the emptied message now holds; Eve's own text and name stay.
  expect(notifications.find({ communityId }).map((one) => one.messageData)).toEqual([
    { ...messageData, parentMessageContent: messages.findOne(parentMessageId)?.body },
  ]);
});

test("whoever has not read what somebody wrote who has left is told what others have answered", async () => {
  const { communityId, ann, bob, eve, inbox, write } = testForums();
  const messageData = {
    sendingPersonId: ann,
    sendingPersonName: "Ann",
    forumId: inbox,
    messageContent: "Hi",
  };
  const begin = () => {
    const messageId = write(ann, "Dinner?", { forumId: inbox, recipientsIds: [bob, eve] });
    getCollection("notifications").insert({
      communityId,
      recipientPersonId: bob,
      type: "message-private",
      messageData: { ...messageData, messageId },
    });
    return messageId;
  };
  // Two conversations that begin alike: Bob never opens the first, while he reads the second after
  // Eve's answer.
  const [answered, read] = [begin(), begin()];
  const answer = write(eve, "Yes", { parentId: answered });
  write(ann, "Good", { parentId: answered });
  statuses.updateReadCount({ personId: eve, messageId: read, communityId });
  write(eve, "No", { parentId: read });
  statuses.updateReadCount({ personId: bob, messageId: read, communityId });
  await pass();
  takeTold(communityId);
  // While Ann leaves, `Date.now` runs 20 seconds ahead, so that the lines above are no longer
  // fresh. The clock is put back at once, or it would distort the times further down.
  const later = vi.spyOn(Date, "now").mockReturnValue(Date.now() + 20_000);
  getCollection("people-profiles").remove({ personId: ann, communityId });
  later.mockRestore();
  const campaigns = getCollection("communication-campaigns").find({ communityId, status: "queued" });
  // Ann's opening is emptied and her "Good" had no answer and is gone, so Eve's "Yes" is the one
  // line left for Bob to hear of. The second conversation adds nothing, as he has read it.
  expect(campaigns.map(({ notificationData }) => notificationData?.messageId)).toEqual([answer]);
  expect(takeTold(communityId)).toEqual([userOf(bob)]);
  expect(messages.findOne(answered)?.unreadCountFor(bob)).toBe(1);

  await new Promise((resolve) => setTimeout(resolve, 2));
  // The conversation goes on below an emptied first message, and Bob is told as usual.
  write(eve, "At eight, then", { parentId: read });
  await pass();
  expect(takeTold(communityId)).toEqual([userOf(bob)]);
});

test("what was written leaves the notifications with the message", () => {
  const { communityId, ann, bob, plaza, write } = testForums();
  const notifications = getCollection("notifications");
  const notify = (messageId: string, read: boolean) =>
    notifications.insert({
      communityId,
      read,
      recipientPersonId: bob,
      type: "message-public",
      messageData: {
        messageId,
        sendingPersonId: ann,
        sendingPersonName: "Ann",
        forumId: plaza,
        messageContent: "Rude",
      },
    });
  const topic = write(ann, "Rude", { forumId: plaza });
  const reply = write(ann, "Ruder", { parentId: topic });
  const other = write(ann, "Kind", { forumId: plaza });
  notify(topic, true);
  notify(reply, false);
  const kept = notify(other, false);
  // The reply goes with its topic, and the notifications of both go too, whether read or not.
  messages.remove({ _id: topic, communityId });
  expect(notifications.find({ communityId }).map(({ _id }) => _id)).toEqual([kept]);
  // Three came, one of those that went was still new.
  const { unreadNotificationsCount } =
    getCollection("people-profiles").findOne({ personId: bob, communityId }) ?? {};
  // Each insert added one, even that of the notification stored as read, so 3 less the unread one
  // that went makes 2.
  expect(unreadNotificationsCount).toBe(2);
});

test("where the first news of a private conversation goes, the app tells of the next", async () => {
  const { communityId, ann, bob, inbox, write } = testForums();
  const note = write(ann, "Lunch?", { forumId: inbox, recipientsIds: [bob] });
  // Bob has seen the opening, so both lines that follow are news to him.
  statuses.updateReadCount({ personId: bob, messageId: note, communityId });
  await new Promise((resolve) => setTimeout(resolve, 2));
  const [mistaken, next] = ["At one", "At noon"].map((line) => write(ann, line, { parentId: note }));
  getCollection("notifications").insert({
    communityId,
    recipientPersonId: bob,
    // At the bell, not in the inbox.
    read: true,
    type: "message-private",
    messageData: {
      messageId: mistaken,
      sendingPersonId: ann,
      sendingPersonName: "Ann",
      forumId: inbox,
      messageContent: "At one",
    },
  });
  const campaigns = getCollection("communication-campaigns");
  // Drops the notice of the opening message, so that what is queued afterwards comes from the
  // removal.
  campaigns.remove({ communityId, status: "queued" });
  const later = vi.spyOn(Date, "now").mockReturnValue(Date.now() + 20_000);
  messages.remove({ _id: mistaken, communityId });
  later.mockRestore();
  const told = campaigns.find({ communityId, status: "queued" }).fetch();
  // His notification went with the mistaken line, so the next unread one takes its place, through
  // the app alone and by no other way.
  expect(told).toMatchObject([{ modalities: ["notification"], notificationData: { messageId: next } }]);
});
