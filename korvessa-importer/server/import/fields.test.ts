/*
 * Checks which fields a column fills by its name alone, and which it fills only when a mapping
 * says so. Each test takes a community of its own from testEvent, adds the label sets or
 * attributes it needs, and has findTargets gather what columns can fill there. matchColumns then
 * pairs column names with those targets, while fieldFinder and rowReader show the way of a name
 * that somebody has mapped. The last test goes through completeMappings, where the other columns
 * count too.
 */
import { fieldFinder, findTargets, matchColumns } from "korvessa-importer/server/import/fields";
import { completeMappings } from "korvessa-importer/server/import/mappings";
import { rowReader } from "korvessa-importer/server/import/row";
import { testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { getCollection } from "korvessa-platform/collection/registry";
import { PHONE_NUMBER_ATTRIBUTE } from "korvessa-utilities/constants/community-feature-hooks";
import { expect, test } from "vitest";

test("of two label sets with one name a column fills the one that people see", () => {
  const { communityId } = testEvent();
  const owned = { communityId, collectionName: "meetings" } as const;
  const sets = getCollection("labels-labelSets");
  // The set that an attribute points to is inserted second on purpose: the first to claim a name
  // keeps it, so the test passes only if findTargets puts the shown set in front.
  const [, shown] = [sets.insert({ ...owned, name: "Themes" }), sets.insert({ ...owned, name: "Themes" })];
  getCollection("profiles-attributes").insert({
    ...owned,
    label: "Theme",
    type: "Labels",
    labelSetId: shown,
  });
  expect(matchColumns(["Themes"], findTargets(communityId, "meetings"), "meetings")).toEqual({
    Themes: [`labels.${shown}`],
  });
});

test("a column's name gives no right, and goes to what the event has itself under that name", () => {
  const { communityId } = testEvent();
  const owned = { communityId, collectionName: "people-profiles" } as const;
  const match = () =>
    matchColumns(["Event staff"], findTargets(communityId, owned.collectionName), owned.collectionName);
  // "Event staff" is a target of the kind "right", and matchColumns drops those before it looks up
  // any name.
  expect(match()).toEqual({});
  const asked = { ...owned, name: "eventStaff", label: "Event staff", type: "String" } as const;
  getCollection("profiles-attributes").insert(asked);
  expect(match()).toEqual({ "Event staff": ["eventStaff"] });
});

test("a phone number comes only by a column of which somebody has said so", () => {
  const { communityId } = testEvent();
  const collectionName = "people-profiles";
  getCollection("profiles-attributes").insert({ ...PHONE_NUMBER_ATTRIBUTE, communityId, collectionName });
  const targets = findTargets(communityId, collectionName);
  expect(matchColumns(["Phone", "Phone number", "Mobile"], targets, collectionName)).toEqual({});
  // Given all targets, fieldFinder still knows "Mobile" as another name of phoneNumber. Only
  // matchColumns holds it back, so a mapping can name the field.
  expect(fieldFinder(targets, collectionName)("Mobile")).toEqual(["phoneNumber"]);
  const read = rowReader({ communityId, collectionName, mappings: { Mobile: "phoneNumber" } });
  expect(read({ Mobile: "+47 1" }).fields).toEqual({ phoneNumber: "+47 1" });
});

test("a session's days and times are found in columns of their own", () => {
  const columns = ["Session Name", "Start Date", "Start Time", "End Date", "End Time"];
  const targets = findTargets(testEvent().communityId, "meetings");
  // Date and time are both other names of one field, so two columns lead to startsAt and two to
  // endsAt, in the order of the columns.
  expect(Object.values(matchColumns(columns, targets, "meetings")).flat()).toEqual([
    "name",
    "startsAt",
    "startsAt",
    "endsAt",
    "endsAt",
  ]);
});

test("a whole name fills what has no column of its own", () => {
  const collectionName = "people-profiles";
  const aim = { targets: findTargets(testEvent().communityId, collectionName), collectionName } as const;
  const match = (...columns: string[]) =>
    completeMappings([Object.fromEntries(columns.map((column) => [column, ""]))], {}, aim);
  expect(match("Name", "Given name")).toEqual({
    Name: ["firstName", "lastName"],
    "Given name": ["firstName"],
  });
  // With a column for each part of the name nothing is left for the whole one to fill, whereas
  // above the surname had no column.
  expect(match("Full name", "Given name", "Surname")).not.toHaveProperty("Full name");
});
