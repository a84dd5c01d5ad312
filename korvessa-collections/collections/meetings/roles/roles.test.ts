/*
 * Checks what becomes of the label that a form describes when a role is inserted or updated: the
 * stored label, the permission that goes with it and its reuse. The steps build on each other, so
 * their order matters: the same role goes in before and after the community has ribbons, and a
 * second role then takes over the label of the first.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { expect, test } from "vitest";

test("a role brings its label along, with which people see rehearsals", () => {
  const { communityId } = testEvent();
  const roles = getCollection("meetings-roles");
  const labels = getCollection("labels");
  const role = { communityId, name: "Moderator", _label: { name: "On stage", communityId: "elsewhere" } };
  // Without ribbons there is no place for the label.
  expect(roles.findOne(roles.insert(role))).not.toHaveProperty("labelId");

  const collectionName = "people-profiles";
  const labelSetId = getCollection("labels-labelSets").insert({
    communityId,
    collectionName,
    name: "Ribbons",
  });
  const ribbons = {
    communityId,
    collectionName,
    labelSetId,
    isRibbons: true,
    type: "Labels",
    label: "Ribbons",
  };
  // From here on a described label has a place, because the helper looks for an attribute with
  // isRibbons and takes its labelSetId.
  getCollection("profiles-attributes").insert(ribbons, { noHooks: true, validate: false });
  const found = roles.findOne(roles.insert(role));
  expect(found).toMatchObject({ key: "moderator" });
  // The community "elsewhere" in the description has no effect: the fields of OWN_PLACE are
  // dropped and the role's own community is put in.
  expect(found?.getLabel()).toMatchObject({ name: "On stage", communityId, labelSetId, collectionName });
  expect(roles.findLabels({ communityId }).map(({ name }) => name)).toEqual(["On stage"]);
  const source = getCollection("permissions-roles").findOne({ labelId: found?.labelId });
  expect(getCollection("permissions").find({ sourceIds: source?._id }).fetch()).toMatchObject([
    { can: ["read"], group: "meetings" },
  ]);

  const other = roles.insert({ communityId, name: "Chair" });
  // The key holds the label's id here. Without an _id the helper looks the key up as an id, so it
  // finds the present label and the count below stays at one.
  roles.update(other, { $set: { _label: { key: found?.labelId } } });
  expect(roles.findOne(other)?.labelId).toBe(found?.labelId);
  expect(labels.find({ labelSetId }).count()).toBe(1);
});
