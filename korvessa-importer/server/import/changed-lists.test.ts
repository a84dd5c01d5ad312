import { startOutsideSystem } from "korvessa-importer/server/adapters/testing/outside-system";
import { runImport } from "korvessa-importer/server/import/run-import";
import { testEvent } from "korvessa-collections/collections/meetings/testing/event";
import type Profile from "korvessa-collections/models/people/profile";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { beforeEach, expect, test, vi } from "vitest";

const jobs = getCollection("import-jobs");
const profiles = getCollection("people-profiles");

let event: ReturnType<typeof testEvent>;

beforeEach(() => {
  event = testEvent();
  vi.spyOn(console, "log").mockReturnValue(undefined);
});

/** A list that comes again and again; its rows go out where their column "State" says "off". */
async function startList(dataModelName: string, mappings: Readonly<Record<string, string>>) {
  const file = { text: "" };
  const { root } = await startOutsideSystem(() => file.text);
  const id = jobs.insert({
    communityId: event.communityId,
    dataModelName,
    dataSource: "FileUpload",
    status: "queued",
    fileInfo: { fileType: "CSV", fileUrl: root },
    fieldMappings: { mappings },
    importSettings: {
      applyRemoveCriteria: true,
      removeCriteriaFieldName: "State",
      removeCriteriaCheckOperation: "equals",
      removeCriteriaFieldValue: "off",
    },
  });
  return async (text: string, signal = new AbortController().signal): Promise<Readonly<Fields>> => {
    file.text = text;
    await runImport(id, { signal });
    return { ...jobs.findOne(id) };
  };
}

const known = (externalId: string): Profile | undefined =>
  profiles.findOne({
    communityId: event.communityId,
    removedAt: null,
    "membership.externalId": externalId,
  });

test("somebody new without an address is not taken for one who has cancelled", async () => {
  const people = await startList("People", {
    Id: "membership.externalId",
    First: "firstName",
    Mail: "email",
  });
  await people("Id,First,Mail\n1,Ada,ada@example.org");
  const ada = known("1");
  const { lastRunSummary } = await people("Id,First,State\n1,Ada,off\n3,Carl,");
  expect(lastRunSummary).toMatchObject({ addedCount: 1, removedCount: 1 });
  expect(known("3")?.personId).not.toBe(ada?.personId);
});
