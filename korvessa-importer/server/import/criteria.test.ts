/*
 * Checks which fate criteria give to rows, on plain records and on ones read from CSV. The table
 * holds, for each settings object, the fates of the same three rows in their order.
 */
import { convertToJson } from "korvessa-importer/server/adapters/csv/csv-adapter";
import { fateOf } from "korvessa-importer/server/import/criteria";
import { expect, test } from "vitest";

const isPaid = {
  applyImportCriteria: true,
  importCriteriaFieldName: "status.fee",
  importCriteriaCheckOperation: "equals",
  importCriteriaFieldValue: "Paid",
};
const hasLeft = {
  applyRemoveCriteria: true,
  removeCriteriaFieldName: "left",
  removeCriteriaCheckOperation: "isNotEmpty",
};

test.each([
  [{}, ["import", "import", "import"]],
  [isPaid, ["import", "ignore", "import"]],
  [{ ...isPaid, importCriteriaOperation: "ignore" }, ["ignore", "import", "ignore"]],
  [{ ...isPaid, ...hasLeft }, ["import", "ignore", "remove"]],
])("%j decides what becomes of rows", (settings, fates) => {
  // The first and third match "Paid": case and outer spaces do not count, and a dotted name finds
  // a nested field as well as a flat one.
  const records = [{ status: { fee: " paid" } }, { status: {} }, { "status.fee": "PAID", left: "2030" }];
  expect(records.map(fateOf(settings))).toEqual(fates);
});

test("whom a formula has not found in another list can be called off", async () => {
  const records = await convertToJson("Paid\nyes\n#N/A\n");
  const isUnpaid = { removeCriteriaFieldName: "Paid", removeCriteriaFieldValue: "#N/A" };
  expect(records.map(fateOf({ applyRemoveCriteria: true, ...isUnpaid }))).toEqual(["import", "remove"]);
});

test("a criterion that nobody knows stops the import", () => {
  // Objects inherit "constructor", so a plain lookup would find a function here and not throw.
  expect(() => fateOf({ ...isPaid, importCriteriaCheckOperation: "constructor" })).toThrow(
    "Invalid Criterion",
  );
});
