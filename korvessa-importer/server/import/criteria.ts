/*
 * Builds from a run's settings one function that sorts rows into removed, ignored and imported. An
 * unknown operation throws while that function is built, before any row is judged.
 */
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import { cellOf } from "korvessa-importer/server/import/row";
import type { Fields } from "korvessa-platform/ejson";
import type { ImportRun } from "korvessa-schema/models/data-import/import-run/import-run";
import { toString } from "korvessa-vendor/lodash";

const CHECKS: Readonly<Record<string, (cell: string, value: string) => boolean>> = {
  equals: (cell, value) => cell === value,
  notEquals: (cell, value) => cell !== value,
  // An empty value is contained in every cell, so without a value this holds for all rows, and
  // notContains for none.
  contains: (cell, value) => cell.includes(value),
  notContains: (cell, value) => !cell.includes(value),
  isEmpty: (cell) => cell === "",
  isNotEmpty: (cell) => cell !== "",
};

type Criterion = (record: Readonly<Fields>) => boolean;

/**
 * Null and undefined become "", and so does a cell of spaces: all of them count as empty.
 */
const normalize = (value: unknown): string => toString(value).trim().toLowerCase();

function criterion(column = "", operation = "equals", value = ""): Criterion {
  const check = Object.hasOwn(CHECKS, operation) ? CHECKS[operation] : undefined;
  if (!check)
    throw new ImporterError(
      "Invalid Criterion",
      `"${operation}" is none of ${Object.keys(CHECKS).join(", ")}`,
    );
  return (record) => check(normalize(cellOf(record, column)), normalize(value));
}

export type Fate = "import" | "remove" | "ignore";

/** What is to become of each row: its record is removed, it is left out, or it is imported. */
export function fateOf(settings: ImportRun["importSettings"] = {}): (record: Readonly<Fields>) => Fate {
  const removes = settings.applyRemoveCriteria
    ? criterion(
        settings.removeCriteriaFieldName,
        settings.removeCriteriaCheckOperation,
        settings.removeCriteriaFieldValue,
      )
    : () => false;
  const matches = settings.applyImportCriteria
    ? criterion(
        settings.importCriteriaFieldName,
        settings.importCriteriaCheckOperation,
        settings.importCriteriaFieldValue,
      )
    : () => true;
  // With "ignore", a match compares true with false and is left out, while the others are
  // imported. Without import criteria every row matches, so this must be true, or a leftover
  // "ignore" would drop them all.
  const isImported = settings.importCriteriaOperation !== "ignore" || !settings.applyImportCriteria;
  return (record) => {
    if (removes(record)) return "remove";
    return matches(record) === isImported ? "import" : "ignore";
  };
}
