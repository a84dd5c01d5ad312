/*
 * Checks that describeRow begins with the cells that identify a row, in its own order of fields,
 * and fills up with the others.
 */
import { describeRow } from "imports/manage/import/report";
import { expect, test } from "vitest";

test.each([
  [
    { Order: "membership.externalId", Mail: "email", First: "firstName" },
    {
      Order: 5003,
      Day: "2027-02-04",
      Ticket: "Standard",
      Status: "cancelled",
      First: "Ada",
      Mail: "ada@a.example",
    },
    "Ada, ada@a.example, 5003, 2027-02-04",
  ],
  [
    { "Times.Start": ["startsAt"], Title: "name" },
    { Track: "Water", Code: "", Title: "Opening", Times: null },
    "Opening, Water",
  ],
])("a row that fills %j is shown by what it is known by", (mappings, inputRow, shown) => {
  // Trimming drops the indent that describeRow puts before each row.
  expect(describeRow({ inputRow }, mappings).trim()).toBe(shown);
});
