/*
 * Tests the methods on people by calling them as connected members of a test event, with a small
 * HTTP server in place of the file service. The server's port must be known before the settings
 * are made, and the settings before the methods are imported. The event and its two members are
 * shared by the tests, so what one test stores is still there for the next.
 */
import { createServer } from "node:http";
import { afterAll, expect, test, vi } from "vitest";

/** Stands for the file service: it keeps what it is sent, unless it is told an address that it cannot read. */
const service = createServer((request, response) => {
  // The body may come in several pieces, and it is parsed as form data once it is complete.
  const chunks: Buffer[] = [];
  request.on("data", (chunk: Buffer) => chunks.push(chunk));
  request.on("end", () => {
    const url = new URLSearchParams(Buffer.concat(chunks).toString()).get("url") ?? "";
    // The name is percent-encoded on purpose: the photo test expects it to be stored as "my
    // face.png".
    const stored = {
      url: "https://files.example/abc",
      filename: "my%20face.png",
      type: "image/png",
      size: 5,
    };
    response.end(JSON.stringify(url.includes("broken") ? { error: "unreadable" } : stored));
  });
});
/**
 * Port 0 lets the system choose a free one, which can be read once the server listens.
 */
const port = await new Promise<number>((resolve) =>
  service.listen(0, "127.0.0.1", () => resolve(Object(service.address()).port)),
);
globalThis.korvessaSettings = {
  public: { filepickerKey: "key", addresses: { fileStore: `http://127.0.0.1:${port}` } },
};

// These imports are dynamic because static ones are carried out before the rest of the module,
// when the settings above would not exist yet.
await import("imports/api/methods");
const { TestEvent } = await import("korvessa-api/utils/testing/event");
const { getCollection } = await import("korvessa-platform/collection/registry");
const { COLLECTIONS_NAMES } = await import("korvessa-utilities/constants/collections-names");
const { default: generateUserName } = await import("korvessa-utilities/lib/accounts/generate-user-name");

const event = await TestEvent.start();
afterAll(async () => {
  await event.stop();
  service.close();
});

const { COMMUNITIES, IMAGES, LABELS, PEOPLE, PEOPLE_PROFILES, PROFILES_ATTRIBUTES, USERS } =
  COLLECTIONS_NAMES;
const { accountId, communityId } = event;
const { member, otherMember } = event.people;
const collectionName = PEOPLE_PROFILES;

/**
 * Reads the profile anew at each call, so a result kept earlier can be compared with the present
 * state. Without an argument it is the member's.
 */
const profileOf = ({ personId } = member) =>
  getCollection(PEOPLE_PROFILES).table.find({ selector: { personId, communityId } })[0];
/**
 * The selector names the person, not the profile, although most of the changes end up in the
 * profile.
 */
const update = (changes: object, { personId } = member) => ({
  selector: { _id: personId },
  changes,
  communityId,
});

test("members write what is theirs to say; rights, credits and seats stay as they are", async () => {
  const attribute = { collectionName, communityId, type: "String" };
  event.store(PROFILES_ATTRIBUTES, { ...attribute, name: "hobby", isEditable: true });
  event.store(PROFILES_ATTRIBUTES, { ...attribute, name: "badge", isEditable: false });
  event.store(PROFILES_ATTRIBUTES, {
    ...attribute,
    type: "Labels",
    labelSetId: "openOpenOpen23456",
    isEditable: true,
  });
  // These two labels belong to the set that an editable attribute names; the next two belong to a
  // set that no attribute here names.
  const [open, chosen] = [1, 2].map(() =>
    event.store(LABELS, { communityId, labelSetId: "openOpenOpen23456" }),
  );
  const [speaker, vip] = [1, 2].map(() =>
    event.store(LABELS, { communityId, labelSetId: "fixedFixed2345678" }),
  );
  const profiles = getCollection(PEOPLE_PROFILES).table;
  const membership = { cannotBeHidden: true, isVisible: true, externalId: "x1" };
  // The profile starts with one label of each set, so the test can show which is replaced and
  // which stays.
  profiles.update({ personId: member.personId }, { $set: { membership, labelsIds: [open, speaker] } });

  const client = await event.connect("member");
  const profile = {
    firstName: "Ada",
    hobby: "chess",
    badge: "gold",
    labelsIds: [chosen, vip],
    points: 900,
    ceuCredits: 5,
    rolesIds: ["adminAdmin2345678"],
    roles: [{ name: "admin" }],
    staffOrganizationId: event.organizationId,
    membership: {
      isAdmin: true,
      isVisible: false,
      communicationPreferences: { all: { "lead-note": false } },
    },
  };
  // The call succeeds as a whole although parts of it are not taken over, so the checks below must
  // look at the profile itself.
  expect(await client.call("person.update", update({ profile }))).toMatchObject({ result: 1 });
  const after = profileOf();
  // From [open, speaker] and the wish for [chosen, vip] comes [speaker, chosen]: in the open set
  // the new choice replaces the old one, while in the fixed set speaker stays and vip is not
  // added.
  expect(after).toMatchObject({
    firstName: "Ada",
    hobby: "chess",
    labelsIds: [speaker, chosen],
    membership: { isVisible: true, externalId: "x1" },
  });
  expect(after?.["rolesIds"]).not.toContain("adminAdmin2345678");
  for (const name of ["badge", "ceuCredits", "staffOrganizationId"]) expect(after).not.toHaveProperty(name);
  // The points may be missing or zero; what matters is that the 900 sent did not arrive.
  expect(after?.["points"] ?? 0).toBe(0);
  expect(after).not.toHaveProperty("membership.isAdmin");

  const other = await event.connect("otherMember");
  // Another member is refused both with the person's id and with a condition in place of an id.
  // The comparison of the whole profile afterwards shows that neither attempt left a trace.
  for (const argument of [update({ profile }), { ...update({ profile }), selector: { _id: { $ne: "" } } }])
    expect(await other.call("person.update", argument)).toHaveProperty("error");
  expect(profileOf()).toEqual(after);
});

test("a photo is stored at the file service before the profile shows it; what fails leaves the old one", async () => {
  vi.spyOn(console, "error").mockReturnValue(undefined);
  const client = await event.connect("member");
  // Returns the picture from the profile rather than the answer, so the same check serves for
  // success and failure.
  const send = async (profilePhoto: string) => {
    await client.call("person.update", update({ profile: { profilePhoto } }));
    return profileOf()?.["picture"];
  };
  expect(await send("https://elsewhere.example/me.png")).toEqual({ url: "https://files.example/abc" });
  // An array must match in length too, so this also says that exactly one image was stored.
  expect(getCollection(IMAGES).table.find({ selector: {} })).toMatchObject([
    { communityId, filename: "my face.png", mimetype: "image/png" },
  ]);
  // The service answers this address with an error, and the picture from the first call has to
  // remain.
  expect(await send("https://elsewhere.example/broken")).toEqual({ url: "https://files.example/abc" });
});

test("an address changes where the event allows it, for the person's own user and nobody else's", async () => {
  const users = getCollection(USERS);
  // The addresses are sent as verified, but the one that is stored in the end must be unverified.
  const emails = (...addresses: string[]) => addresses.map((address) => ({ address, verified: true }));
  const present = { address: "ada@example.org", verified: false };
  users.table.update({ _id: member.userId }, { $set: { emails: [present], username: "old" } });
  users.table.update({ _id: otherMember.userId }, { $set: { emails: [{ address: "bob@example.org" }] } });
  const client = await event.connect("member");
  // Gives the reason of the refusal, or undefined when the call went through, since
  // Object(undefined) is an empty object.
  const send = async (given: object[], _id = member.userId) => {
    const answer = await client.call("person.update", update({ user: { _id, emails: given }, profile: {} }));
    return Object(answer["error"]).reason;
  };
  expect(await send(emails("new@example.org"))).toBe("E-mail change is not allowed to this event");
  getCollection(COMMUNITIES).table.update({ _id: communityId }, { $set: { isEmailChangeAllowed: true } });
  expect(await send(emails("Bob@example.org"))).toBe(
    "There already exists a user with the specified email address",
  );
  expect(users.findOne(member.userId)).toMatchObject({ emails: [present], username: "old" });
  // The other member's user id is sent along, yet the change has to land on the caller's own user.
  // The address is stored in lower case, and the user name is made from it.
  expect(await send(emails("New@example.org"), otherMember.userId)).toBeUndefined();
  expect(users.findOne(member.userId)).toMatchObject({
    emails: [{ address: "new@example.org", verified: false }],
    username: generateUserName("new@example.org", accountId),
  });
  expect(users.findOne(otherMember.userId)?.emails).toEqual([{ address: "bob@example.org" }]);
});

test("the first registration and sign-in are noted once, the last one each time", async () => {
  const client = await event.connect("otherMember");
  const membership = () => Object(profileOf(otherMember)?.["membership"]);
  await client.call("person.register", { communityId });
  const first = membership();
  expect(first).toMatchObject({ isVisible: true, firstVisibleAt: expect.any(Date) });
  // The person keeps a registration time of its own, apart from the one in the profile's
  // membership.
  const person = () => getCollection(PEOPLE).findOne(otherMember.personId)?.membership?.firstRegisteredAt;
  const registeredAt = person();
  // Times count in milliseconds, so without a pause two calls could get the same one and the
  // strict comparison below would fail.
  await new Promise((resolve) => setTimeout(resolve, 5));
  await client.call("person.register", { communityId });
  // A second registration moves the time in the profile on, while the person's time and the first
  // moment of being visible stay.
  expect(membership().firstRegisteredAt.getTime()).toBeGreaterThan(first.firstRegisteredAt.getTime());
  expect([membership().firstVisibleAt, person()]).toEqual([first.firstVisibleAt, registeredAt]);

  await client.call("person.firstSignedInAt", { communityId });
  const { firstSignedInAt } = membership();
  await new Promise((resolve) => setTimeout(resolve, 5));
  await client.call("person.firstSignedInAt", { communityId });
  expect(membership().firstSignedInAt).toEqual(firstSignedInAt);
  // After the second sign-in the last time must lie behind the first, which has not moved.
  expect(membership().lastSignedInAt.getTime()).toBeGreaterThan(firstSignedInAt.getTime());

  await client.call("person.trackNativeAppSignIn", { isIOS: true, isAndroid: false, communityId });
  expect(membership()).toHaveProperty("firstIOSLoginAt");
  expect(membership()).not.toHaveProperty("firstAndroidLoginAt");
  // This member belongs to another event and has no place in this community, so registering here
  // finds nothing.
  const foreign = await event.connect("memberElsewhere");
  expect(await foreign.call("person.register", { communityId })).toMatchObject({
    error: { error: "not-found" },
  });
});
