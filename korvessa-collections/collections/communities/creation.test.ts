/*
 * Checks the creation of communities from insert to stored result, against a fresh test store for
 * each test. The cases cover the defaults and first data of an event, the single container of an
 * account and the administrators it passes on, the rollback when creation fails, and the addresses
 * made from names. Every test starts from the one account that beforeEach inserts, and signUp adds
 * people where rights matter.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { Selector } from "korvessa-platform/documents/types";
import { MethodError } from "korvessa-platform/errors";
import { randomId } from "korvessa-platform/random";
import { testStore } from "korvessa-platform/store/testing";
import "korvessa-collections/collections";
import { communicationSetUp } from "korvessa-collections/collections/communication/helpers";
import { changesBy } from "korvessa-collections/testing/changes";
import { setUpCommunication } from "korvessa-communication/server/setup/communication";
import { decrypt, lookupHash } from "korvessa-utilities/common/secrets";
import { CRUD } from "korvessa-utilities/constants/permissions";
import { beforeEach, expect, test, vi } from "vitest";

const communities = getCollection("communities");
const profiles = getCollection("people-profiles");
let accountId: string;

// The store has to exist before the account is inserted. The communication set-up is provided anew
// each time because one case below replaces it with a function that throws.
beforeEach(() => {
  testStore();
  // console.error is left alone, so unexpected errors stay visible; the container test silences it
  // itself.
  for (const method of ["log", "warn"] as const) vi.spyOn(console, method).mockReturnValue(undefined);
  communicationSetUp.provide(setUpCommunication);
  accountId = getCollection("accounts").insert({ companyName: "Acme" });
});

/**
 * The extra fields go to the profile in that community, which is how a test gives someone a label
 * or makes them an administrator.
 */
const signUp = (firstName: string, communityId: string, fields: object = {}) =>
  getCollection("users").findOrCreatePersonProfile(
    { email: `${firstName}@example.org`, accountId, communityId },
    { firstName, lastName: "Lee", ...fields },
    { firstName, lastName: "Lee" },
  );

const namesIn = (
  collection: "labels" | "labels-labelSets" | "meetings-roles",
  selector: Selector,
): string[] =>
  getCollection(collection)
    .table.find({ selector })
    .map(({ name }) => String(name));

test("a new event can be opened to its members at once", () => {
  const communityId = communities.insert({ accountId, name: "Spring Fair" });
  // Only an account and a name were given; the rest comes from the defaults and the insert hooks.
  // The last flag shows that the default features of an event were in place before beforeInsert
  // looked at them.
  expect(communities.findOne(communityId)).toMatchObject({
    slug: "spring-fair",
    domain: "spring-fair.localhost",
    fromName: "Spring Fair",
    fromEmail: "no-reply@localhost",
    isCreatingTemplate: true,
    isEventCheckInEnabled: true,
    disallowPrivateMeetingCustomLocations: true,
  });
  const ofPeople = { communityId, collectionName: "people-profiles" };
  expect(namesIn("labels-labelSets", ofPeople)).toEqual(["Ribbons", "Tags"]);
  expect(namesIn("meetings-roles", { communityId })).toHaveLength(8);
  const fieldsOf = (collectionName: string): unknown[] =>
    getCollection("profiles-attributes")
      .find({ communityId, collectionName })
      .map(({ label }) => label);
  // The order is part of the expectation, as createAttributes stores the fields in the order in
  // which it gets them.
  expect(fieldsOf("meetings")).toEqual(["Name", "Description", "Survey links", "Track", "Keywords"]);
  expect(fieldsOf("organizations-profiles")).toEqual(["Description", "Name", "Tags", "Type", "Links"]);
  const template = { accountId, communityId, hasClonedContent: false };
  expect(getCollection("jobs").findOne({ type: "CREATE_TEMPLATE" })?.data).toEqual(template);

  // Visitors see who speaks, and nobody else.
  const speaker = getCollection("labels").findOne({ ...ofPeople, name: "Speaker" })?._id;
  // Two people who differ only in the label "Speaker", read with source null, as by a visitor: the
  // first must stay hidden and the second be readable.
  const readable = [{}, { labelsIds: [speaker] }].map((fields, index) => {
    const { profileId } = signUp(`Ann${index}`, communityId, fields);
    const target = profiles.findOne(profileId) ?? "";
    return getCollection("permissions").can({ communityId, source: null, action: CRUD.READ, target });
  });
  expect(readable).toEqual([false, true]);

  // The community holds the token encrypted, while the api-keys record is found by a hash.
  // Decrypting one and hashing it to find the other proves that both come from the same key.
  const [stored] = communities.findOne(communityId)?.apiKeys ?? [];
  const token = decrypt(stored?.token ?? "");
  expect(getCollection("api-keys").findOne({ tokenHash: lookupHash(token) })).toMatchObject({
    communityId,
    can: ["read"],
  });
});

test("an account has one container, whose administrators look after its new events", () => {
  const given = { accountId, name: "Acme", timeZone: "Europe/Berlin", theme: "BLUE_ROCK" } as const;
  const containerId = communities.createContainer(given) ?? "";
  expect(communities.findOne(containerId)).toMatchObject({
    ...given,
    type: "ACCOUNT_CONTAINER",
    features: ["EDIT_SYSTEM_PAGES", "ORGANIZATIONS"],
    visibleOnContainer: false,
  });
  const error = vi.spyOn(console, "error").mockReturnValue(undefined);
  // A second container is refused by null and a logged message with the id of the present one, not
  // by an exception.
  expect(communities.createContainer(given)).toBeNull();
  expect(error).toHaveBeenCalledWith(expect.stringContaining("already has a container"), containerId);

  // Ada administers the container, Bob only an earlier event, and Eve administers nothing but
  // makes the new event. So Ada and Eve are expected, and Bob is not.
  const isAdmin = { membership: { isAdmin: true } };
  signUp("Ada", containerId, isAdmin);
  const earlier = communities.insert({ accountId, name: "Last year" });
  signUp("Bob", earlier, isAdmin);
  const { userId: loggedUserId } = signUp("Eve", earlier);
  const communityId = communities.insert({ accountId, name: "This year" }, { loggedUserId });
  const admins = profiles.find({ communityId, "membership.isAdmin": true });
  expect(admins.map(({ firstName }) => firstName)).toEqual(["Ada", "Eve"]);
});

// The fields come from functions because accountId is set only in beforeEach, after this table has
// been built.
test.each<[string, () => object]>([
  ["without an account", () => ({ accountId: randomId() })],
  ["with an impossible address", () => ({ slug: "spring fair" })],
  ["after no event", () => ({ featuresToCopy: ["SURVEYS"] })],
  [
    "after another customer's event",
    () => {
      const other = getCollection("accounts").insert({ companyName: "Other" });
      const baseCommunityId = communities.insert({ accountId: other, name: "Theirs" });
      return { baseCommunityId, featuresToCopy: ["SINGLE_SIGN_ON_SETTINGS"] };
    },
  ],
  [
    "when a late step fails",
    () => {
      // This set-up runs after the document, its keys and its first data are stored, so the case
      // shows that writes already made are undone.
      communicationSetUp.provide(() => {
        throw new MethodError("late");
      });
      return {};
    },
  ],
])("a community %s leaves nothing behind", async (_, prepare) => {
  // prepare runs outside changesBy, so the other account and its event do not count as changes
  // left behind.
  const community = { accountId, name: "Spring Fair", ...prepare() };
  const create = () => expect(() => communities.insert(community)).toThrow(MethodError);
  expect(await changesBy(create)).toEqual({});
});

test("every name gives an address of its own", () => {
  // A repeated name gets one more character, and a name that leaves nothing for a slug becomes
  // "event". "Our Website" is extended though it is new: a slug ending in the suffix that
  // findOneByHost cuts off would not lead back to its event.
  const names = ["Spring Fair", "Spring Fair", "東京", "Our Website", "Food &"];
  const hosts = names.map((name) => {
    const id = communities.insert({ accountId, name });
    const host = communities.findOne(id)?.domain ?? "";
    expect(communities.findOneByHost(`https://${host}`)?._id).toBe(id);
    return host;
  });
  expect(hosts).toEqual([
    "spring-fair.localhost",
    expect.stringMatching(/^spring-fair[a-z0-9]\./),
    "event.localhost",
    expect.stringMatching(/^our-website[a-z0-9]\./),
    expect.stringMatching(/^food-?[a-z0-9]+\./),
  ]);
  expect(communities.isNameAvailableAsSlug("SPRING  fair")).toBe(false);
});
