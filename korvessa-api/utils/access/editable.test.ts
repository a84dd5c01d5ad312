/*
 * Checks that `editableByMembers` drops a field that the schema knows but the method's list lacks,
 * and names it in a warning.
 */
import { expect, test, vi } from "vitest";

// Static imports would run before this assignment, so the modules below are loaded with `await
// import`.
globalThis.korvessaSettings = { public: { environment: "development" } };

await import("korvessa-collections/collections");
const { editableByMembers } = await import("korvessa-api/utils/access/editable");
const { testStore } = await import("korvessa-platform/store/testing");
const { default: schema } = await import("korvessa-schema/models/organizations/profile");

test("whoever forgets a new field in a method's list is told its name", () => {
  testStore();
  const warn = vi.spyOn(console, "warn").mockReturnValue(undefined);
  const record = { collectionName: "organizations-profiles", communityId: "fair", schema } as const;
  // One name is warned of: `name` is listed, `labelsIds` is exempt, `unknown` is not in the
  // schema.
  const given = { name: "Cranes", enabledForLeadRetrieval: true, labelsIds: [], unknown: 1 };
  expect(editableByMembers(given, { ...record, fields: ["name"] })).toEqual({
    name: "Cranes",
    labelsIds: [],
  });
  expect(warn.mock.calls).toEqual([
    [expect.stringMatching(/organizations-profiles: enabledForLeadRetrieval$/)],
  ]);
});
