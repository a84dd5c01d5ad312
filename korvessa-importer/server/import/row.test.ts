import { rowReader } from "korvessa-importer/server/import/row";
import { testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { expect, test } from "vitest";

test.each([
  ["membership.isVisible", "Yes", true],
  ["membership.isVisible", 0, false],
  ["membership.isVisible", "TRUE", true],
  // The field itself refuses it.
  ["membership.isVisible", "maybe", "maybe"],
  ["gender", "Female ", "female"],
  ["description", "Berths\r\nand 1 < 2 lighthouses\n", "Berths<br/>and 1 < 2 lighthouses"],
  ["description", "<p>Berths\nand ropes</p>", "<p>Berths\nand ropes</p>"],
])("%s is read from %j", (field, cell, value) => {
  const { communityId } = testEvent();
  const collectionName = field === "description" ? "organizations-profiles" : "people-profiles";
  const read = rowReader({ communityId, collectionName, mappings: { Column: field } });
  expect(read({ Column: cell }).fields).toEqual({ [field]: value });
});

test("nothing is read in a time zone that there is not", () => {
  const { communityId } = testEvent();
  const reading = { communityId, collectionName: "meetings", mappings: { Starts: "startsAt" } } as const;
  expect(() => rowReader({ ...reading, timeZone: "Europe/Olso" })).toThrow("No Time Zone");
});
