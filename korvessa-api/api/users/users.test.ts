/*
 * Calls the methods about accounts, links, addresses, names and profiles through one test event,
 * in the roles of its people or with no role at all. The bare imports load the methods that the
 * calls then ask for by name. All tests share the event and its records, so what one changes stays
 * in force for those after it, such as the member's address and codes that are set before the
 * first test. Where an answer depends on a setting, the test asks before and after it changes.
 */
import { afterAll, expect, test, vi } from "vitest";
import "korvessa-api/api/communities/methods/is-slug-available";
import "korvessa-api/api/people/profiles/get-profile-encrypted";
import "korvessa-api/api/profiles/attributes/is-label-available";
import "korvessa-api/api/users/methods/get-current-time";
import "korvessa-api/api/users/methods/get-qr-code";
import "korvessa-api/api/users/methods/is-email-available";
import "korvessa-api/api/users/methods/validate-reset-token";
import { createUniqueSlug } from "korvessa-api/api/communities/helpers";
import { type Role, TestEvent } from "korvessa-api/utils/testing/event";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { decryptAes } from "korvessa-vendor/crypto";

// Hoisted code runs before the imports, so the settings are there when the modules load.
vi.hoisted(() => (globalThis.korvessaSettings = { public: {}, loginQrCodeSecret: "badge key" }));

const event = await TestEvent.start();
afterAll(() => event.stop());

const { COMMUNITIES, PASSWORD_RESET_TOKENS, PEOPLE_PROFILES, PROFILES_ATTRIBUTES, USERS } = COLLECTIONS_NAMES;
const { communityId, elsewhere } = event;
const { member, otherMember } = event.people;
const emails = [{ address: "ada@example.org" }];
event.change(USERS, member.userId, { emails, qrCodeUrl: "/own", loginQrCode: "/secret" });
event.change(COMMUNITIES, communityId, { domain: "fair.example" });

/**
 * Bound, so that it keeps its event when it is called as a plain function.
 */
const call = event.call.bind(event);

test("everybody gets the time, and only their own codes", async () => {
  const time = Number(await call(undefined, "users.getCurrentTime"));
  expect(Math.abs(Date.now() - time)).toBeLessThan(5000);
  expect(await call("member", "users.getQrCode")).toEqual({ qrCodeUrl: "/own", loginQrCode: "/secret" });
  event.change(COMMUNITIES, communityId, { domain: "fair.example" });
  const userId = member.userId;
  // Naming another person's id does not hand an administrator that person's secret code.
  expect(await call("administrator", "users.getQrCode", { userId })).not.toHaveProperty(
    "loginQrCode",
    "/secret",
  );
});

test("a code that signs in is made anew before it ends, and not shown after its end", async () => {
  const DAY = 24 * 60 * 60 * 1000;
  // Counts all such jobs so far, so a single look is measured by the difference before and after
  // it.
  const made = () => getCollection("jobs").find({ type: "GENERATE_QR_CODE" }).count();
  const lookWith = async (daysLeft: number) => {
    const loginQrCodeExpiresAt = new Date(Date.now() + daysLeft * DAY);
    event.change(USERS, member.userId, { loginQrCodeExpiresAt });
    const before = made();
    // The entries are evaluated from left to right: the call has ended before the jobs are counted
    // again.
    return [Object(await call("member", "users.getQrCode")).loginQrCode, made() - before];
  };
  // With 80 days left nothing is made. With 20 a job is added while the old code is still shown.
  // One day after the end a job is added too, but the code is left out.
  expect([await lookWith(80), await lookWith(20), await lookWith(-1)]).toEqual([
    ["/secret", 0],
    ["/secret", 1],
    [undefined, 1],
  ]);
});

test("a link for a new password says whether it still works, in its own event", async () => {
  const tokens = getCollection(PASSWORD_RESET_TOKENS);
  const { token, tokenId } = tokens.createNew({ communityId, userId: member.userId });
  // What is passed in replaces the values before it, so a check can swap the token or name another
  // event.
  const check = (more = {}) => call(undefined, "users/resetPassword#validateToken", { token, ...more });
  const known = { exists: true, email: "ada@example.org" };
  expect(await check()).toEqual({ ...known, isValid: true });
  const unknown = { exists: false, isValid: false };
  // A token of this event is as unknown in another event as one that does not exist, and neither
  // answer has an address.
  expect([await check({ communityId: elsewhere.communityId }), await check({ token: "x" })]).toEqual([
    unknown,
    unknown,
  ]);
  // A used token still exists and keeps its address; just its validity ends. This comes last
  // because the first check needs it unused.
  tokens.markUsed(tokenId);
  expect(await check()).toEqual({ ...known, isValid: false });
});

test("who may change an address hears whether another one is free; others learn nothing of it", async () => {
  // The capitals differ from the stored address on purpose: case must not make a taken address
  // look free.
  const ask = (role: Role, { userId }: Readonly<{ userId: string }>, address = "ADA@example.org") =>
    call(role, "users/users#isEmailAvailable", { userId, address });
  // The address is the member's, so it is taken for the other member but free for the member
  // themselves.
  expect([await ask("administrator", otherMember), await ask("administrator", member)]).toEqual([
    false,
    true,
  ]);
  // Null is no answer at all, unlike false, which would tell that somebody has the address.
  expect(await ask("otherMember", otherMember)).toBe(null);
  event.change(COMMUNITIES, communityId, { isEmailChangeAllowed: true });
  expect([
    await ask("otherMember", otherMember),
    await ask("otherMember", otherMember, "eve@example.org"),
  ]).toEqual([false, true]);
});

test("names that others have are taken", async () => {
  const collectionName = PEOPLE_PROFILES;
  const _id = event.store(PROFILES_ATTRIBUTES, { communityId, collectionName, label: "Job title" });
  // The label differs from the stored one in case and in a space at its end, and still counts as
  // the same.
  const isFree = (more: object) =>
    call("administrator", "profiles/attributes#isLabelAvailable", {
      label: "job title ",
      collectionName,
      ...more,
    });
  // With its own _id an attribute does not stand in its own way, and a label is taken just within
  // its collection.
  expect([await isFree({}), await isFree({ _id }), await isFree({ collectionName: "meetings" })]).toEqual([
    false,
    true,
    true,
  ]);

  event.change(COMMUNITIES, communityId, { slug: "fair" });
  event.change(COMMUNITIES, elsewhere.communityId, { slug: "summit" });
  // The event's own slug is free to it in other capitals, another event's is not, and an unused
  // one is. The calls run together, and Promise.all keeps their order.
  const slugs = ["Fair", "summit", "forum"].map((slug) =>
    call("administrator", "communities/communities#isSlugAvailable", { slug }),
  );
  expect(await Promise.all(slugs)).toEqual([true, false, true]);
  // A free name becomes a plain slug; a taken one gets at least one more character after it.
  expect([createUniqueSlug("The Forum"), createUniqueSlug("Summit")]).toEqual([
    "the-forum",
    expect.stringMatching(/^summit./),
  ]);
});

test("a name leaves encrypted under the event's key, or not at all", async () => {
  const encrypted = () =>
    call("member", "people/profiles#getProfileEncrypted", { personId: member.personId });
  event.change(PEOPLE_PROFILES, member.profileId, { firstName: "Ada" });
  // Without a key the answer is null, rather than a readable name.
  expect(await encrypted()).toBe(null);
  event.change(COMMUNITIES, communityId, { tokenEncryptionKey: "shared" });
  const { firstName, email } = Object(await encrypted());
  // The values are encoded for use in an address, so they are decoded before they are decrypted.
  const read = (text: string) => decryptAes(decodeURIComponent(text), "shared");
  expect([read(firstName), read(email)]).toEqual(["Ada", "ada@example.org"]);
});
