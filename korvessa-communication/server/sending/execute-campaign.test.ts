/*
 * Sends campaigns the whole way, from creation to the mail, push message or notification that
 * comes out, and checks what the records say afterwards. A test fills the store through the shared
 * audience, tells the shared SMTP server what to object to, and calls work() to start a scheduler
 * and a job worker. From then on everything runs in the background, so tests poll the store and
 * the received mails until the expected state appears. To get past a delay they rewrite the
 * waiting job instead of sitting it out. Both the store and the server's objections are set afresh
 * before each test.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { jobHandlers } from "korvessa-platform/jobs/handlers";
import { outbox } from "korvessa-platform/jobs/outbox";
import { Worker } from "korvessa-platform/jobs/worker";
import { randomId } from "korvessa-platform/random";
import { testStore } from "korvessa-platform/store/testing";
import "korvessa-collections/collections";
import "korvessa-communication/server";
import { runScheduler } from "korvessa-communication/server/run-scheduler";
import {
  CONNECTIONS,
  isUsedUp,
  judgeMailError,
  sendMail,
} from "korvessa-communication/server/services/mail-service";
import { type PushMessage, usePushService } from "korvessa-communication/server/services/push-service";
import { CampaignScheduler } from "korvessa-communication/src/campaign-scheduler";
import { TestAudience } from "korvessa-communication/testing/audience";
import createSystemCampaign from "korvessa-communication/utilities/create-system-campaign";
import createUserCampaign from "korvessa-communication/utilities/create-user-campaign";
import { afterAll, afterEach, beforeEach, expect, onTestFinished, test, vi } from "vitest";

/**
 * Hoisted code runs before the static imports are evaluated, so the settings are already there for
 * modules that read them while loading. For the same reason the server class has to be imported
 * dynamically in here. The server must be started before the settings are written, because they
 * contain its address.
 */
const smtp = await vi.hoisted(async () => {
  const { SmtpServer } = await import("korvessa-communication/testing/smtp-server");
  const server = await SmtpServer.start();
  const mail = { server: server.address, from: "hello@korvessa.example" };
  globalThis.korvessaSettings = {
    mail,
    public: { appHost: "https://app.example", adminHost: "https://admin.example", forceSSL: true },
  };
  return server;
});
afterAll(() => smtp.close());

const campaigns = getCollection("communication-campaigns");
const runs = getCollection("communication-campaignRuns");
const logs = getCollection("communication-campaignRunLogs");
const jobs = getCollection("jobs");

let audience: TestAudience;

beforeEach(() => {
  // The store comes first, so that the audience built below belongs to it. Many queries here, such
  // as the one for jobs with the status "waiting", name no campaign or reader; they count on
  // finding nothing from an earlier test.
  testStore();
  // Emptied in place, because the server goes on using the same array. The two objection hooks on
  // the next line go back to accepting everything; a complaint is not reset here, so a test that
  // sets one has to clear it itself.
  smtp.mails.length = 0;
  Object.assign(smtp, { objectTo: () => undefined, objectToText: () => undefined });
  vi.spyOn(console, "error").mockReturnValue(undefined);
  audience = new TestAudience();
});
afterEach(() => usePushService(undefined));

/** Does what a server does with campaigns until the test ends. */
function work(): void {
  const worker = new Worker(jobs, jobHandlers);
  const stopScheduler = runScheduler();
  worker.start();
  // Registered from within the running test, so it also happens when an expectation fails. The
  // scheduler is stopped before the worker, so that it starts nothing new while the worker winds
  // down, and the awaited stop keeps the worker from reaching into the next test.
  onTestFinished(async () => {
    stopScheduler();
    await worker.stop();
  });
}

/**
 * Looks every 5 ms and, if the status has not come by the timeout, fails with the last mismatch. A
 * status that is passed through quickly can be missed between two looks, so this suits states in
 * which a campaign stays.
 */
const becomes = (id: string | null, status: string, timeout = 5000) =>
  vi.waitFor(() => expect(campaigns.findOne(id)?.status).toBe(status), { timeout, interval: 5 });

/** One with a time is completed by the next look at what is due. */
const isCompletedInTime = (id: string | null) =>
  vi.waitFor(() => {
    // The scheduler is asked again at every look, since the sending may still be under way at the
    // first one. A single call before the wait could come too early, and the status would then
    // stay as it was.
    CampaignScheduler.worker();
    expect(campaigns.findOne(id)?.status).toBe("completed");
  });

/**
 * The given fields are spread last and replace whole values: a test that passes longFormContent
 * has to give both subject and content. With { status: "queued" } the result is no template but a
 * campaign that is sent itself. The short form has no subject, and the tests for bulletin and push
 * expect the name, "News", in its place.
 */
const template = (fields: object = {}): string =>
  campaigns.insert({
    communityId: audience.communityId,
    name: "News",
    status: "template",
    modalities: ["email"],
    contentLayoutId: randomId(),
    longFormContent: { subject: "News of {{ community_name }}", content: "<mj-text>Hello</mj-text>" },
    shortFormContent: { content: "There is <b>news</b> at {{ community_name }}" },
    ...fields,
  });

const logOf = (profileId: string) => logs.findOne({ profileId });

/** Tells somebody of a private message, and answers by which campaign. */
async function tellOf(messageId: string, userId: string, modalities = ["email", "notification"]) {
  // Waits for completion before it returns, so callers can read mails, logs and notifications
  // straight away. It needs work() to have been called; otherwise nothing takes up the campaign
  // and the wait runs out.
  const id = createSystemCampaign({
    communityId: audience.communityId,
    systemCampaignName: "Private Message Notification",
    modalities,
    audienceList: [userId],
    notificationData: { messageId, type: "message-private" },
  });
  await becomes(id, "completed");
  return id;
}

test("a message to a member comes by mail with their own link, which no record keeps", async () => {
  const { communityId } = audience;
  const [ann, bob] = [audience.addReader("Ann"), audience.addReader("Bob")];
  // Hooks and validation are skipped, so a handful of fields is enough and the telling is left to
  // tellOf(). The body contains a bare "<" and a placeholder in braces, to show that a member's
  // words are treated as text.
  const messageId = getCollection("messages").insert(
    {
      communityId,
      authorId: ann.personId,
      isPrivate: true,
      forumId: randomId(),
      body: "<p>1 < 2 {{ app_auth_url }}</p><p>Agreed?</p>",
    },
    { noHooks: true, validate: false },
  );
  work();
  const id = await tellOf(messageId, bob.userId);

  const [mail, ...others] = smtp.mails;
  expect(others).toEqual([]);
  expect(mail).toMatchObject({ to: bob.address, from: "hello@korvessa.example" });
  expect(mail?.source).toMatch(/^Subject: New private message from Ann Test\r$/m);
  expect(mail?.source).toMatch(/^From: "?Spring & Fair"? <hello@korvessa.example>\r$/m);
  // The placeholder from the body arrives as it was typed, while "<" is escaped. Were the body
  // rendered like a template, the braces would be replaced by a value meant for the reader's own
  // mail.
  expect(mail?.text).toContain("private message: 1 &lt; 2 {{ app_auth_url }}<br/>Agreed?</p>");
  // The link in the mail carries a token that signs the reader in. The log keeps the same link
  // without host and token, and the search through the serialized log and campaign makes sure that
  // the token is not in any other field either.
  const link = /href="(https:\/\/spring\.example\/inbox\/[^"]*)"/.exec(mail?.text ?? "")?.[1] ?? "";
  expect(link).toContain(`/inbox/${messageId}?authToken=`);
  const log = logOf(bob.profileId);
  expect(log).toMatchObject({ emailSent: true, notificationSent: true, emailAddress: bob.address });
  expect(log?.sentEmailContent?.content).toContain(`href="/inbox/${messageId}"`);
  expect(JSON.stringify([log, campaigns.findOne(id)])).not.toContain("authToken");
  expect(getCollection("notifications").findOne({ recipientPersonId: bob.personId })).toMatchObject({
    type: "message-private",
    navigationUrl: `/inbox/${messageId}`,
    messageData: { sendingPersonName: "Ann Test", messageId },
    campaignData: { campaignRunLogId: log?._id },
  });
  expect(runs.findOne({ campaignId: id })).toMatchObject({
    total: 1,
    sent: 1,
    completedAt: expect.any(Date),
  });

  // Only who wants no mails finds at the bell what is told by mail alone.
  const una = audience.addReader("Una", { communicationPreferences: { email: { disableAll: true } } });
  // Both are told by mail alone. Bob gets his second mail and no second notification; Una, who has
  // switched mails off, gets a notification and no mail. That leaves two mails to Bob, and one
  // notification each, Bob's being from the first campaign.
  for (const { userId } of [una, bob]) await tellOf(messageId, userId, ["email"]);
  expect(smtp.mails.map(({ to }) => to)).toEqual([bob.address, bob.address]);
  const told = getCollection("notifications").find({}, { sort: { createdAt: 1 } });
  expect(told.map(({ recipientPersonId }) => recipientPersonId)).toEqual([bob.personId, una.personId]);
});

test("nobody gets what they do not want, and everybody what they have asked for", async () => {
  const { communityId } = audience;
  const off = { disableAll: true };
  const unwilling = audience.addReader("Una", { communicationPreferences: { email: off, bulletin: off } });
  const willing = audience.addReader("Will");
  const stranger = randomId();
  work();
  // One unwilling reader, one named twice and an id that belongs to nobody: a single mail may come
  // of these four entries. The template asks for everyone and "Other" is a reader too, so the one
  // mail also shows that an explicit list takes precedence over that flag.
  const audienceList = [unwilling.userId, willing.userId, willing.userId, stranger];
  const campaignTemplateId = template({ modalities: ["email", "bulletin"], everyone: true });
  audience.addReader("Other");
  await becomes(createUserCampaign({ communityId, campaignTemplateId, audienceList }), "completed");
  expect(smtp.mails.map(({ to }) => to)).toEqual([willing.address]);
  expect(logOf(unwilling.profileId)).toMatchObject({ emailDisabled: true, bulletinDisabled: true });
  expect(logOf(willing.profileId)).toMatchObject({
    bulletinSent: true,
    sentBulletinContent: { subject: "News", summary: "There is news at Spring & Fair" },
  });
  expect(getCollection("notifications").findOne({ recipientPersonId: willing.personId })).toMatchObject({
    campaignData: { icon: "fas fa-thumbtack" },
  });
  // Una has switched off all mails, yet a sign-in link is something she has just asked for, so
  // this system campaign reaches her all the same.
  const name = "Send App Signin Link";
  const asked = createSystemCampaign({
    communityId,
    systemCampaignName: name,
    audienceList: [unwilling.userId],
  });
  await becomes(asked, "completed");
  expect(smtp.mails.at(-1)?.to).toBe(unwilling.address);
  expect(campaigns.findOne(campaignTemplateId)?.status).toBe("template");
});

test("a refused mail is noted, one that has to wait is sent later, under the same id", async () => {
  const { communityId } = audience;
  const [gone, busy, lost] = ["Gone", "Busy", "Lost"].map((name) => audience.addReader(name));
  // Destructured array elements may be undefined to the type checker; the throw narrows all three
  // for the rest of the test.
  if (!gone || !busy || !lost) throw new Error("Three readers were asked for");
  let tries = 0;
  // "Gone" is refused as a recipient at every attempt. "Busy" is put off after the text, and just
  // once: the counter goes up only for that address, so the first try gives 1 and a 451, the
  // second gives 2 and is accepted. "Lost" meets no objection.
  smtp.objectTo = (to) => (to === gone.address ? "550 nobody here" : undefined);
  smtp.objectToText = (to) => (to === busy.address && ++tries === 1 ? "451 later" : undefined);
  // Only Date is faked. Timeouts stay real, because the worker, the connections to the mail server
  // and the polling all depend on them.
  vi.useFakeTimers({ toFake: ["Date"] });
  onTestFinished(() => void vi.useRealTimers());
  work();
  const campaignTemplateId = template();
  const audienceList = [gone, busy, lost].map(({ userId }) => userId);
  const id = createUserCampaign({ communityId, campaignTemplateId, audienceList });
  // The job also waits before it has begun.
  await vi.waitFor(() => {
    expect(smtp.mails.map(({ to }) => to)).toEqual([lost.address]);
    expect(jobs.find({ status: "waiting" }).count()).toBe(1);
  });
  // A time at the very start of the epoch is long past, so the job is due at the worker's next
  // look and the test need not sit out the real delay.
  jobs.update({ status: "waiting" }, { $set: { after: new Date(0) } });
  await becomes(id, "completed");
  // Exactly one mail for each of the two: the second attempt does not repeat what "Lost" already
  // has. The message id is made from the reader's log entry, which stays the same across attempts,
  // so a mail tried twice can be recognised as one.
  expect(smtp.countByRecipient()).toEqual(new Map([lost, busy].map(({ address }) => [address, 1])));
  expect(smtp.mails[1]?.id).toBe(`<${logOf(busy.profileId)?._id}@korvessa.example>`);
  expect(logOf(gone.profileId)).toMatchObject({
    emailFailed: true,
    emailFailErrors: expect.stringContaining("550"),
    completedAt: expect.any(Date),
  });
});

/**
 * The start has to lie in the past when the tests run, so that the scheduler finds the campaign
 * due at its next look.
 */
const ONCE = { repeats: "None", startDate: new Date("2026-01-05T09:00Z") };

test.each([
  ["sent at once", undefined],
  ["with a time", ONCE],
])(
  "while no mail gets out a campaign %s waits; given up, it goes on with the rest",
  async (_kind, schedule) => {
    const { communityId } = audience;
    const [first, second] = [audience.addReader("First"), audience.addReader("Second")];
    smtp.complaint = "550 you are not welcome";
    // The beforeEach leaves this field alone, so without the reset a failing expectation would
    // leave the server refusing mails in the tests that follow.
    onTestFinished(() => void (smtp.complaint = undefined));
    work();
    const audienceList = [first.userId, second.userId];
    const campaignTemplateId = template();
    const id = createUserCampaign({ communityId, campaignTemplateId, audienceList, schedule }) ?? "";
    CampaignScheduler.worker();
    const waiting = () => jobs.findOne({ status: "waiting" });
    await vi.waitFor(() => expect(waiting()?.data).toMatchObject({ campaignId: id, attempt: 1 }));
    expect(campaigns.findOne(id)?.status).toBe("sending");
    expect(console.error).toHaveBeenCalledWith(expect.stringContaining("No mail"), expect.any(Error));
    // Jumps to the last attempts instead of living through them: the next failure at this count
    // makes the job give up, and the campaign fails with the server's answer as its reason. The
    // scheduler's look after that must not revive it.
    jobs.update({ status: "waiting" }, { $set: { "data.attempt": 11, after: new Date(0) } });
    await becomes(id, "failed");
    expect(campaigns.findOne(id)?.failure).toContain("you are not welcome");
    CampaignScheduler.worker();
    expect(campaigns.findOne(id)?.status).toBe("failed");

    smtp.complaint = undefined;
    // The first reader is marked as served by hand, as if the mail had got out before the trouble.
    // The resumed run therefore sends one mail, to the second reader, and still counts 2 of 2. It
    // is the same run that goes on: the list holds one entry, with resumedAt set.
    logs.findOne({ profileId: first.profileId })?.setComplete({ emailSent: true });
    CampaignScheduler.createExecutionJob(communityId, id);
    await isCompletedInTime(id);
    expect(smtp.mails.map(({ to }) => to)).toEqual([second.address]);
    expect(runs.find({ campaignId: id }).fetch()).toMatchObject([
      { total: 2, sent: 2, resumedAt: expect.any(Date) },
    ]);
    expect(campaigns.findOne(id)?.failure).toBeUndefined();
  },
);

test.each(["objectTo", "objectToText"] as const)(
  "when the account has sent enough for a day (%s) the others wait, longer than for a server that is away",
  async (point) => {
    const readers = [audience.addReader("First"), audience.addReader("Second")];
    // The same answer is given either to the recipient or after the text, depending on the case,
    // and has to be understood as a limit of the account at both points. It must not be held
    // against the reader, so no log may say emailFailed.
    smtp[point] = () => "550 5.4.5 Daily user sending quota exceeded";
    work();
    const audienceList = readers.map(({ userId }) => userId);
    const { communityId } = audience;
    const id = createUserCampaign({ communityId, campaignTemplateId: template(), audienceList }) ?? "";
    const waits = (attempt: number) =>
      vi.waitFor(() => expect(jobs.findOne({ status: "waiting" })?.data).toMatchObject({ attempt }));
    const tryAgain = (attempt: number) =>
      jobs.update({ status: "waiting" }, { $set: { "data.attempt": attempt, after: new Date(0) } });
    await waits(1);
    // At this count a server that is away would be given up, as in the test before. With a used-up
    // quota the job comes back waiting, with attempt 10, and the campaign is not failed.
    tryAgain(11);
    await waits(10);
    expect(logs.find({ emailFailed: true }).count()).toBe(0);

    // Here the age of the run matters as well: 4 * 86,400,000 ms puts its start four days back,
    // and now the same attempt count ends in failure. Started again once the server accepts mails,
    // the campaign still reaches both readers, once each.
    runs.update({ campaignId: id }, { $set: { ranAt: new Date(Date.now() - 4 * 86_400_000) } });
    tryAgain(11);
    await becomes(id, "failed");
    smtp[point] = () => undefined;
    CampaignScheduler.createExecutionJob(communityId, id);
    await isCompletedInTime(id);
    expect(smtp.countByRecipient()).toEqual(new Map(readers.map(({ address }) => [address, 1])));
  },
);

test.each([
  ["a limit", "550 Daily limit has been exceeded"],
  ["a limit", "550 5.4.5 Daily user sending limit exceeded"],
  ["a limit", "554 5.2.0 Submission.Exception: the sender's submission quota was exceeded"],
  ["a limit", "450-Requested mail action not taken: mailbox unavailable\r\n450 Mail send limit exceeded."],
  ["a limit", "550 Domain fair.example has exceeded the max emails per hour (500/500 (100%)) allowed"],
  ["a limit", "554 5.7.1 <ann@readers.example>: Recipient address rejected: Quota exceeded"],
  ["a limit", "454 Throttling failure: Maximum sending rate exceeded."],
  ["a limit", "550 5.4.6 Unusual sending activity detected. Please try after sometime"],
  ["a limit", "550 You have reached your hourly maximum of messages"],
  ["the sender", "553 5.7.1 <hello@korvessa.example>: Sender address rejected: not owned by user fair"],
  ["the sender", "554 5.2.252 SendAsDenied; fair@fair.example not allowed to send as hello@korvessa.example"],
  ["the sender", "550-Requested action not taken: mailbox unavailable\r\n550 Sender address is not allowed."],
  ["the sender", "553 Relaying disallowed as hello@korvessa.example"],
  ["the sender", "550 5.7.0 From address is not one of your addresses"],
  ["the sender", "551 5.7.1 Not authorised to send from this header address"],
  ["the sender", "554 Message rejected: Email address is not verified. These failed: hello@korvessa.example"],
  ["the reader", "550 5.1.1 <ann@readers.example>: Recipient address rejected: User unknown in relay table"],
  [
    "the reader",
    "550-5.1.1 The email account that you tried to reach does not exist.\r\n550 5.1.1 Try again",
  ],
  ["the reader", "550 5.1.10 RESOLVER.ADR.RecipientNotFound; not found by SMTP address lookup"],
  ["the reader", "550 Requested action not taken: mailbox unavailable"],
  ["the reader", "550 <quota@relay.example>: no such user at mx1.relay.example"],
  ["the reader", "552 5.2.2 The email account that you tried to reach is over quota"],
  ["the reader", "552 Requested mail action aborted: exceeded storage allocation"],
  ["the reader for now", "450 4.2.1 The user is receiving mail too quickly, over the limit"],
  ["the reader for now", "450 4.7.1 <ann@readers.example>: Recipient address rejected: Greylisted"],
])("a mail server speaks of %s: %s", async (subject, answer) => {
  // The status code alone does not settle the matter: 550 occurs for a limit, for the sender and
  // for the reader. "Mailbox unavailable" means the reader when it stands alone, but not when a
  // second line speaks of the sender's address or of a send limit. Likewise "quota" within an
  // address, or a mailbox that is over quota, is no limit of the account.
  smtp.objectTo = () => answer;
  const mail = { id: randomId(), subject: "News", html: "<p>News</p>", text: "News" };
  const to = { name: "Ann", address: "ann@readers.example" };
  const error: unknown = await sendMail({ ...mail, sender: { name: "Fair" }, to }).catch((reason) => reason);
  // Limits and sender trouble are not in the map and fall through to "unavailable", since they
  // would hit any other reader too. Only for a limit must isUsedUp() be true as well. So "450 Mail
  // send limit exceeded" gives unavailable and true, a greylisted recipient later and false.
  const kind = { "the reader": "refused", "the reader for now": "later" }[subject] ?? "unavailable";
  expect([judgeMailError(error), isUsedUp(error)]).toEqual([kind, subject === "a limit"]);
});

test("whoever the mail server never takes a mail for keeps it from nobody else", async () => {
  const { communityId } = audience;
  const readers = audience.addReaders(40);
  // Eight of the forty are refused at every attempt, and they stand at the head of the list, where
  // they could hold up the 32 behind them.
  const [outside, inside] = [readers.slice(0, 8), readers.slice(8)];
  const refused = new Set(outside.map(({ address }) => address));
  smtp.objectTo = (to) => (refused.has(to) ? "550 5.7.54 SMTP; Unable to relay recipient" : undefined);
  work();
  const audienceList = readers.map(({ userId }) => userId);
  createUserCampaign({ communityId, campaignTemplateId: template(), audienceList });
  await vi.waitFor(
    () => {
      // Done anew at every look: the job becomes due at once, and its count goes back to 0, so it
      // is not given up however many attempts it takes. The comparison asks for exactly one mail
      // per remaining reader, so repeated attempts must not send anything twice.
      jobs.update({ status: "waiting" }, { $set: { "data.attempt": 0, after: new Date(0) } });
      expect(smtp.countByRecipient()).toEqual(new Map(inside.map(({ address }) => [address, 1])));
    },
    { timeout: 20_000 },
  );
});

test("a mail server that takes fewer connections gets the mails by those that it takes", async () => {
  const { communityId } = audience;
  const readers = audience.addReaders(40);
  // The refused readers stand for refused connections. There is one fewer of them than
  // CONNECTIONS, which leaves one connection that works; were the number 5, 4 readers would be
  // refused and 36 would have to be served through what is left, within the first attempt.
  const [refused, taken] = [readers.slice(0, CONNECTIONS - 1), readers.slice(CONNECTIONS - 1)];
  const tooMany = new Set(refused.map(({ address }) => address));
  smtp.objectTo = (to) => (tooMany.has(to) ? "450 4.3.2 Too many concurrent connections" : undefined);
  work();
  const audienceList = readers.map(({ userId }) => userId);
  const id = createUserCampaign({ communityId, campaignTemplateId: template(), audienceList });
  // So the first attempt has ended.
  await vi.waitFor(() => expect(campaigns.findOne(id)?.failure).toContain("Too many"), { timeout: 5000 });
  expect(smtp.countByRecipient()).toEqual(new Map(taken.map(({ address }) => [address, 1])));
});

test("a campaign with a time that was paused on its way goes on with those who are left", async () => {
  const { communityId } = audience;
  const readers = [audience.addReader("First"), audience.addReader("Second")];
  const audienceList = readers.map(({ userId }) => userId);
  smtp.objectTo = (to) => (to === readers[1]?.address ? "451 later" : undefined);
  work();
  const campaignTemplateId = template();
  const id = createUserCampaign({ communityId, campaignTemplateId, audienceList, schedule: ONCE }) ?? "";
  CampaignScheduler.worker();
  // The job also waits before it has begun.
  await vi.waitFor(() => {
    expect(runs.findOne({ campaignId: id })).toMatchObject({ total: 2, sent: 1 });
    expect(jobs.find({ status: "waiting" }).count()).toBe(1);
  });
  // Paused while the job waits, and then the job is made due, so that it wakes up to a paused
  // campaign. It has to end without sending; the wait for hasIncompleteJob() makes sure of that
  // before the campaign is queued again, or the old job might take part in what follows.
  campaigns.update(id, { $set: { status: "paused" } });
  jobs.update({ status: "waiting" }, { $set: { after: new Date(0) } });
  await vi.waitFor(() => expect(campaigns.findOne(id)?.hasIncompleteJob()).toBe(false));

  smtp.objectTo = () => undefined;
  campaigns.update(id, { $set: { status: "queued" } });
  CampaignScheduler.worker();
  await isCompletedInTime(id);
  // Compared as a list, so it shows that the first reader gets no second mail when the campaign
  // goes on.
  expect(smtp.mails.map(({ to }) => to)).toEqual(readers.map(({ address }) => address));
});

test("a campaign that is removed on its way reaches nobody else", async () => {
  const { communityId } = audience;
  // They are looked after fifty at a time.
  const readers = Array.from({ length: 100 }, (_, index) => audience.addReader(`Reader ${index}`));
  const audienceList = readers.map(({ userId }) => userId);
  // The first recipient already triggers the removal, in the middle of the first fifty; later
  // calls find nothing to remove. The void turns the result into undefined, which means no
  // objection, so the mails under way are accepted. Fifty arrive and the other fifty readers are
  // not reached.
  smtp.objectTo = () => void campaigns.remove({ communityId, status: "sending" });
  work();
  const id = createUserCampaign({ communityId, campaignTemplateId: template(), audienceList });
  await vi.waitFor(
    () => {
      expect(campaigns.findOne(id)).toBeUndefined();
      // A job in one of these three states could still send something. The mails are counted only
      // when there is none left.
      expect(jobs.find({ status: { $in: ["ready", "waiting", "running"] } }).count()).toBe(0);
    },
    { timeout: 60_000 },
  );
  expect(smtp.mails).toHaveLength(50);
});

test.each([
  [
    { fromName: "The Fair", fromEmail: "fair@fair.example", replyToEmail: "team@fair.example" },
    ["The Fair <fair@fair.example>", "team@fair.example"],
  ],
  [
    { fromName: "The Fair", fromEmail: "no-reply@localhost", replyToEmail: "no-reply@app.example" },
    ["The Fair <hello@korvessa.example>", undefined],
  ],
])("mails come from whom the event names, and answers go there: %j", async (sender, expected) => {
  const { communityId } = audience;
  const { userId } = audience.addReader("Ann");
  // In the second case neither address is usable: one is at localhost, the other at the app's own
  // host. The mail then shows the configured sender address under the event's name, and has no
  // Reply-To at all.
  getCollection("communities").table.update({ _id: communityId }, { $set: sender });
  work();
  const audienceList = [userId];
  await becomes(
    createUserCampaign({ communityId, campaignTemplateId: template(), audienceList }),
    "completed",
  );
  const [mail] = smtp.mails;
  const head = (name: string) => new RegExp(`^${name}: (.*)\r$`, "m").exec(mail?.source ?? "")?.[1];
  expect([head("From")?.replaceAll('"', ""), head("Reply-To")]).toEqual(expected);
  // This is the sender given to the server in the SMTP dialogue, not the From header. It stays the
  // configured one even where the header names the event's address.
  expect(mail?.from).toBe("hello@korvessa.example");
});

test("of a message that is removed while others are told of it they keep nothing", async () => {
  const { communityId } = audience;
  const [ann, bob] = [audience.addReader("Ann"), audience.addReader("Bob")];
  const written = { communityId, authorId: ann.personId, isPrivate: true, forumId: randomId(), body: "Oops" };
  const messages = getCollection("messages");
  const messageId = messages.insert(written, { noHooks: true, validate: false });
  // The mail is on its way; by then the notification is there.
  smtp.objectToText = () => void messages.table.remove({ _id: messageId });
  work();
  await tellOf(messageId, bob.userId);
  expect(getCollection("notifications").find({}).count()).toBe(0);
  expect(getCollection("people-profiles").findOne(bob.profileId)?.unreadNotificationsCount).toBe(0);
  expect(logOf(bob.profileId)).toMatchObject({ emailSent: true, notificationSent: true });
  expect(JSON.stringify(logOf(bob.profileId))).not.toContain("Oops");
});

test.each([
  ["the message, which begins a conversation", false, false, false],
  ["the answer in the inbox", true, false, false],
  ["only what stands beside the answer on a private meeting's board", true, true, true],
])("a mail had to wait, and its reader has seen %s", async (_, isAnswer, isOnBoard, isNews) => {
  const { communityId } = audience;
  const [ann, bob, eve] = [audience.addReader("Ann"), audience.addReader("Bob"), audience.addReader("Eve")];
  const forumId = randomId();
  if (isOnBoard)
    getCollection("messages-forums").table.insert({ _id: forumId, communityId, meetingId: randomId() });
  const write = (fields: object): string => {
    const written = { communityId, authorId: ann.personId, isPrivate: true, forumId, createdAt: new Date() };
    return getCollection("messages").insert({ ...written, ...fields }, { noHooks: true, validate: false });
  };
  // The reader's mark, further down, is always set on this first message. Without an answer it is
  // the very message being told of. In the inbox, having seen the conversation covers the answer
  // too, so Bob gets no mail. On a meeting's board it says nothing about the answer, so he does.
  // Eve has seen nothing and gets one in all three cases.
  const postId = write({});
  const messageId = isAnswer ? write({ postId, parentId: postId }) : postId;
  smtp.objectTo = () => "451 later";
  work();
  const id = createSystemCampaign({
    communityId,
    systemCampaignName: "Private Message Notification",
    modalities: ["email"],
    audienceList: [bob.userId, eve.userId],
    notificationData: { messageId, type: "message-private" },
  });
  // The job also waits before it has begun.
  await vi.waitFor(() => {
    // Both logs have been started, so the first attempt got as far as both readers before Bob's
    // mark is set. Otherwise he might be left out from the beginning, and the second look at him
    // would go untested.
    expect(logs.find({ started: true }).count()).toBe(2);
    expect(jobs.find({ status: "waiting" }).count()).toBe(1);
  });
  const read = { _id: randomId(), communityId, personId: bob.personId, updatedAt: new Date() };
  getCollection("messages-statuses").table.insert({ ...read, messageId: postId });
  smtp.objectTo = () => undefined;
  jobs.update({ status: "waiting" }, { $set: { after: new Date(0) } });
  await becomes(id, "completed");
  const told = isNews ? [bob.address, eve.address] : [eve.address];
  expect(smtp.mails.map(({ to }) => to).toSorted()).toEqual(told);
});

const memberships = getCollection("meetings-memberships");
/**
 * The memberships below are stored under the person's id as their own _id, which is why these
 * helpers can find them by person alone.
 */
const takeOff = (personId: string) => memberships.table.remove({ _id: personId });
const decline = (personId: string) => memberships.table.update({ _id: personId }, { $set: { rolesIds: [] } });
/**
 * Takes no person: it moves the start of whatever meetings there are to the present, and the test
 * has just one.
 */
const begin = () => getCollection("meetings").table.update({}, { $set: { startsAt: new Date() } });

test.each([
  ["is taken off a private meeting", "Private Meeting Changed", "meeting-private-changed", takeOff, "Bob"],
  ["would come to it alone", "Private Meeting Reminder", "meeting-private-reminder", decline, "Ann"],
  ["would come too late", "Public Meeting Reminder", "meeting-reminder", begin, "Ann"],
] as const)(
  "whoever %s when the mail server takes the news at last does not get them",
  async (_, name, type, change, changed) => {
    const { communityId } = audience;
    const [ann, bob] = [audience.addReader("Ann"), audience.addReader("Bob")];
    const [meetingId, attendee] = [randomId(), randomId()];
    const isPrivate = type !== "meeting-reminder";
    // 600,000 ms are ten minutes, so at the first attempt a reminder still comes in time, and Ann
    // gets hers.
    const startsAt = new Date(Date.now() + 600_000);
    getCollection("meetings").table.insert({
      _id: meetingId,
      communityId,
      name: "Coffee",
      isPrivate,
      startsAt,
    });
    getCollection("meetings-roles").table.insert({ _id: attendee, communityId, key: "attendee" });
    for (const { personId } of [ann, bob])
      memberships.table.insert({ _id: personId, meetingId, communityId, personId, rolesIds: [attendee] });
    smtp.objectToText = (to) => (to === bob.address ? "451 later" : undefined);
    work();
    const id = createSystemCampaign({
      communityId,
      systemCampaignName: `${name} Notification`,
      modalities: ["email"],
      audienceList: [ann.userId, bob.userId],
      notificationData: { meetingId, type },
    });
    await vi.waitFor(() => {
      expect(smtp.mails.map(({ to }) => to)).toEqual([ann.address]);
      expect(jobs.find({ status: "waiting" }).count()).toBe(1);
    });
    smtp.objectToText = () => undefined;
    // Changed between Bob's two attempts. Either he is off the meeting himself, or Ann has lost
    // her role and he would be there alone, or the meeting has begun. In each case the campaign
    // completes without a mail to him, so the reason for the news is looked at again before a late
    // mail goes out.
    change((changed === "Bob" ? bob : ann).personId);
    jobs.update({ status: "waiting" }, { $set: { after: new Date(0) } });
    await becomes(id, "completed");
    expect(smtp.mails.map(({ to }) => to)).toEqual([ann.address]);
  },
);

test("a saved filter chooses the readers, by any of its conditions where one is enough", async () => {
  const { communityId } = audience;
  // Eve matches neither condition and shows that the filter leaves somebody out. Had both
  // conditions to hold, nobody would be chosen, since no first name equals "Ann" and "Bob" at
  // once.
  const [ann, bob] = ["Ann", "Bob", "Eve"].map((name) => audience.addReader(name));
  const called = (value: string) => ({ field: "firstName", fieldKey: "firstName", value, comparator: "$eq" });
  const filterId = getCollection("filters").insert({
    communityId,
    name: "Friends",
    disjunctive: true,
    searchBy: [called("Ann"), called("Bob")],
  });
  work();
  const id = template({ status: "queued", filterId });
  await becomes(id, "completed");
  // Sorted, because the order in which mails arrive is not part of what is promised.
  expect(smtp.mails.map(({ to }) => to).toSorted()).toEqual([ann?.address, bob?.address]);
});

test("what leads to the event's own pages and pictures names its host in a mail", async () => {
  const { communityId } = audience;
  const { userId } = audience.addReader("Ann");
  // Three kinds of address: a path on the event's own site, one that names another host without a
  // scheme, and a picture. The paths get the event's host, not the general app host from the
  // settings; the one with a host is left as it is.
  const content = `<mj-text><a href="/agenda">Agenda</a> <a href="//other.example/a">Other</a></mj-text><mj-image src="/uploads/a" />`;
  work();
  const campaignTemplateId = template({ longFormContent: { subject: "News", content } });
  await becomes(createUserCampaign({ communityId, campaignTemplateId, audienceList: [userId] }), "completed");
  const addresses = [...(smtp.mails[0]?.text ?? "").matchAll(/ (?:href|src)="([^"]*)"/g)].map(([, to]) => to);
  expect(addresses).toEqual([
    "https://spring.example/agenda",
    "//other.example/a",
    "https://spring.example/uploads/a",
  ]);
});

test("readers of the same text are reached on their phones by one message", async () => {
  const { communityId } = audience;
  const sent: PushMessage[] = [];
  usePushService({
    // push() returns the new length of the array, so the first message gets the id "push 1", which
    // the run has to keep as its reference.
    send: (message) => Promise.resolve(`push ${sent.push(message)}`),
    describeDevice: () => Promise.resolve({}),
  });
  getCollection("native-apps-build-metadata").table.insert({
    _id: randomId(),
    communityId,
    pushNotifications: { appId: "app", apiKey: "key" },
  });
  const route = { type: "CUSTOM_URL", customUrl: "https://news.example" };
  const campaignTemplateId = template({
    modalities: ["push"],
    notificationData: { type: "user-route", route },
  });
  // Ann has no phone. The loop starts one further on: index 0 gives Bob "phone 0" under playerIds,
  // index 1 gives Eve "phone 1" under eventPlayerIds. Both kinds have to end up in the same
  // message, and Ann's log must not claim a push.
  const people = ["Ann", "Bob", "Eve"].map((name) => audience.addReader(name));
  // The last one has signed in for this event alone.
  for (const [index, field] of ["playerIds", "eventPlayerIds"].entries())
    getCollection("people-profiles").table.update(
      { _id: people[index + 1]?.profileId },
      { $set: { [field]: [`phone ${index}`] } },
    );
  work();
  const id = createUserCampaign({ communityId, campaignTemplateId, sendToEveryone: true });
  await becomes(id, "completed");
  // One message for both phones, as the text does not differ between readers. The markup of the
  // short form is gone and the community's name is filled in. toEqual treats an undefined field
  // like an absent one, so scope and imageUrl may be either.
  expect(sent).toEqual([
    {
      app: { appId: "app", apiKey: "key" },
      playerIds: ["phone 0", "phone 1"],
      subject: "News",
      content: "There is news at Spring & Fair",
      url: "https://news.example",
      // The app would look for that page among its own.
      scope: undefined,
      imageUrl: undefined,
      key: expect.any(String),
    },
  ]);
  expect(people.map(({ profileId }) => logOf(profileId)?.pushSent)).toEqual([undefined, true, true]);
  expect(runs.findOne({ campaignId: id })?.externalReferences?.pushNotificationIds).toEqual(["push 1"]);
});

test("the address that somebody had hears that they sign in with another one", async () => {
  const { communityId } = audience;
  const { userId } = audience.addReader("Ann");
  outbox.start();
  onTestFinished(() => outbox.stop());
  // The address is handed over explicitly, because the account itself has a different one by now
  // and the notice must not go there. add() is told not to wait for the delivery, hence the
  // polling below. The outbox does this by itself, without the worker and scheduler of work().
  outbox.add("ADDRESS_NOTICE", { userId, communityId, address: "old@readers.example" }, { isAwaited: false });
  await vi.waitFor(() => expect(smtp.mails).toHaveLength(1));
  const [mail] = smtp.mails;
  expect(mail?.to).toBe("old@readers.example");
  expect(mail?.text).toContain(
    "sign in to Spring &amp; Fair was changed, and old@readers.example is no longer it",
  );
});
