/*
 * Follows a profile through its life: how it begins before and after a launch, what is renamed
 * along with it, how it is hidden, checked in and removed, and what goes or stays when it does.
 * Most tests start from testAccount(), which gives two open events of one account and a join()
 * that finds or makes user, person and profile by mail address. Joining both events with the same
 * address yields one person with two profiles, and many expectations rest on the difference
 * between what belongs to the person and what belongs to one event.
 */
import { findSessionUser, startSession } from "korvessa-platform/accounts/login-tokens";
import { getCollection } from "korvessa-platform/collection/registry";
import { randomId } from "korvessa-platform/random";
import { at, testEvent } from "korvessa-collections/collections/meetings/testing/event";
import AnonymousPerson from "korvessa-collections/models/people/anonymous/person";
import AnonymousProfile from "korvessa-collections/models/people/anonymous/profile";
import { decryptAes } from "korvessa-vendor/crypto";
import { expect, test, vi } from "vitest";

const communities = getCollection("communities");
const users = getCollection("users");
const people = getCollection("people");
const profiles = getCollection("people-profiles");
const messages = getCollection("messages");

/**
 * For documents that only set the scene: they may be incomplete and should set nothing else in
 * motion.
 */
const noHooks = { noHooks: true, validate: false };

/** An event that is open, and another one of the same account. */
function testAccount() {
  const { communityId: fair } = testEvent();
  vi.spyOn(console, "log").mockReturnValue(undefined);
  communities.update(fair, { $set: { hasLaunched: true } }, noHooks);
  const accountId = communities.findOne(fair)?.accountId ?? "";
  const summit = communities.insert({ accountId, name: "Summit", hasLaunched: true }, noHooks);
  // Uses the first event unless told otherwise. A second call with the same address and account
  // finds the person who is already there.
  const join = (email: string, communityId = fair, fields: object = {}) =>
    users.findOrCreatePersonProfile({ email, accountId, communityId }, { ...fields });
  return { accountId, fair, summit, join };
}

// Three beginnings: nothing given, so that visibility comes from the community and both channels
// are off; own wishes given, of which only the missing push is filled in; and an administrator,
// who is exempt.
test.each([
  [
    {},
    {
      isVisible: true,
      communicationPreferences: { email: { disableAll: true }, push: { disableAll: true } },
    },
  ],
  [
    { isVisible: false, communicationPreferences: { email: { disableAll: false } } },
    {
      isVisible: false,
      communicationPreferences: { email: { disableAll: false }, push: { disableAll: true } },
    },
  ],
  [
    { isAdmin: true, isVisible: true },
    { firstVisibleAt: expect.any(Date), communicationPreferences: { email: {} } },
  ],
])("%# before an event opens, nobody but its makers hears of it", (membership, begins) => {
  const { fair, accountId } = testAccount();
  const closed = { hasLaunched: false, peopleProfileDefaults: { isVisible: true } };
  communities.update(fair, { $set: closed }, noHooks);
  const personId = people.insert({ accountId, userId: randomId() });
  const id = profiles.insert({ personId, communityId: fair, membership });
  expect(profiles.findOne(id)?.membership).toMatchObject(begins);
  const isAdmin = "isAdmin" in membership;
  // toMatchObject accepts additional keys, so "email: {}" above would also pass with disableAll
  // set. This pins the value: undefined for the administrator, true where nothing was given, false
  // where false was given.
  expect(profiles.findOne(id)?.membership?.communicationPreferences?.email?.disableAll).toBe(
    isAdmin ? undefined : !("communicationPreferences" in membership),
  );
  // The first case is visible as well, but has no such date while the event is closed; the
  // administrator has one at once.
  expect(Boolean(profiles.findOne(id)?.membership?.firstVisibleAt)).toBe(isAdmin);

  // Writes false for both channels, also where the administrator had no value.
  profiles.enableCommunicationsForAll(fair);
  expect(profiles.findOne(id)?.membership?.communicationPreferences).toMatchObject({
    email: { disableAll: false },
    push: { disableAll: false },
  });
});

test("a member finds what is for everybody, is known by their new name, and leaves one event without leaving the other", () => {
  const { fair, summit, join } = testAccount();
  const meetings = getCollection("meetings");
  // Made before anybody joins, so the membership expected below can only come from joining.
  const opening = meetings.insert({
    communityId: fair,
    name: "Opening",
    startsAt: at(1, "09:00"),
    mandatory: true,
  });
  const campaigns = getCollection("communication-campaigns");
  const _templateId = campaigns.insert(
    {
      communityId: fair,
      name: "Hello",
      status: "template",
      modalities: ["email"],
      contentLayoutId: randomId(),
    },
    noHooks,
  );
  // The template goes in as if it were a field of the profile; it shows up again as a queued
  // campaign whose audience is this one user.
  const {
    personId,
    profileId = "",
    userId,
  } = join("ada@example.org", fair, { firstName: "Ada", _templateId });
  const bob = join("bob@example.org", fair, { firstName: "Bob" });
  join("ada@example.org", summit, { firstName: "Ada" });

  expect(meetings.findOne(opening)?.getMembershipFor({ personId })).toBeDefined();
  expect(campaigns.findOne({ name: "Hello", status: "queued" })?.audienceList).toEqual([userId]);
  expect(communities.findOne(fair)).toMatchObject({ needsToBeCounted: true });

  const write = (communityId: string, authorId: string): string =>
    messages.insert({ communityId, authorId, body: "Hi", _author: { firstName: "Ada" } }, noHooks);
  // All three messages name Ada as their author, even Bob's. A renaming that went by the old name
  // instead of the author's id would therefore show.
  const [here, there, others] = [write(fair, personId), write(summit, personId), write(fair, bob.personId)];
  const toHer = { communityId: fair, recipientsIds: [personId], isPrivate: true };
  const received = messages.insert({ ...toHer, authorId: bob.personId, body: "Lunch?" }, noHooks);
  // One update, two effects: the new name spreads to the person and to her messages in this event,
  // and the registration makes her visible. Summit's message keeps "Ada", as her profile there has
  // not changed.
  profiles.update(profileId, { $set: { firstName: "Adele", "membership.firstRegisteredAt": new Date() } });
  expect(people.findOne(personId)?.firstName).toBe("Adele");
  expect([here, there, others].map((id) => messages.findOne(id)?._author?.firstName)).toEqual([
    "Adele",
    "Ada",
    "Ada",
  ]);
  expect(messages.findOne(here)?._searchCache).toMatchObject([{ value: "hi adele" }]);
  // She is the recipient here, not the author, and is still found by her new name.
  expect(messages.findOne(received)?._searchCache).toMatchObject([{ value: "lunch? adele" }]);
  const shown = profiles.findOne(profileId)?.membership;
  expect(shown).toMatchObject({ isVisible: true, firstVisibleAt: expect.any(Date) });
  // Hiding by hand has to outlast another registration, and the date of first being visible is not
  // moved by it.
  profiles.update(profileId, { $set: { "membership.isVisible": false } });
  profiles.update(profileId, { $set: { "membership.firstRegisteredAt": new Date() } });
  expect(profiles.findOne(profileId)?.membership).toMatchObject({
    isVisible: false,
    firstVisibleAt: shown?.firstVisibleAt,
  });

  const communityId = fair;
  getCollection("meetings-wantToMeet").insert(
    { communityId, requesterId: bob.personId, requesteeId: personId },
    noHooks,
  );
  getCollection("leads").insert(
    { communityId, personId, organizationId: randomId(), type: "ACTIVE" },
    noHooks,
  );
  getCollection("notifications").insert({ communityId, recipientPersonId: personId, type: "lead" });
  getCollection("notes").insert({ communityId, personId, note: "Ask Bob" }, noHooks);
  const letters = getCollection("communication-campaignRunLogs");
  letters.insert({ communityId, profileId, emailAddress: "ada@example.org", emailSent: true }, noHooks);
  // Two profiles, but the notification belongs to Fair, so only that one counts it.
  expect(profiles.find({ personId }).map(({ unreadNotificationsCount }) => unreadNotificationsCount)).toEqual(
    [1, 0],
  );

  // Everything about her in this event goes, except the record that a letter was sent, which
  // merely loses the address.
  profiles.remove(profileId);
  for (const name of ["meetings-wantToMeet", "leads", "notifications", "notes"] as const)
    expect(getCollection(name).find({}).count(), name).toBe(0);
  expect(letters.findOne({ profileId })).toMatchObject({ emailSent: true });
  expect(letters.findOne({ profileId })).not.toHaveProperty("emailAddress");
  expect(
    getCollection("meetings-memberships")
      .find({})
      .map((each) => each.personId),
  ).toEqual([bob.personId]);
  // Her own message in Fair is gone. What she wrote in Summit, what Bob wrote, and what he sent
  // her remain.
  expect(messages.find({}).map(({ _id }) => _id)).toEqual([there, others, received]);
  expect(people.findOne(personId)).toBeDefined();

  // This takes the last profile, and with it the person and the user.
  profiles.remove({ personId });
  expect(people.findOne(personId)).toBeUndefined();
  expect(people.findOne(bob.personId)).toBeDefined();
  // Who comes back is somebody new.
  expect(users.findOne(userId)).toBeUndefined();
  expect(join("ada@example.org")).toMatchObject({ isNewUser: true, isNewProfile: true });
});

test("nobody is kept by the list of an account's events alone, unless they look after it", () => {
  const { accountId, fair, join } = testAccount();
  const container = communities.insert({ accountId, name: "All", type: "ACCOUNT_CONTAINER" }, noHooks);
  // Both join the container first and then the event, and differ only in that Bob administers the
  // container. Removing the event's profile leaves each with the container alone.
  const [member, organizer] = ["ada@example.org", "bob@example.org"].map((address) => {
    join(address, container, { membership: { isAdmin: address.startsWith("bob") } });
    const { userId, personId } = join(address);
    const { token } = startSession(userId, null);
    profiles.remove({ personId, communityId: fair });
    const isLeft = [users.findOne(userId), people.findOne(personId), findSessionUser(token)].map(Boolean);
    return [...isLeft, profiles.find({ personId }).count()];
  });
  // For the member the user, the person and the session are gone, and the zero shows that the
  // container's profile went too, though only Fair's was removed. The organizer keeps all of it.
  expect([member, organizer]).toEqual([
    [false, false, false, 0],
    [true, true, true, 1],
  ]);
});

test("who becomes an administrator gets every message again, and keeps what they then switch off", () => {
  const { join } = testAccount();
  const { profileId = "" } = join("ada@example.org");
  const preferences = () => profiles.findOne(profileId)?.membership?.communicationPreferences?.email;
  const off = { $set: { "membership.communicationPreferences.email.disableAll": true } };
  profiles.update(profileId, off);
  // Becoming an administrator clears the switch.
  profiles.update(profileId, { $set: { "membership.isAdmin": true } });
  expect(preferences()?.disableAll).toBeUndefined();
  profiles.update(profileId, off);
  // The same write again changes nothing about the role, so the switch she has just set stays.
  profiles.update(profileId, { $set: { "membership.isAdmin": true } });
  expect(preferences()).toEqual({ disableAll: true });
});

test("forms hide all but those who cannot be hidden", () => {
  const { fair, join } = testAccount();
  const membership = { isVisible: true };
  const ada = join("ada@example.org", fair, { membership: { ...membership, cannotBeHidden: true } });
  const bob = join("bob@example.org", fair, { membership });
  const shown = () => [ada, bob].map(({ profileId }) => profiles.findOne(profileId)?.membership?.isVisible);
  const _isHidden = true;
  // The wish to hide can come as a path or, as in the next update, inside a membership object;
  // neither may hide Ada.
  profiles.update(ada.profileId ?? "", { $set: { "membership._isHidden": _isHidden } });
  expect(shown()).toEqual([true, true]);
  profiles.update(ada.profileId ?? "", { $set: { membership: { _isHidden } } });
  // One write for many profiles has to treat them differently: Bob disappears, Ada stays.
  profiles.update({ communityId: fair }, { $set: { "membership._isHidden": _isHidden } }, { multi: true });
  expect(shown()).toEqual([true, false]);
});

test("a badge checks somebody in once; whoever has none is a visitor", () => {
  const { fair, summit, accountId, join } = testAccount();
  const {
    userId,
    personId,
    profileId = "",
  } = join("ada@example.org", fair, {
    firstName: "Ada",
    membership: { externalId: "A-1" },
  });
  const staff = join("bob@example.org").personId;
  const fairRecord = { _id: fair, accountId };
  // The badge carries the user's id.
  expect(profiles.getDataByQrCode(userId, fairRecord)).toMatchObject({
    isSuccess: true,
    user: { _id: userId },
    person: { _id: personId },
    profile: { _id: profileId },
  });
  // She has no profile in Summit, so the same badge does not succeed there.
  expect(profiles.getDataByQrCode(userId, { ...fairRecord, _id: summit }).isSuccess).toBe(false);

  const scan = { communityId: fair, personId, interactionPersonId: staff };
  // The second scan is later than the noted one: it answers false and leaves the first helper in
  // place.
  expect([profiles.checkIn(scan), profiles.checkIn({ ...scan, interactionPersonId: null })]).toEqual([
    true,
    false,
  ]);
  expect(profiles.findOne(profileId)?.membership).toMatchObject({
    checkedInEventAt: expect.any(Date),
    checkedInEventByPersonId: staff,
  });
  // A check-in needs an existing profile and throws instead of making one.
  expect(() => profiles.checkIn({ ...scan, communityId: summit })).toThrow(
    `Person profile not existent (communityId=${summit}, personId=${personId})`,
  );

  for (const nobody of [{}, { personId: undefined }, { personId: null }]) {
    expect(profiles.findOrAnonymous(nobody)).toBeInstanceOf(AnonymousProfile);
    expect(people.findOrAnonymous(nobody)).toBeInstanceOf(AnonymousPerson);
  }
  expect(profiles.findOrAnonymous({ personId })).toMatchObject({ _id: profileId });
  expect(profiles.findOneByExternalId("A-1", fair)?._id).toBe(profileId);
  // No number given means nobody found, although Bob's profile has no number either.
  expect(profiles.findOneByExternalId(undefined, fair)).toBeUndefined();
});

test("an outside service reads who somebody is with the community's key, and without one gets nothing", () => {
  const { fair: communityId, join } = testAccount();
  const { personId } = join("ada@example.org", communityId, { firstName: "Ada", lastName: "Lee" });
  // The event has no key yet, and the answer is null instead of readable data.
  expect(profiles.findEncryptedPIIData({ personId, communityId })).toBeNull();
  communities.update(communityId, { $set: { tokenEncryptionKey: "shared" } }, { noHooks: true });
  const data = profiles.findEncryptedPIIData({ personId, communityId });
  // Each value is encrypted on its own and then made fit for an address, so reading it goes the
  // other way round: decode first, then decrypt.
  expect(
    Object.fromEntries(
      Object.entries(data ?? {}).map(([name, text]) => [
        name,
        decryptAes(decodeURIComponent(text), "shared"),
      ]),
    ),
  ).toEqual({ firstName: "Ada", lastName: "Lee", fullName: "Ada Lee", email: "ada@example.org" });
});

test("the profile that was changed last gives the others of the account what they have in common", async () => {
  const { fair, summit, accountId, join } = testAccount();
  for (const communityId of [fair, summit])
    getCollection("profiles-attributes").insert(
      {
        communityId,
        collectionName: "people-profiles",
        name: "town",
        type: "String",
        isSynchronizable: true,
      },
      noHooks,
    );
  const [older, newer] = [join("ada@example.org", fair), join("ada@example.org", summit)];
  // Has a single profile, so there is nothing to receive from elsewhere.
  const alone = join("bob@example.org");
  // noHooks keeps the town from being copied right away, which is left to the call below. The date
  // lies a second ahead so that this profile is clearly the newest, even if both were made within
  // the same millisecond.
  profiles.update(
    newer.profileId ?? "",
    { $set: { town: "Rome", updatedAt: new Date(Date.now() + 1000) } },
    noHooks,
  );
  await profiles.forceUpdateProfilesMultipleEvents({ accountId });
  expect(profiles.findOne(older.profileId)).toMatchObject({ town: "Rome" });
  expect(profiles.findOne(alone.profileId)).not.toHaveProperty("town");
  // An empty account id is refused by a rejected promise.
  await expect(profiles.forceUpdateProfilesMultipleEvents({ accountId: "" })).rejects.toThrow("accountId");
});

test("nobody has two profiles in one event, and who was removed can come back", () => {
  const { fair, summit, accountId } = testAccount();
  const personId = people.insert({ accountId, userId: randomId() });
  const id = profiles.insert({ personId, communityId: fair, firstName: "Ann" });
  // The first profile is still active, so this is a real duplicate and throws.
  expect(() => profiles.insert({ personId, communityId: fair, firstName: "Ann" })).toThrow("personId");
  expect(profiles.insert({ personId, communityId: summit })).not.toBe(id);
  // Only marks the profile as removed; the document stays and can be found by its id.
  profiles.update(id, { $set: { removedAt: new Date() } }, { communityId: fair });
  expect(profiles.findOne(id)?.removedAt).toBeDefined();
  // The same insert that threw above now succeeds: it revives the marked profile under its old id,
  // with the new first name.
  expect(profiles.insert({ personId, communityId: fair, firstName: "Anna" })).toBe(id);
  expect(profiles.findOne(id)).toMatchObject({ firstName: "Anna", personId });
  expect(profiles.findOne(id)?.removedAt).toBeUndefined();
});
