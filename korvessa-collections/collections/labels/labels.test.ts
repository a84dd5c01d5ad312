/*
 * Exercises labels together with what depends on them: label sets, profile attributes, people's
 * profiles, permission roles and meeting roles. Tests write through one collection and then look
 * at what its hooks have changed in another. Where jobs do part of the work, the test starts them
 * and polls until the expected state appears. The Ribbons set is made before each test and shared
 * through labelSetId.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { randomId } from "korvessa-platform/random";
import { testStore } from "korvessa-platform/store/testing";
import "korvessa-collections/collections";
import "korvessa-collections/jobs";
import {
  withAttributeData,
  withColorCodingAttributeData,
} from "korvessa-collections/collections/labels/helpers/helpers";
import { setupDefaultValues } from "korvessa-collections/collections/profiles/helpers";
import { startJobs } from "korvessa-collections/testing/jobs";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { SOURCE_ROLES } from "korvessa-utilities/constants/permissions";
import { beforeEach, expect, test, vi } from "vitest";

const labels = getCollection(COLLECTIONS_NAMES.LABELS);
const labelSets = getCollection(COLLECTIONS_NAMES.LABEL_SETS);
const attributes = getCollection(COLLECTIONS_NAMES.PROFILES_ATTRIBUTES);
const profiles = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES);
/**
 * For fixtures that are to be stored just as given, without the effects that hooks would add.
 */
const noHooks = { noHooks: true };

const communityId = randomId();
const collectionName = COLLECTIONS_NAMES.PEOPLE_PROFILES;
const owned = { communityId, collectionName } as const;
/**
 * Assigned in beforeEach, so it may be read only inside tests. Constants built at module level,
 * such as owned, cannot contain it.
 */
let labelSetId = "";

beforeEach(() => {
  // The store has to be set up first, since the set below is written into it.
  testStore();
  vi.spyOn(console, "log").mockReturnValue(undefined);
  labelSetId = labelSets.findOrCreate({ ...owned, name: "Ribbons" });
});

test("labels are there once, in order, counted, and suggested where somebody asked for it", () => {
  const attributeId = attributes.insert({
    ...owned,
    type: "Labels",
    label: "Ribbons",
    labelSetId,
    isRibbons: true,
  });
  const find = (name: string, _addToSuggestedLabels = false) =>
    labels.findOrCreate({ ...owned, labelSetId, name, _addToSuggestedLabels });
  const [press, speaker] = [find("Press"), find("Speaker", true)];
  // Press is present already, so its id comes back and the wish to have it suggested has no
  // effect: findOrCreate hands that wish only to an insert. Hence only Speaker is suggested below.
  expect(find("Press", true)).toBe(press);
  expect(labels.find({}, { sort: { position: 1 } }).map(({ _id, position }) => [_id, position])).toEqual([
    [press, 0],
    [speaker, 1],
  ]);
  expect(
    attributes
      .findOne(attributeId)
      ?.getLabels()
      .map(({ name }) => name),
  ).toEqual(["Speaker"]);
  // This gives the labels of the whole set, while getLabels above gives only the suggested ones.
  expect(attributes.findOne(attributeId)?.getLabelSetLabelsIds()).toEqual([press, speaker]);
  expect(labelSets.findOne(labelSetId)?.labelsCount).toBe(2);

  // The random id in the middle belongs to no label. It must keep its place as undefined in the
  // first list below, while ribbonLabels leaves it out and puts Press before Speaker, in line with
  // their positions 0 and 1.
  const id = profiles.insert(
    { ...owned, personId: randomId(), labelsIds: [speaker, randomId(), press] },
    noHooks,
  );
  // This profile carries Press too, but in another community, so usedCount must come to 1 and not
  // 2.
  profiles.insert({ communityId: randomId(), personId: randomId(), labelsIds: [press] }, noHooks);
  const profile = profiles.findOne(id);
  expect(profile?.getLabelsAndSortByLabelsIds().map((label) => label?.name)).toEqual([
    "Speaker",
    undefined,
    "Press",
  ]);
  expect(profile?.ribbonLabels().map(String)).toEqual(["Press", "Speaker"]);
  labels.invalidateCounts({ _id: press });
  labels.countNeedsToBeCounted();
  expect(labels.findOne(press)?.usedCount).toBe(1);

  labels.remove(speaker);
  expect(attributes.findOne(attributeId)?.suggestedLabelsIds).toEqual([]);
  // Forms ask for it in the same way.
  const asked = { addToAttributeSuggestedLabels: true };
  // An update and an insert both lead to suggestWhereAsked, so Press becomes suggested here
  // although it was not when findOrCreate found it.
  labels.update(press, { $set: asked });
  const guest = labels.insert({ ...owned, labelSetId, name: "Guest", ...asked });
  expect(attributes.findOne(attributeId)?.suggestedLabelsIds).toEqual([press, guest]);
  labels.remove(guest);
  // Three labels were made and two of them, Speaker and Guest, are gone.
  expect(labelSets.findOne(labelSetId)?.labelsCount).toBe(1);
});

test("who carried a label that stood for a role has the roles of those without one when it is removed", async () => {
  const attribute = { ...owned, type: "Labels", label: "Ribbons", labelSetId, isUsedForPermissions: true };
  attributes.insert(attribute);
  const press = labels.findOrCreate({ ...owned, labelSetId, name: "Press" });
  const id = profiles.insert({ communityId, personId: randomId(), labelsIds: [press] }, { communityId });
  const roles = getCollection(COLLECTIONS_NAMES.PERMISSIONS_ROLES);
  // With findOrCreate the test gets the id whether or not the role exists by now.
  const noRole = roles.findOrCreate({ communityId, name: SOURCE_ROLES.NO_ROLE });
  expect(profiles.findOne(id)?.rolesIds).not.toContain(noRole);
  // The set is removed, not the label: its beforeRemove hook removes Press, and the hook of the
  // labels then takes Press from the profile.
  labelSets.remove({ _id: labelSetId });
  startJobs();
  await vi.waitFor(() => expect(profiles.findOne(id)).toMatchObject({ labelsIds: [] }));
  const { rolesIds = [] } = profiles.findOne(id) ?? {};
  expect(rolesIds).toContain(noRole);
  // Each id left on the profile must belong to a stored role. An id of the role that went with the
  // label would make the count smaller than the list.
  expect(roles.find({ _id: { $in: rolesIds } }).count()).toBe(rolesIds.length);
});

test("who carries a searchable label is found by its present name alone", async () => {
  const ribbons = { ...owned, type: "Labels", label: "Ribbons", labelSetId, isSearchable: true };
  const attributeId = attributes.insert(ribbons);
  const press = labels.findOrCreate({ ...owned, labelSetId, name: "Press" });
  profiles.insert({ communityId, personId: randomId(), labelsIds: [press] });
  const search = (value: string) =>
    profiles.findBy("search", { communityId, searchBy: [{ field: "_searchCache.value", value }] }).count();
  // Hits for the old and the new name, in that order: [1, 0] means that the profile is found as
  // press and not as media.
  const found = () => ["press", "media"].map(search);
  expect(found()).toEqual([1, 0]);
  // Jobs start only after the first check, which therefore shows what the insert alone has made
  // searchable.
  startJobs();
  labels.update(press, { $set: { name: "Media" } });
  await vi.waitFor(() => expect(found()).toEqual([0, 1]));
  // Switching the attribute off must make the label unfindable, and switching it on must bring it
  // back under its new name: first [0, 0], then [0, 1].
  for (const isSearchable of [false, true]) {
    attributes.update(attributeId, { $set: { isSearchable } });
    await vi.waitFor(() => expect(found()).toEqual([0, Number(isSearchable)]));
  }
  labels.remove(press);
  await vi.waitFor(() => expect(found()).toEqual([0, 0]));
});

test("nobody is found by what stood in a searchable field that has been removed", async () => {
  const fields = { ...owned, type: "String", isSearchable: true };
  // Only labels are given here. The profile below and the removals rely on the attributes being
  // named hobby and motto.
  for (const label of ["Hobby", "Motto"]) attributes.insert({ ...fields, label });
  profiles.insert({ communityId, personId: randomId(), hobby: "Rowing", motto: "Slowly" });
  const search = (value: string) =>
    profiles.findBy("search", { communityId, _searchCache: [{ value }] }).count();
  const found = () => ["rowing", "slowly"].map(search);
  expect(found()).toEqual([1, 1]);
  startJobs();
  // One of two fields goes first, to show that the value of the other is still found.
  attributes.remove({ name: "hobby" });
  await vi.waitFor(() => expect(found()).toEqual([0, 1]));
  attributes.remove({ name: "motto" });
  await vi.waitFor(() => expect(found()).toEqual([0, 0]));
});

test("the labels that people get by their part in a meeting are known", () => {
  const label = labels.findOrCreate({ ...owned, labelSetId, name: "Speaker" });
  const roles = getCollection(COLLECTIONS_NAMES.MEETINGS_ROLES);
  // The attendee entry has no second element, so its labelId is undefined and the role leads to no
  // label.
  for (const [name, labelId] of [["speaker", label], ["attendee"]])
    roles.insert({ communityId, name, key: name, labelId }, noHooks);
  const find = (...keys: string[]) =>
    labels.findLabelsByMeetingRoles(communityId, keys).map(({ _id }) => _id);
  // The last call passes no keys at all and must give an empty list, not every label.
  expect([find("speaker", "attendee"), find("attendee"), find()]).toEqual([[label], [], []]);
  // The role outlives its label and loses only the reference to it.
  labels.remove(label);
  expect(roles.findOne({ communityId, key: "speaker" })).not.toHaveProperty("labelId");
});

test("label sets are told with what their attributes say of them", () => {
  const other = labelSets.findOrCreate({ ...owned, name: "Tags" });
  const attributeId = attributes.insert({
    ...owned,
    type: "Labels",
    label: "Ribbons",
    labelSetId,
    isColorCoding: true,
  });
  const sets = labelSets.find({}).fetch();
  // For arrays toMatchObject compares length and order too, so the set without an attribute must
  // come back in second place.
  expect(withColorCodingAttributeData({ labelSets: sets })).toMatchObject([
    { _id: labelSetId, name: "Ribbons", isColorCoding: true, attributeId },
    { _id: other, name: "Tags" },
  ]);
  // The default selector copies the whole attribute, yet _id must still be that of the set.
  expect(withAttributeData({ labelSets: sets })[0]).toMatchObject({ _id: labelSetId, label: "Ribbons" });
  expect(withAttributeData({ labelSets: [] })).toEqual([]);
});

// Each row holds the fields given and those that must be there afterwards. In the second row a
// ratingCount of 10 is kept, while the first row gets 5 because none was given.
test.each([
  [
    { type: "Rating" },
    { type: "Rating", ratingCount: 5, ratingIconType: "far fa-star", ratingIconSize: "fa-1x" },
  ],
  [
    { type: "Number", isRating: true, ratingCount: 10 },
    { type: "Number", ratingCount: 10 },
  ],
  [{ type: "Boolean" }, { type: "Boolean", filterType: "Boolean" }],
  [
    { type: "String", filterType: "text" },
    { type: "String", filterType: "text" },
  ],
])("an attribute %j begins as %j", (given, expected) => {
  const fields = setupDefaultValues(given);
  expect(fields).toMatchObject(expected);
  // Needs a check of its own, since toMatchObject ignores surplus keys.
  expect(fields).not.toHaveProperty("isRating");
});
