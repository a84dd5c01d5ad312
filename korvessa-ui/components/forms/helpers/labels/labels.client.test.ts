/*
 * Follows labels through a form and back: where their value is kept, how stored ones are grouped
 * by label set, and how unchanged ones are told from changes.
 */
import { formValueName, toFormValues } from "korvessa-ui/components/forms/helpers/labels";
import {
  existingLabelIds,
  updatedLabels,
} from "korvessa-ui/components/forms/helpers/labels/from-form-values";
import { expect, test } from "vitest";

// The third row leaves "tags" out of the path, as labels go by their label set; an empty prefix
// adds no dot.
test.each([
  [{ type: "String", name: "title", formPrefix: "profile" }, "profile.title"],
  [{ type: "String", name: "title", formPrefix: "" }, "title"],
  [{ type: "Labels", name: "tags", labelSetId: "S", formPrefix: "profile" }, "profile._labels.S"],
])("a form keeps the value of %j at %s", (attribute, expected) => {
  expect(formValueName(attribute)).toBe(expected);
});

test("a form gives back the labels that it got, and tells apart those that were made or changed in it", () => {
  const labels = [
    { _id: "a", name: "A", color: "#ff0000", labelSetId: "one" },
    { _id: "c", name: "C", labelSetId: "two" },
  ];
  const held = toFormValues(labels);
  expect(existingLabelIds(held)).toEqual(["a", "c"]);
  // One set holds a list with a gap and the other a single entry, since both shapes have to be
  // read.
  const changed = {
    one: [
      ...(held["one"] ?? []),
      null,
      { key: "b", value: "Better", isUpdated: true },
      { value: "New", color: "#00ff00", isUpdated: true },
      { key: "d", value: "", isUpdated: true },
    ],
    two: held["two"]?.[0],
  };
  expect(existingLabelIds(changed)).toEqual(["a", "c"]);
  // The entry "d" is missing because its text is empty.
  expect(updatedLabels(changed)).toEqual([
    { _id: "b", labelSetId: "one", label: "Better", color: undefined },
    { _id: undefined, labelSetId: "one", label: "New", color: "#00ff00" },
  ]);
});
