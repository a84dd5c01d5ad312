/*
 * Checks what a profile owes to the rules around it: who may read whom, how a community's own
 * fields are stored and searched, and what is copied between the communities of one account.
 * Before each test the store is set up and two launched communities of the same account, Fair and
 * Summit, are put in; join() then adds a person and their profile. The tests are long stories in
 * which later steps build on the documents that earlier ones left, so moving a line can change
 * what the expectations after it mean.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { runFor } from "korvessa-platform/methods/invocation";
import { randomId } from "korvessa-platform/random";
import { testStore } from "korvessa-platform/store/testing";
import "korvessa-collections/collections";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CRUD, GROUPS, SOURCE_ROLES, TARGET_ROLES } from "korvessa-utilities/constants/permissions";
import { beforeEach, expect, test, vi } from "vitest";

// vi.hoisted runs before the imports are evaluated, so the settings are there when the collection
// modules load.
vi.hoisted(() => (globalThis.korvessaSettings = { public: { isApp: true } }));

const communities = getCollection(COLLECTIONS_NAMES.COMMUNITIES);
const people = getCollection(COLLECTIONS_NAMES.PEOPLE);
const profiles = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES);
const attributes = getCollection(COLLECTIONS_NAMES.PROFILES_ATTRIBUTES);
const labels = getCollection(COLLECTIONS_NAMES.LABELS);
const labelSets = getCollection(COLLECTIONS_NAMES.LABEL_SETS);
const permissions = getCollection(COLLECTIONS_NAMES.PERMISSIONS);
const jobs = getCollection("jobs");

const collectionName = COLLECTIONS_NAMES.PEOPLE_PROFILES;
const accountId = randomId();
const [fair, summit] = [randomId(), randomId()];

beforeEach(() => {
  testStore();
  vi.spyOn(console, "log").mockReturnValue(undefined);
  vi.spyOn(console, "warn").mockReturnValue(undefined);
  for (const [_id, name] of [
    [fair, "Fair"],
    [summit, "Summit"],
  ] as const)
    communities.insert({ _id, name, accountId, hasLaunched: true }, { noHooks: true });
});

/**
 * Returns the ids of both levels: the tests act as the user, while the copying between communities
 * goes by the person. Whatever stands in fields overrides the defaults above it, membership
 * included.
 */
function join(firstName: string, communityId = fair, fields: object = {}) {
  const userId = randomId();
  const personId = people.findOrCreate({ userId, accountId });
  const id = profiles.insert({
    personId,
    communityId,
    firstName,
    membership: { isVisible: true },
    ...fields,
  });
  return { id, userId, personId };
}

test("members find whom their roles let them read, from the moment on when these change", () => {
  const labelSetId = labelSets.findOrCreate({ name: "Groups", collectionName, communityId: fair });
  const label = { collectionName, communityId: fair, labelSetId };
  const press = labels.insert({ ...label, name: "Press" });
  const attributeId = attributes.insert({
    communityId: fair,
    collectionName,
    type: "Labels",
    label: "Groups",
    labelSetId,
    isUsedForPermissions: true,
  });
  // Both rules spread this one; the second sets can back to undefined, so that it only refuses.
  const rule = { communityId: fair, group: GROUPS.PEOPLE_PROFILES, can: [CRUD.READ] };
  const membersRead = permissions.createWithRoles({
    ...rule,
    source: [{ labelId: press }, SOURCE_ROLES.NO_ROLE],
    target: TARGET_ROLES.ATTENDEE,
    autoUpdateSource: true,
  });
  permissions.createWithRoles({
    ...rule,
    can: undefined,
    cannot: [CRUD.READ],
    source: SOURCE_ROLES.NO_ROLE,
    target: { labelId: press },
  });

  const [ada, bob] = [join("Ada"), join("Bob", fair, { labelsIds: [press] })];
  // Runs the search as the given user, or as a visitor for null. Sorting by first name keeps the
  // expected lists stable.
  const seenBy = (userId: string | null): (string | undefined)[] =>
    runFor({ userId, connection: null }, () => {
      const sort = { firstName: 1 } as const;
      return profiles.findBy("search", { communityId: fair }, { sort }).map(({ firstName }) => firstName);
    });
  // Ada has no label, so the refusal about Press hides Bob from her. Bob carries Press, is thereby
  // not without a role, and sees both.
  expect([seenBy(ada.userId), seenBy(bob.userId), seenBy(null)]).toEqual([["Ada"], ["Ada", "Bob"], []]);

  // A label that is made later joins the rules about labels like it.
  const speakers = labels.insert({ ...label, name: "Speakers" });
  // With this label Ada no longer counts as somebody without a role, so the refusal about Press
  // stops applying to her and Bob appears.
  profiles.update(ada.id, { $set: { labelsIds: [speakers] } });
  expect(seenBy(ada.userId)).toEqual(["Ada", "Bob"]);
  // Removing the label is not enough to make Ada a member without a role again: she sees nobody
  // until her labelsIds is emptied below.
  labels.remove(speakers);
  expect(seenBy(ada.userId)).toEqual([]);
  profiles.update(ada.id, { $set: { labelsIds: [] } });
  expect(seenBy(ada.userId)).toEqual(["Ada"]);

  // Nobody gives themselves a role.
  const admin = getCollection(COLLECTIONS_NAMES.PERMISSIONS_ROLES).findOrCreate({
    communityId: fair,
    name: SOURCE_ROLES.ADMIN,
  });
  permissions.createWithRoles({ ...rule, source: SOURCE_ROLES.ADMIN, target: TARGET_ROLES.ALL });
  // A role written straight into rolesIds does not stick. It follows from the membership instead,
  // as the next update shows, and does so even when that is written with noHooks.
  profiles.update(ada.id, { $set: { rolesIds: [admin] } });
  expect(profiles.findOne(ada.id)?.rolesIds).not.toContain(admin);
  profiles.update(ada.id, { $set: { "membership.isAdmin": true } }, { noHooks: true });
  expect(profiles.findOne(ada.id)?.rolesIds).toContain(admin);

  // Bob could read through this rule alone, so he is left with nothing once it is marked as
  // removed.
  permissions.update(membersRead, { $set: { customRemovedAt: new Date() } });
  expect(seenBy(bob.userId)).toEqual([]);

  attributes.update(attributeId, { $set: { isUsedForPermissions: false } });
  expect(labels.findOne(press)?.getRole()).toBeUndefined();
  // The first took a removed label from its carriers, the second has everybody's roles computed anew.
  expect(jobs.find({ type: "UPDATE_MANY" }).count()).toBe(2);
});

test("a community's own fields are cleaned, checked and searched; one may lead to a page elsewhere", () => {
  const attribute = { communityId: fair, collectionName, isSearchable: true };
  attributes.insert({ ...attribute, name: "title", type: "String", optional: false });
  attributes.insert({ ...attribute, name: "age", type: "Number" });
  // No name is given here; the field is written as webPages further down, which comes from the
  // label.
  attributes.insert({ ...attribute, label: "Web pages", type: "Links", isEnabledAsExternalLink: true });
  // The name clashes with a method of the profile. The test therefore reads back the name that was
  // stored and writes under that one; the later getRoles() call proves that the method survived.
  const nickname = attributes.insert({ ...attribute, name: "getRoles", type: "String" });
  const name = attributes.findOne(nickname)?.name ?? "";

  // Three things are cleaned at once: the title loses its outer spaces, the text "36" becomes the
  // number 36, and other is dropped because no attribute describes it.
  const { id } = join("Ada", fair, { title: " Dr. ada@example.org ", age: "36", other: 1, [name]: "x" });
  const profile = profiles.findOne(id);
  expect(profile).toMatchObject({ title: "Dr. ada@example.org", age: 36 });
  expect(profile).not.toHaveProperty("other");
  expect(profile?.getRoles()).toHaveLength(2);
  // The mail address is left out of the searchable title. What remains is "dr. ", then the joining
  // space, hence two spaces before 36.
  expect(profile?._searchCache).toEqual([
    { _id: id, ref: collectionName, value: "ada", tags: ["identity"] },
    { _id: id, ref: collectionName, value: "dr.  36 x" },
  ]);

  expect(() => profiles.update(id, { $set: { age: "old" } })).toThrow(
    "Custom attribute validation error: Age",
  );
  // The required title may only be missed when the option asks for that check.
  expect(() =>
    profiles.update(id, { $unset: { title: "" } }, { validateRequiredDynamicAttributes: true }),
  ).toThrow("Title: Required");
  // The first link becomes the external page. Emptying the list takes the field away altogether
  // instead of leaving an empty value.
  profiles.update(id, { $set: { webPages: ["https://ada.example", "https://b.example"] } });
  expect(profiles.findOne(id)?.externalProfileUrl).toBe("https://ada.example");
  profiles.update(id, { $set: { webPages: [] } });
  expect(profiles.findOne(id)).not.toHaveProperty("externalProfileUrl");
});

test("what an account keeps equal is copied to its other communities, once", () => {
  const container = communities.insert({ accountId, type: "ACCOUNT_CONTAINER" }, { noHooks: true });
  for (const communityId of [fair, summit, container]) {
    const labelSetId = labelSets.findOrCreate({ name: "Interests", collectionName, communityId });
    const shared = { communityId, collectionName, isSynchronizable: communityId === fair };
    attributes.insert({ ...shared, name: "title", type: "String" });
    attributes.insert({ ...shared, label: "Interests", type: "Labels", labelSetId });
    // The badge never gets the flag, so it is the control value: it must stay in Fair through all
    // the steps below.
    attributes.insert({ communityId, collectionName, name: "badge", type: "String" });
  }
  const interests = labelSets.findOne({ communityId: fair })?._id;
  const art = labels.insert({ name: "Art", collectionName, communityId: fair, labelSetId: interests });

  const { id, personId } = join("Ada", fair, { title: "Dr.", badge: "7" });
  // Nobody has inserted a profile for the container; the one found here came from joining Fair.
  const [gathered] = profiles.table.find({ selector: { personId, communityId: container } });
  expect([gathered?.["title"], gathered?.["badge"]]).toEqual(["Dr.", undefined]);
  const there = profiles.insert({ personId, communityId: summit });
  expect(profiles.findOne(there)).toMatchObject({ title: "Dr." });
  expect(profiles.findOne(there)).not.toHaveProperty("badge");

  // The label cannot travel by its id, as it belongs to Fair. The copy carries a label of the same
  // name that belongs to Summit.
  profiles.update(id, { $set: { title: "Prof.", badge: "8", labelsIds: [art] } });
  const copy = profiles.findOne(there);
  expect(copy).toMatchObject({ title: "Prof." });
  expect(copy?.getLabels().map(({ name, communityId }) => [name, communityId])).toEqual([["Art", summit]]);
  expect(copy).not.toHaveProperty("badge");

  // With the option answering false the change stays in Fair, so Summit still says "Prof.".
  profiles.update(id, { $set: { title: "Rev." } }, { shouldSynchronize: () => false });
  expect(profiles.findOne(there)).toMatchObject({ title: "Prof." });
  // Copying works in the other direction too and replaces "Rev." in Fair. An emptied list of
  // labels counts as a value and is copied like one.
  profiles.update(there, { $set: { title: "Dame", labelsIds: [] } });
  expect(profiles.findOne(id)).toMatchObject({ title: "Dame", labelsIds: [] });
});
