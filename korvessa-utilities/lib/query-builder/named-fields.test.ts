/*
 * Runs namesOnlyFieldsOf over a table of field choices and terms. Each row gives a choice, the
 * terms and whether every field they name stays within the choice. Rows differ in the key that
 * carries the field, in how its path is written, and in whether the choice hides or shows fields.
 */
import { expect, test } from "vitest";
import type { FieldChoice } from "korvessa-platform/documents/types";
import { namesOnlyFieldsOf } from "korvessa-utilities/lib/query-builder/named-fields";

/**
 * With zeros a path is refused in both directions: "emails.address" itself, and "emails", which
 * contains it.
 */
const hidden = { services: 0, "emails.address": 0 } as const;
/**
 * With ones only the path or something beneath it passes, so "membership" fails although
 * "membership.isVisible" is shown.
 */
const shown = { name: 1, "membership.isVisible": 1 } as const;
const by = (field: string) => ({ searchBy: [{ field, value: "a", comparator: "$regex" }] });

// Numbers are dropped before comparing: "emails.0.address" becomes "emails.address" and is
// refused. "_searchCache.value" passes only in a search with $regex.
test.each<[FieldChoice, object, boolean]>([
  [hidden, by("name"), true],
  [hidden, by("searchAll"), true],
  [{ _searchCache: 0 }, by("_searchCache.value"), true],
  [{ _searchCache: 0 }, { sortBy: { field: "_searchCache.value", comparator: "$regex", order: 1 } }, false],
  [{ _searchCache: 0 }, { searchBy: [{ field: "_searchCache.value", comparator: "$gt" }] }, false],
  [hidden, by("services.password.hash"), false],
  [hidden, by("emails"), false],
  [hidden, by("emails.0.address"), false],
  [hidden, by(" services.password"), false],
  [hidden, { sortBy: { field: "services.resume\t", order: 1 } }, false],
  [hidden, { findWithinRange: [{ field: ["services"], gt: 1 }] }, false],
  [hidden, { excludeBlank: " services" }, false],
  [hidden, { searchBy: [{ field: "emails", value: "a", elemMatch: { valueKey: "verified" } }] }, false],
  [
    { "phones.code": 0 },
    {
      searchBy: [
        { field: "phones", elemMatch: { valueKey: "number", elemFilters: [{ code: { $gt: "a" } }] } },
      ],
    },
    false,
  ],
  [
    { "emails.address": 1, "emails.verified": 1 },
    { searchBy: [{ field: "emails.address", elemMatch: { valueKey: "x" } }] },
    true,
  ],
  [hidden, { sortBy: [{ field: "services.resume", order: 1 }] }, false],
  [hidden, { findWithinRange: [{ field: "services.at", gt: 1 }] }, false],
  [hidden, { findWithinRange: { startsAtField: "startsAt", endsAtField: "services.at" } }, false],
  [hidden, { excludeBlank: ["name"], excludePresent: "services" }, false],
  [hidden, { filters: { $or: [{ name: "a" }, { $and: [{ "emails.address": "b" }] }] } }, false],
  [shown, { ...by("membership.isVisible"), communityId: "x" }, true],
  [shown, by("membership"), false],
])("with the fields %j, %j stays within them: %s", (choice, terms, stays) => {
  expect(namesOnlyFieldsOf(choice, { ...terms })).toBe(stays);
});
