/*
 * Pins down which parts of a poll are reported as missing, and which options are sent for each
 * type of question. Both tests call plain functions with small values, without a page or
 * collections.
 */
import { toUpsert, validateSurvey } from "korvessa-ui/components/surveys/form/values";
import { expect, test } from "vitest";

const named = { editSurvey: { name: "Lunch" } };
const choice = { type: "Labels", label: "What?" };
const place = { communityId: "community", entityId: "talk", entityCollectionName: "meetings" };

test.each([
  [{}, ["editSurvey", "editAttribute"]],
  [{ ...named, editAttribute: choice, editLabelsAttribute: [] }, ["editLabelsAttribute"]],
  [{ ...named, editAttribute: choice, editLabelsAttribute: [{ value: "Soup" }] }, []],
  [{ ...named, editAttribute: { type: "String", label: "What?" }, editLabelsAttribute: [] }, []],
])("of %j there is wrong: %j", (values, expected) => {
  expect(Object.keys(validateSurvey(values))).toEqual(expected);
});

test("a question that is answered in words takes no options along", () => {
  // The single question has no id, so its options are found under its index, 0. The same option is
  // given to both types, so the type alone makes the difference.
  const values = { ...named, attributes: [{}], editLabelsAttribute: [{ value: "Soup", color: "#ff0000" }] };
  const labelsOf = (editAttribute: object) =>
    toUpsert({ ...values, editAttribute: { ...editAttribute } }, place).labelsByAttribute;
  expect(labelsOf(choice)).toMatchObject({ 0: [{ name: "Soup", color: "#ff0000" }] });
  expect(labelsOf({ type: "String" })).toEqual({ 0: [] });
});
