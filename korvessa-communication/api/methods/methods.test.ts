/*
 * Tries the communication methods through real client calls against one running event that all
 * tests share. Messages are not awaited: a test looks at the campaigns and jobs that a call leaves
 * in the store. Queued campaigns are cleared after each test, and within a test wherever the next
 * step needs an empty queue, because the helpers look at the whole queue or at its first entry.
 * Other documents, such as tokens or phone ids, are not cleared by these hooks.
 */
import { startSession } from "korvessa-platform/accounts/login-tokens";
import { getCollection } from "korvessa-platform/collection/registry";
import { randomId } from "korvessa-platform/random";
import { administersAllEventsOf, takesPartElsewhere } from "korvessa-api/utils/access/standing";
import { type Role, ROLES, TestEvent } from "korvessa-api/utils/testing/event";
import "korvessa-communication/api/methods";
import { setUpCommunication } from "korvessa-communication/server/setup/communication";
import { decryptAll } from "korvessa-utilities/common/secrets";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from "vitest";

const {
  COMMUNICATION_CAMPAIGNS,
  COMMUNITIES,
  NATIVE_APPS_BUILD_METADATA,
  PASSWORD_RESET_TOKENS,
  PEOPLE,
  PEOPLE_PROFILES,
  USERS,
} = COLLECTIONS_NAMES;

let event: TestEvent;

beforeAll(async () => {
  event = await TestEvent.start();
  event.change(COMMUNITIES, event.communityId, { name: "Fair", slug: "fair", domain: "fair.example" });
  for (const role of ROLES)
    event.change(USERS, event.people[role].userId, {
      emails: [{ address: `${role.toLowerCase()}@x.example` }],
    });
  setUpCommunication(event.communityId);
});
afterAll(() => event.stop());
beforeEach(() => void vi.spyOn(console, "error").mockReturnValue(undefined));
// Goes to the table directly. Templates have another status and stay.
afterEach(() => void getCollection(COMMUNICATION_CAMPAIGNS).table.remove({ status: "queued" }));

/**
 * Connects anew for each call, without signing in when the role is undefined. An error comes back
 * as the answer instead of being thrown, so undefined means that the method succeeded and returned
 * nothing.
 */
async function call(role: Role | undefined, method: string, argument: object): Promise<unknown> {
  const client = await event.connect(role);
  const { error, result } = await client.call(method, argument);
  return error ?? result;
}

const queued = () => getCollection(COMMUNICATION_CAMPAIGNS).find({ status: "queued" }).fetch();

/**
 * Reads the link from the first queued campaign, so the queue must hold no older one. It also
 * checks that the campaign goes to this user alone and that no token can be read in the stored
 * document; the link only appears once the user's own entry in userData is decrypted.
 */
const linkOf = (role: Role): string => {
  const [campaign] = queued();
  const { userId } = event.people[role];
  expect(campaign?.audienceList).toEqual([userId]);
  expect(JSON.stringify(campaign)).not.toContain("Token=");
  return String(decryptAll(Object(campaign?.userData)[userId]).magicSigninLink);
};

test("whoever takes part gets a link that signs them in; an administrator one to the administration", async () => {
  const { communityId } = event;
  await call(undefined, "communication/sendAppSigninLink", { email: "Member@x.example", communityId });
  expect(linkOf("member")).toMatch(
    /^http:\/\/fair\.example[^?]*\/\?authToken=[\w-]{20,}&openNativeApp=true$/,
  );
  const [link] = queued();
  expect(link?.name).toBe("Send App Signin Link");
  // Without this, linkOf would read the member's campaign again instead of the administrator's.
  getCollection(COMMUNICATION_CAMPAIGNS).table.remove({ status: "queued" });
  // The pattern below ends right after the token, so this link must not carry openNativeApp as the
  // one for the app does.
  await call(undefined, "communication/sendAdminSigninLink", { email: "administrator@x.example" });
  expect(linkOf("administrator")).toMatch(/\/\?authToken=[\w-]{20,}$/);
});

test("nobody's mailbox is filled by who asks for links again and again", async () => {
  const { communityId } = event;
  const client = await event.connect();
  // Collects each distinct pair of error and result. One entry at the end means that the caller
  // can't tell from the answer when messages stopped going out.
  const answers = new Set<string>();
  for (let round = 0; round < 10; round++)
    for (const method of ["communication/sendPasswordReset", "communication/sendAppSigninLink"]) {
      const { error, result } = await client.call(method, { email: "staff@x.example", communityId });
      answers.add(JSON.stringify([error, result]));
    }
  expect(answers.size).toBe(1);
  // Ten rounds with two methods make 20 requests, of which 5 lead to a message: the limit holds
  // for both methods together.
  expect(queued()).toHaveLength(5);
  // The afterEach hook leaves tokens alone, and the test of password resets below counts on
  // finding none.
  getCollection(PASSWORD_RESET_TOKENS).table.remove({});
});

test.each([
  [
    "communication/sendAppSigninLink",
    "nobody@x.example",
    "communication.sendPasswordReset.notFound",
    "Failed to find user by email and accountId.",
  ],
  [
    "communication/sendAdminSigninLink",
    "member@x.example",
    "communication.sendAdminSigninLink.notFound",
    "This user does not have permission to access this community.",
  ],
  [
    "communication/sendAdminSigninLink",
    undefined,
    "communication.sendAdminSigninLink.notFound",
    "Failed to find user by email and accountId.",
  ],
])("%s tells %s why there is no link", async (method, email, error, reason) => {
  const expected = { error, reason, details: [{ name: "email" }] };
  // A missing address is left out of the argument altogether, not sent as a key with undefined.
  expect(await call(undefined, method, { ...(email && { email }) })).toMatchObject(expected);
  expect(queued()).toEqual([]);
});

test("a new password can be chosen with the link from the mail, and nobody learns whose address is known", async () => {
  const method = "communication/sendPasswordReset";
  const tokens = getCollection(PASSWORD_RESET_TOKENS);
  // An unknown address gets the same empty answer as the known one below; only the store shows
  // that no campaign and no token was made.
  expect(await call(undefined, method, { email: "nobody@x.example" })).toBeUndefined();
  expect([queued().length, tokens.find({}).count()]).toEqual([0, 0]);
  expect(await call(undefined, method, { email: "member@x.example" })).toBeUndefined();
  const token = new URL(linkOf("member")).searchParams.get("resetPasswordToken");
  // Asks only whether the token holds and for whom; the password itself is not changed here.
  expect(await call(undefined, "users/resetPassword#validateToken", { token })).toEqual({
    exists: true,
    isValid: true,
    email: "member@x.example",
  });
});

test("only administrators send messages to others, and only to those of their event", async () => {
  const { communityId, people } = event;
  // Its status is "template", so queued() doesn't count it, though it serves as the source of
  // "News" and as the campaign to send now.
  const campaignTemplateId = event.store(COMMUNICATION_CAMPAIGNS, {
    communityId,
    name: "News",
    status: "template",
    modalities: ["email"],
    contentLayoutId: randomId(),
  });
  const message = {
    systemCampaignName: "Lead Notification",
    modalities: ["email"],
    audienceList: [people.member.userId],
  };
  const calls: [string, object][] = [
    ["communication/createCampaignFromTemplate", { campaignTemplateId, userIds: [people.member.userId] }],
    ["communication/sendAdminWelcomeMessage", { userId: people.member.userId, communityId }],
    ["communication/sendSystemMessage", message],
    ["communication/sendCampaignNow", { campaignId: campaignTemplateId }],
  ];
  for (const [method, argument] of calls) {
    // Four calls with four callers give 16 refusals; undefined stands for somebody who has not
    // signed in. Each call is then repeated by an administrator, which also shows that its
    // argument was sound and only the caller was refused.
    for (const role of [undefined, "member", "staff", "memberElsewhere"] as const)
      expect(await call(role, method, argument)).toMatchObject({ error: "permission-denied" });
    expect(await call("administrator", method, argument)).toBeUndefined();
  }
  // Three entries for four calls, in the order of the calls: sendCampaignNow queues no new
  // campaign but leaves a job, which is counted next.
  expect(queued().map(({ name, audienceList }) => [name, audienceList])).toEqual(
    ["News", "Administrator Welcome", "Lead Notification"].map((name) => [name, [people.member.userId]]),
  );
  expect(getCollection("jobs").find({ "data.campaignId": campaignTemplateId }).count()).toBe(1);
  // This administrator may call the method, so the refusal is "not-found" and not
  // "permission-denied": the campaign is looked for within their own community.
  const foreign = event.store(COMMUNICATION_CAMPAIGNS, { communityId: event.elsewhere.communityId });
  expect(await call("administrator", "communication/sendCampaignNow", { campaignId: foreign })).toMatchObject(
    {
      error: "not-found",
    },
  );
});

test("a campaign goes to chosen profiles, or to all that a search finds but the excluded ones", async () => {
  const { communityId, people } = event;
  const campaignTemplateId = event.store(COMMUNICATION_CAMPAIGNS, {
    communityId,
    name: "News",
    status: "template",
    modalities: ["email"],
    contentLayoutId: randomId(),
  });
  const { member, otherMember, staff, administrator, memberElsewhere } = people;
  // Gives the sorted audience of the campaign that the call queued, and empties the queue for the
  // next call. When nothing was queued it gives the answer instead, so an error can be seen. An
  // empty audience is still an array and comes back as [].
  const send = async (chosen: object) => {
    const answer = await call("administrator", "communication/createCampaignFromTemplate", {
      campaignTemplateId,
      ...chosen,
    });
    const audience = queued()[0]?.audienceList?.toSorted();
    getCollection(COMMUNICATION_CAMPAIGNS).table.remove({ status: "queued" });
    return audience ?? answer;
  };
  const users = (...given: (typeof member)[]) => given.map(({ userId }) => userId).toSorted();
  // One profile of this community and one of another, to show that foreign profiles drop out.
  const ids = [member, memberElsewhere].map(({ profileId }) => profileId);
  expect(await send({ peopleProfilesIds: ids })).toEqual(users(member));
  expect(await send({ userIds: [] })).toEqual([]);
  // Everybody in the community but member; memberElsewhere would not be found even without the
  // exclusion.
  expect(await send({ mode: "total", excludedPeopleProfilesIds: ids })).toEqual(
    users(otherMember, staff, administrator),
  );
  // Neither a mode nor a list: the method must fail rather than pick an audience by itself.
  expect(await send({})).toMatchObject({ error: expect.anything() });
});

test("a phone gets the messages of who has signed in on it last", async () => {
  vi.spyOn(console, "log").mockReturnValue(undefined);
  const playerId = "phone";
  const register = (role: Role) => call(role, "communication/setPlayerId", { playerId });
  const phonesOf = (role: Role) => getCollection(PEOPLE_PROFILES).findOne(event.profileOf(role))?.playerIds;
  const asked = () => getCollection("jobs").find({ type: "GET_DEVICE_INFO" }).count();
  await register("member");
  // Until the community has settings for push notifications, the phone is neither stored nor asked
  // about.
  expect([phonesOf("member"), asked()]).toEqual([undefined, 0]);
  event.store(NATIVE_APPS_BUILD_METADATA, {
    communityId: event.communityId,
    pushNotifications: { appId: "app", apiKey: "key" },
  });
  await register("member");
  await register("member");
  // Registering the same phone twice leaves one id and one job.
  expect([phonesOf("member"), asked()]).toEqual([[playerId], 1]);
  await register("otherMember");
  // The phone moves: the first member's list is left empty, and the new owner brings a second job.
  expect([phonesOf("member"), phonesOf("otherMember"), asked()]).toEqual([[], [playerId], 2]);

  // This session is bound to the event, so the phone is kept in eventPlayerIds and not in
  // playerIds. Taking it from otherMember must work across the two fields, and line by line the
  // test then goes the other way too.
  const { token } = startSession(event.people.member.userId, null, event.communityId);
  const client = await event.connect();
  await client.call("login", { resume: token });
  await client.call("communication/setPlayerId", { playerId });
  const ofEventAlone = () =>
    getCollection(PEOPLE_PROFILES).findOne(event.profileOf("member"))?.eventPlayerIds;
  expect([phonesOf("member"), phonesOf("otherMember"), ofEventAlone()]).toEqual([[], [], [playerId]]);
  await register("otherMember");
  expect([phonesOf("otherMember"), ofEventAlone()]).toEqual([[playerId], []]);

  await client.call("communication/setPlayerId", { playerId });
  // Puts another device in playerIds, so that the logout below can be seen to clear only the field
  // that belongs to this session.
  event.change(PEOPLE_PROFILES, event.profileOf("member"), { playerIds: ["tablet"] });
  // Without a connection a phone signs out later, on a new one.
  client.close();
  // The same token is resumed on a fresh connection that never registered the phone, so the logout
  // has to find it through the session.
  const later = await event.connect();
  await later.call("login", { resume: token });
  await later.call("logout");
  expect([phonesOf("member"), ofEventAlone()]).toEqual([["tablet"], []]);
});

test("who is in one of an account's events gets a link and push messages on the site that lists them, and stands in no list there", async () => {
  vi.spyOn(console, "log").mockReturnValue(undefined);
  const { accountId, people } = event;
  const { personId } = event.addPerson({});
  // The search may give nothing as far as the types know; expect.fail stops the test there and
  // leaves userId certain below.
  const { userId } = getCollection(PEOPLE).findOne(personId) ?? expect.fail();
  event.change(USERS, userId, { emails: [{ address: "imported@x.example" }] });
  // A community of the type that lists the account's events. Nobody is given a profile in it here;
  // the profiles checked below come from the calls themselves.
  const list = event.store(COMMUNITIES, { accountId, type: "ACCOUNT_CONTAINER", name: "All", domain: "all" });
  setUpCommunication(list);
  event.store(NATIVE_APPS_BUILD_METADATA, {
    communityId: list,
    pushNotifications: { appId: "app", apiKey: "key" },
  });
  await call(undefined, "communication/sendPasswordReset", {
    email: "imported@x.example",
    communityId: list,
  });
  expect(queued()).toMatchObject([{ communityId: list, audienceList: [userId] }]);
  await call("staff", "communication/setPlayerId", { playerId: "tablet", communityId: list });
  const profiles = getCollection(PEOPLE_PROFILES).find({ communityId: list }).fetch();
  // What a profile made on the way must look like: not visible in lists, yet with a date of first
  // registration.
  const membership = { isVisible: false, firstRegisteredAt: expect.any(Date) };
  expect(profiles).toMatchObject([
    { personId, membership },
    { personId: people.staff.personId, membership, playerIds: ["tablet"] },
  ]);
  // It is no event of theirs: who administers all others still looks after them.
  expect(administersAllEventsOf(people.administrator.personId, personId)).toBe(true);
  // The profile on the listing site does not count as taking part in another event.
  expect(takesPartElsewhere(personId, event.communityId)).toBe(false);
  // The same profile with administrator rights does count: the event's administrator no longer
  // administers everything this person belongs to.
  event.change(PEOPLE_PROFILES, profiles[0]?._id ?? "", { "membership.isAdmin": true });
  expect(administersAllEventsOf(people.administrator.personId, personId)).toBe(false);
});
