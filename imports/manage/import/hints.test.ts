import { hintAtIds, hintAtPictures } from "imports/manage/import/hints";
import { expect, test } from "vitest";

test.each([
  ["otto.jpg", 1],
  ["www.pictures.example/otto.jpg", 1],
  ["https://pictures.example/otto.jpg", 0],
  ["/uploads/otto", 0],
  ["", 0],
])("a picture at %j brings %i hints", (Portrait, count) => {
  const records = [{ Name: "Otto", Portrait }];
  expect(hintAtPictures(records, { Name: "firstName", Portrait: ["photo"] })).toHaveLength(count);
});

test.each([
  [["Registration ID", "Name"], {}, "people-profiles", ['"Registration ID"']],
  [["sessionId", "Title"], {}, "meetings", ["No column has ids", '"sessionId"']],
  [["Title", "Paid", "Valid"], {}, "meetings", ["No column has ids"]],
  [["Id", "Order ID"], { Id: "externalId" }, "meetings", []],
  [["Exhibitor ID"], { "Exhibitor ID": "" }, "organizations-profiles", []],
] as const)(
  "of the columns %j with %j, %s are told how to name their ids",
  (columns, mappings, kind, told) => {
    const records = [Object.fromEntries(columns.map((column) => [column, "1"]))];
    const hints = hintAtIds(records, mappings, { collectionName: kind }).flatMap(({ items }) => items);
    expect(hints).toEqual(told.map((text) => expect.stringContaining(text)));
  },
);
