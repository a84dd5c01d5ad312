/*
 * Runs the person methods against a test event through connected clients, then compares what the
 * tables hold. A small HTTP server takes the place of the file service, and its address has to be
 * in the settings before the modules load. The tests share one event and its people, so data
 * stored by one is still there for the next, and their order matters.
 */
import { createServer } from "node:http";
import { afterAll, expect, test, vi } from "vitest";

/** Stands for the file service: it keeps what it is sent, unless it is told an address that it cannot read. */
const service = createServer((request, response) => {
  const chunks: Buffer[] = [];
  request.on("data", (chunk: Buffer) => chunks.push(chunk));
  request.on("end", () => {
    // The address arrives as the form field url. One that contains "broken" gets an answer with an
    // error and no file, which is how a test brings about a failed upload.
    const url = new URLSearchParams(Buffer.concat(chunks).toString()).get("url") ?? "";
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
 * Port 0 lets the system choose a free one, which is known once the server listens. Object() is
 * there for the type, since address() may also give a string or null.
 */
const port = await new Promise<number>((resolve) =>
  service.listen(0, "127.0.0.1", () => resolve(Object(service.address()).port)),
);
// Static imports would run ahead of this assignment; the dynamic ones below find the settings in
// place.
globalThis.korvessaSettings = {
  public: { filepickerKey: "key", addresses: { fileStore: `http://127.0.0.1:${port}` } },
};

// Nothing is taken from this module and the next; they are loaded for what loading them sets up.
await import("imports/api/methods");
await import("korvessa-communication/server/sending/address-notice");
const { setPassword } = await import("korvessa-platform/accounts/users");
const { TestEvent } = await import("korvessa-api/utils/testing/event");
const { getCollection } = await import("korvessa-platform/collection/registry");
const { randomId } = await import("korvessa-platform/random");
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
 * Reads the stored document straight from the table, for the member unless another person is
 * given.
 */
const profileOf = ({ personId } = member) =>
  getCollection(PEOPLE_PROFILES).table.find({ selector: { personId, communityId } })[0];
const update = (changes: object, { personId } = member) => ({
  selector: { _id: personId },
  changes,
  communityId,
});

test("members write what is theirs to say; rights, credits and seats stay as they are", async () => {
  const attribute = { collectionName, communityId, type: "String" };
  event.store(PROFILES_ATTRIBUTES, { ...attribute, name: "hobby", isEditable: true });
  event.store(PROFILES_ATTRIBUTES, { ...attribute, name: "badge", isEditable: false });
  // This attribute opens the label set openOpenOpen23456 to members. The test stores none for
  // fixedFixed2345678, so the labels of that set are not theirs to choose.
  event.store(PROFILES_ATTRIBUTES, {
    ...attribute,
    type: "Labels",
    labelSetId: "openOpenOpen23456",
    isEditable: true,
  });
  const [open, chosen] = [1, 2].map(() =>
    event.store(LABELS, { communityId, labelSetId: "openOpenOpen23456" }),
  );
  const [speaker, vip] = [1, 2].map(() =>
    event.store(LABELS, { communityId, labelSetId: "fixedFixed2345678" }),
  );
  const profiles = getCollection(PEOPLE_PROFILES).table;
  const membership = { cannotBeHidden: true, isVisible: true, externalId: "x1" };
  // The profile starts with one label from each set, so that the call has one to replace and one
  // that it must leave.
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
  // Fields that are not the member's to write are dropped, not refused: the call succeeds and
  // counts one changed profile.
  expect(await client.call("person.update", update({ profile }))).toMatchObject({ result: 1 });
  const after = profileOf();
  // Within the editable set open gives way to chosen, while speaker stays and vip is not added.
  // The wish for isVisible false becomes _isHidden in ownMembership, and with cannotBeHidden set
  // the profile remains visible.
  expect(after).toMatchObject({
    firstName: "Ada",
    hobby: "chess",
    labelsIds: [speaker, chosen],
    membership: { isVisible: true, externalId: "x1" },
  });
  expect(after?.["rolesIds"]).not.toContain("adminAdmin2345678");
  for (const name of ["badge", "ceuCredits", "staffOrganizationId"]) expect(after).not.toHaveProperty(name);
  expect(after?.["points"] ?? 0).toBe(0);
  expect(after).not.toHaveProperty("membership.isAdmin");

  const other = await event.connect("otherMember");
  // Another member is refused with the plain id and also with a condition in its place: a query
  // operator given as _id must not pick out somebody's profile.
  for (const argument of [update({ profile }), { ...update({ profile }), selector: { _id: { $ne: "" } } }])
    expect(await other.call("person.update", argument)).toHaveProperty("error");
  expect(profileOf()).toEqual(after);
});

test("a member adds labels where members may, and renames none that others have", async () => {
  // Both sets are editable; they differ in whether members may add labels of their own.
  const [open = "", closed = ""] = [true, false].map((isEnabledForCustomLabels) => {
    const labelSetId = randomId();
    const attribute = { labelSetId, isEnabledForCustomLabels, isEditable: true, type: "Labels" };
    event.store(PROFILES_ATTRIBUTES, { communityId, collectionName, ...attribute });
    return labelSetId;
  });
  const sailing = event.store(LABELS, { communityId, collectionName, labelSetId: open, name: "Sailing" });
  const client = await event.connect("member");
  // Four cases: a new name, a known id with another name, a known name without its id, and a new
  // name in the closed set.
  const _updatedLabels = [
    { label: "Chess", labelSetId: open, color: "#ff0000" },
    { _id: sailing, label: "Rowing", labelSetId: open },
    { label: "Sailing", labelSetId: open },
    { label: "Speaker", labelSetId: closed },
  ];
  const profile = { labelsIds: [], _updatedLabels };
  expect(await client.call("person.update", update({ profile }))).toMatchObject({ result: 1 });
  const nameOf = (id: unknown) => getCollection(LABELS).findOne(String(id))?.name;
  const labelsIds = profileOf()?.["labelsIds"];
  // Rowing comes as a label of its own beside Sailing, not as a new name for it. Ids for which no
  // name is found are filtered out before the comparison.
  expect(Array.isArray(labelsIds) && labelsIds.map(nameOf).filter(Boolean)).toEqual([
    "Chess",
    "Rowing",
    "Sailing",
  ]);
  expect(nameOf(sailing)).toBe("Sailing");
  expect(getCollection(LABELS).find({ labelSetId: closed }).count()).toBe(0);
  expect(profileOf()).not.toHaveProperty("_updatedLabels");
});

test("a photo is stored at the file service before the profile shows it; a failure is told when the rest is saved", async () => {
  vi.spyOn(console, "error").mockReturnValue(undefined);
  const client = await event.connect("member");
  const send = async (profilePhoto: string) => {
    await client.call("person.update", update({ profile: { profilePhoto } }));
    return profileOf()?.["picture"];
  };
  expect(await send("https://elsewhere.example/me.png")).toEqual({ url: "https://files.example/abc" });
  // The service answered with my%20face.png and a type; the image is kept under the decoded name,
  // with the type as mimetype. The comparison with an array also fixes the number of images at
  // one.
  expect(getCollection(IMAGES).table.find({ selector: {} })).toMatchObject([
    { communityId, filename: "my face.png", mimetype: "image/png" },
  ]);
  const refused = { firstName: "Augusta", profilePhoto: "https://elsewhere.example/broken" };
  const { error } = await client.call("person.update", update({ profile: refused }));
  expect(error).toMatchObject({ reason: expect.stringContaining("photo could not be stored") });
  // With no stored file and no photo in the changes, scopePhoto passes none on, so the earlier
  // picture stays while the name is saved. The error is thrown after that.
  expect(profileOf()).toMatchObject({ firstName: "Augusta", picture: { url: "https://files.example/abc" } });
});

test("an address changes where the event allows it, for the person's own user and nobody else's", async () => {
  const users = getCollection(USERS);
  const emails = (...addresses: string[]) => addresses.map((address) => ({ address, verified: true }));
  const present = { address: "ada@example.org", verified: false };
  // The username belongs to no address here, so the check further down shows that it is derived
  // anew with the change.
  users.table.update({ _id: member.userId }, { $set: { emails: [present], username: "old" } });
  users.table.update({ _id: otherMember.userId }, { $set: { emails: [{ address: "bob@example.org" }] } });
  const client = await event.connect("member");
  // The id goes into the user part of the changes, while the selector still names the member's
  // person. Object() turns a missing error into an empty object, so success gives undefined.
  const send = async (given: object[], _id = member.userId) => {
    const answer = await client.call("person.update", update({ user: { _id, emails: given }, profile: {} }));
    return Object(answer["error"]).reason;
  };
  expect(await send(emails("new@example.org"))).toBe("E-mail change is not allowed to this event");
  getCollection(COMMUNITIES).table.update({ _id: communityId }, { $set: { isEmailChangeAllowed: true } });
  // The capital letter does not make it a different address.
  expect(await send(emails("Bob@example.org"))).toBe(
    "There already exists a user with the specified email address",
  );
  expect(users.findOne(member.userId)).toMatchObject({ emails: [present], username: "old" });
  expect(await send(emails("New@example.org"), otherMember.userId)).toBeUndefined();
  expect(users.findOne(member.userId)).toMatchObject({
    emails: [{ address: "new@example.org", verified: false }],
    username: generateUserName("new@example.org", accountId),
  });
  expect(users.findOne(otherMember.userId)?.emails).toEqual([{ address: "bob@example.org" }]);
});

test("who has found a page open cannot take the account by another address, and its owner hears of each change", async () => {
  const users = getCollection(USERS);
  const [owner, newer] = ["cleo@example.org", "thief@example.org"];
  event.change(COMMUNITIES, communityId, { isEmailChangeAllowed: true });
  event.change(USERS, member.userId, { emails: [{ address: owner, verified: true }] });
  // From here on the member has a password, so updateUser asks for it before their address
  // changes.
  await setPassword(member.userId, "cleo's own", { endsSessions: false });
  const client = await event.connect("member");
  const send = async (password?: string, address = newer) => {
    const user = { emails: [{ address }], ...(password && { password }) };
    return Object((await client.call("person.update", update({ user, profile: {} })))["error"]).error;
  };
  const notices = () =>
    getCollection("outbox").find({ type: "ADDRESS_NOTICE", "data.address": owner }).count();
  // Without a password requireOwnPassword refuses at once, and with a wrong one it throws what
  // checkPassword returns. Neither call reaches storeAddresses, hence the old address and no
  // notice.
  expect([await send(), await send("guess")]).toEqual(["validation-error", "login-failed"]);
  expect([users.findOne(member.userId)?.emails?.[0]?.address, notices()]).toEqual([owner, 0]);
  expect(await send("cleo's own")).toBeUndefined();
  expect([users.findOne(member.userId)?.emails?.[0]?.address, notices()]).toEqual([newer, 1]);
  // A stranger's address, taken and left again and again, does not fill their mailbox.
  for (let times = 0; times < 12; times++) await send("cleo's own", times % 2 ? newer : owner);
  // Even values of times ask for the owner's address and odd ones for the other, so six moves away
  // from it could bring seven notices, counting the one above. The limit in addressChanges ends
  // the run before that.
  expect(notices()).toBeLessThan(5);
});

test("nobody takes an address that is another's, as a second one neither", async () => {
  const users = getCollection(USERS);
  users.table.update({ _id: member.userId }, { $set: { emails: [{ address: "mine@example.org" }] } });
  users.table.update({ _id: otherMember.userId }, { $set: { emails: [{ address: "owner@example.org" }] } });
  getCollection(COMMUNITIES).table.update({ _id: communityId }, { $set: { isEmailChangeAllowed: true } });
  // The first address is the member's own; the second is the other member's apart from a space and
  // a capital. The whole list is looked through, not just the address that serves for signing in.
  const emails = ["mine@example.org", " Owner@example.org"].map((address) => ({ address }));
  const client = await event.connect("member");
  expect(await client.call("person.update", update({ user: { emails }, profile: {} }))).toMatchObject({
    error: { error: "validation-error" },
  });
  // The same rule holds beneath the method: an update of the collection with hooks throws as well.
  expect(() => users.updateWithHooks(member.userId, { $set: { emails } })).toThrow("already exists");
  expect(users.findOneByEmail("owner@example.org", accountId)?._id).toBe(otherMember.userId);
});

test("only who administers all events of a person changes the address by which they sign in everywhere", async () => {
  // Switched on because requireChangeable looks at this setting before it asks who administers the
  // person's events.
  getCollection(COMMUNITIES).table.update({ _id: communityId }, { $set: { isEmailChangeAllowed: true } });
  const administrator = await event.connect("administrator");
  const move = async (address: string) => {
    const changes = { user: { emails: [{ address }] }, profile: {} };
    return Object(await administrator.call("person.update", update(changes, otherMember)))["error"]?.error;
  };
  const fair = event.store(COMMUNITIES, { accountId });
  const elsewhere = event.store(PEOPLE_PROFILES, { personId: otherMember.personId, communityId: fair });
  // The other member now takes part in a second event of the account, in which the administrator
  // has no rights yet.
  expect(await move("taken.over@example.org")).toBe("permission-denied");
  const { personId } = event.people.administrator;
  event.store(PEOPLE_PROFILES, { personId, communityId: fair, membership: { isAdmin: true } });
  // Administering both events is enough. The person is not the caller, so updateUser asks for no
  // password.
  expect(await move("corrected@example.org")).toBeUndefined();
  expect(getCollection(USERS).findOne(otherMember.userId)?.emails?.[0]?.address).toBe(
    "corrected@example.org",
  );
  // Leaves the other member without the second event for the tests that follow.
  getCollection(PEOPLE_PROFILES).table.remove({ _id: elsewhere });
});

test("an administrator who changes nothing of how they take part remains one", async () => {
  const { administrator } = event.people;
  const client = await event.connect("administrator");
  // Neither isVisible nor communicationPreferences is given, so ownMembership leaves membership
  // out of the changes altogether, and isAdmin false and the externalId go with it.
  const profile = { firstName: "Grace", membership: { isAdmin: false, externalId: "x" } };
  expect(await client.call("person.update", update({ profile }, administrator))).toMatchObject({ result: 1 });
  expect(profileOf(administrator)).toMatchObject({ firstName: "Grace", membership: { isAdmin: true } });
});

test("the first registration and sign-in are noted once, the last one each time", async () => {
  const client = await event.connect("otherMember");
  const membership = () => Object(profileOf(otherMember)?.["membership"]);
  await client.call("person.register", { communityId });
  const first = membership();
  expect(first).toMatchObject({ isVisible: true, firstVisibleAt: expect.any(Date) });
  const person = () => getCollection(PEOPLE).findOne(otherMember.personId)?.membership?.firstRegisteredAt;
  const registeredAt = person();
  // Dates within the same millisecond would compare as equal; the pause makes them differ.
  await new Promise((resolve) => setTimeout(resolve, 5));
  await client.call("person.register", { communityId });
  // Despite its name, this date in the profile moves with a further registration. The date of
  // first visibility and the one kept with the person do not.
  expect(membership().firstRegisteredAt.getTime()).toBeGreaterThan(first.firstRegisteredAt.getTime());
  expect([membership().firstVisibleAt, person()]).toEqual([first.firstVisibleAt, registeredAt]);

  await client.call("person.firstSignedInAt", { communityId });
  const { firstSignedInAt } = membership();
  await new Promise((resolve) => setTimeout(resolve, 5));
  await client.call("person.firstSignedInAt", { communityId });
  expect(membership().firstSignedInAt).toEqual(firstSignedInAt);
  // A first sign-in gives both dates the same value, so it takes the second call to make
  // lastSignedInAt the later one.
  expect(membership().lastSignedInAt.getTime()).toBeGreaterThan(firstSignedInAt.getTime());

  await client.call("person.trackNativeAppSignIn", { isIOS: true, isAndroid: false, communityId });
  expect(membership()).toHaveProperty("firstIOSLoginAt");
  expect(membership()).not.toHaveProperty("firstAndroidLoginAt");
  const foreign = await event.connect("memberElsewhere");
  // This caller has no profile in the event, and registering does not create one for them.
  expect(await foreign.call("person.register", { communityId })).toMatchObject({
    error: { error: "not-found" },
  });
});
