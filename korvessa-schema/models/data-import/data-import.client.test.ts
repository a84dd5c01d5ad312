/*
 * Stubs the global `cordova` before the schemas are imported, since they choose their fields while
 * their modules load; static imports would run before the stub.
 */
import { expect, test, vi } from "vitest";

test("the phone app's import jobs tell their state only", async () => {
  vi.stubGlobal("cordova", {});
  const { default: importJobSchema } =
    await import("korvessa-schema/models/data-import/import-job/import-job");
  const { getIntegrationSchema } = await import("korvessa-schema/models/data-import/import-job/feed-info");
  expect(importJobSchema.clean({ status: "queued", feedInfo: { name: "a" }, frequencyInMin: 5 })).toEqual({
    status: "queued",
  });
  expect(getIntegrationSchema()).toEqual({});
});
