/*
 * Runs the people and devices collections against a test store. The tests follow a person from
 * lookup and creation through badge codes, removal and the takeover of profile fields, and end
 * with the lookup of phones. All of them share one account id and one community id, while users
 * and people get random ids. The collections are imported for their effect first, because
 * getCollection is called as soon as the module loads.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { randomId } from "korvessa-platform/random";
import { testStore } from "korvessa-platform/store/testing";
import "korvessa-collections/collections";
import { idKey, lastImports } from "korvessa-collections/collections/data-import/last-imports";
import devices from "korvessa-collections/collections/people/devices";
import { hashEmail } from "korvessa-collections/collections/people/email-hash";
import AnonymousPerson from "korvessa-collections/models/people/anonymous/person";
import Profile, { fullNameAndCompany } from "korvessa-collections/models/people/profile";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { beforeEach, expect, test, vi } from "vitest";

const people = getCollection(COLLECTIONS_NAMES.PEOPLE);
const profiles = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES);
const users = getCollection(COLLECTIONS_NAMES.USERS);
const noHooks = { noHooks: true };
const [accountId, communityId] = [randomId(), randomId()];

// Tests count on meeting only what they insert themselves: the one on removal lists all people and
// expects exactly one.
beforeEach(() => {
  testStore();
  vi.spyOn(console, "log").mockReturnValue(undefined);
});

test("whoever is asked for without a name is a visitor, never somebody else", () => {
  const userId = randomId();
  const id = people.findOrCreate({ userId, accountId, firstName: "Ada" });
  expect(people.findOrCreate({ userId, accountId })).toBe(id);
  // The id decides before the user: a known id wins over a user id that does not fit it, and an
  // unknown id gives a visitor even if the user is known.
  const ask = (given: object) => people.findOrAnonymous(given)._id;
  expect([{ personId: id }, { userId }, { personId: id, userId: randomId() }].map(ask)).toEqual([id, id, id]);
  for (const given of [{}, { userId: null }, { personId: "" }, { personId: randomId(), userId }])
    expect(people.findOrAnonymous(given)).toBeInstanceOf(AnonymousPerson);
  expect(() => new AnonymousPerson().profileFor(undefined)).toThrow("communityId is required");
});

test("a badge names somebody of the account, in whatever way it was printed", () => {
  const userId = users.insert({ accountId, emails: [{ address: "ada@example.org" }] }, noHooks);
  // People are inserted with hooks, since beforeInsert turns _email into the hash that the scans
  // below compare with.
  const id = people.insert({ userId, accountId, _email: "Ada@Example.org" });
  profiles.insert({ personId: id, communityId, membership: { externalId: "A-17" } }, noHooks);
  const scan = (code: string, account = accountId) =>
    people.getByQrCode(code, { _id: communityId, accountId: account })?._id;
  // In order: the user id, the address in other capitals, its hash as it stands, and the external
  // id in the profile. The first three are found on the person, the last through the profile.
  const codes = [userId, "ADA@example.org", hashEmail("ada@example.org"), "A-17"];
  expect(codes.map((code) => scan(code))).toEqual([id, id, id, id]);
  // An empty code is turned down before any query, part of an external id is not enough, and a
  // user id counts only within its own account.
  expect([scan(""), scan("A-1"), scan(userId, randomId())]).toEqual([undefined, undefined, undefined]);

  // The shop's list counts from 1 as the desk's does. Spreadsheets drop zeros.
  const add = (externalId?: string) => {
    const personId = people.findOrCreate({ userId: randomId(), accountId });
    return {
      personId,
      recordId: profiles.insert({ personId, communityId, membership: { externalId } }, noHooks),
    };
  };
  // The desk's person has 3 in the profile and 4 in the shop's list; the other has only 3 in that
  // list.
  const [desks, shops] = [add("3"), add()];
  const note = { communityId, kind: "people", source: "shop", values: {}, lists: {} };
  lastImports.insert({ ...note, recordId: shops.recordId, key: idKey("3") });
  lastImports.insert({ ...note, recordId: desks.recordId, key: idKey("4") });
  const printed = add("00417");
  for (const externalId of ["0018", "018"]) add(externalId);
  // 4 is known from the list alone. 417 is nobody's id as it stands, so it is tried with one to
  // ten zeros in front and meets 00417. 3 belongs to two people, and 18 fits both 018 and 0018, so
  // neither names anybody.
  const means = Object.entries({ 4: desks, 417: printed, "00417": printed, 3: undefined, 18: undefined });
  for (const [code, owner] of means) expect([code, scan(code)]).toEqual([code, owner?.personId]);

  // This call changes nothing, as the user's first address is the same; the next one replaces the
  // hash.
  people.updateEmailHash(userId, "ada@example.org");
  people.updateEmailHash(userId, "lee@example.org");
  expect(scan("lee@example.org")).toBe(id);
  // Only the hash has moved on: the address is still read from the user, whose record was not
  // touched.
  expect(people.findOne(id)?.getPrimaryOrFakeEmail()).toBe("ada@example.org");
});

test("the platform's own administrators stay when people are removed", () => {
  const error = vi.spyOn(console, "error").mockReturnValue(undefined);
  // Everybody starts with a removal date, so that the test can see it taken back from the
  // administrator.
  const insert = (membership: object) =>
    people.insert({ userId: randomId(), accountId, membership, removedAt: new Date() });
  const admin = insert({ isKorvessaAdmin: true });
  insert({});
  // Two people match, but only the one who is not an administrator is removed and counted.
  expect(people.remove({ accountId })).toBe(1);
  expect(people.find({}).map(({ _id, removedAt }) => [_id, removedAt])).toEqual([[admin, undefined]]);
  expect(error.mock.calls).toEqual([["people - Avoiding to remove korvessaAdmin:", [admin]]]);
  expect(people.remove({ accountId }, { allowKorvessaAdminRemoval: true })).toBe(1);
});

test("a person takes over what their latest profile says of them", () => {
  const personId = people.findOrCreate({ userId: randomId(), accountId, firstName: "Ada" });
  const latest = { _id: randomId(), personId, communityId, firstName: "Ann", lastName: "Lee", points: 3 };
  // The profile exists only in memory; updateFromProfile works from the object it is given.
  const profile = new Profile({ ...latest, companyName: "Acme" });
  people.findOne(personId)?.updateFromProfile(profile);
  expect(people.findOne(personId)).toMatchObject({ firstName: "Ann", lastName: "Lee" });
  expect(people.findOne(personId)).not.toHaveProperty("points");
  expect(profile.getFullName({ companyName: true })).toBe("Ann Lee (Acme)");
  // The space before the last name stays when there is no first name.
  expect(fullNameAndCompany({ lastName: "Lee" })).toBe(" Lee");
});

test("phones are found by the ids that the push service gives them", () => {
  for (const playerId of ["a", "b", "c"]) devices.insert({ playerId, communityId });
  // The same player id in another community must not turn up below.
  devices.insert({ playerId: "a", communityId: randomId() });
  const found = devices.findByPlayerIds({ communityId, playerIds: ["a", "c"] });
  expect(found.map(({ playerId }) => playerId)).toEqual(["a", "c"]);
  // No ids means no phones, not all phones of the community.
  expect(devices.findByPlayerIds({ communityId })).toEqual([]);
});
