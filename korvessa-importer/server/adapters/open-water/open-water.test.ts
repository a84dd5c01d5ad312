import { fetchFrom } from "korvessa-importer/server/adapters/testing/fetch-from";
import { Refusal, startOutsideSystem } from "korvessa-importer/server/adapters/testing/outside-system";
import { expect, test } from "vitest";

const submitted = (name: string, email: string, institution?: string) => ({
  roundSubmissions: [
    {
      submissionFieldValues: [
        { alias: "presentingAuthorNameAdminOnly", value: name },
        { alias: "presentingAuthorEmailAdminOnly", value: email },
        ...(institution ? [{ alias: "presentingAuthorInstitution", value: institution }] : []),
      ],
    },
    { submissionFieldValues: [{ alias: "presentingAuthorNameAdminOnly", value: "Second Round" }] },
  ],
});

const APPLICATIONS: Readonly<Record<string, object>> = {
  1: submitted("Ada Lovelace", "ada@example.org"),
  2: submitted("Bo", "bo@example.org"),
  3: submitted("Ada  King Lovelace ", "ada@example.org", "College"),
  4: { roundSubmissions: [] },
  5: submitted("Cy Young", ""),
  6: submitted("Di Yun", ""),
};
const SESSIONS: Readonly<Record<string, number[]>> = { 10: [1, 2], 11: [2, 3], 12: [4, 5], 13: [6] };

/** Its pages have two items at most. */
const start = () =>
  startOutsideSystem(({ path, query, headers }) => {
    if (headers["x-clientkey"] !== "client" || headers["x-apikey"] !== "key") throw new Refusal(401);
    const application = APPLICATIONS[path.replace("/Applications/", "")];
    if (application) return application;
    const ids = path === "/Sessions" ? Object.keys(SESSIONS) : (SESSIONS[query["sessionId"] ?? ""] ?? []);
    const from = Number(query["pageIndex"]) * 2;
    return { items: ids.slice(from, from + 2).map((id) => ({ id })) };
  }, "openWater");

const settings = { clientKey: "client", apiKey: "key", programId: "7" };

test("each presenting author is one person, as last submitted", async () => {
  const { requests } = await start();
  const afterDate = new Date("2030-01-15T14:00:00Z");
  const { jsonArray, rawData } = await fetchFrom("OPEN_WATER", "People", { settings, afterDate });
  expect(jsonArray).toEqual([
    { FirstName: "Ada", LastName: "Lovelace", Email: "ada@example.org", Institution: "College" },
    { FirstName: "Bo", Email: "bo@example.org", Institution: null },
    { Email: null, Institution: null },
    { FirstName: "Cy", LastName: "Young", Email: "", Institution: null },
    { FirstName: "Di", LastName: "Yun", Email: "", Institution: null },
  ]);
  expect(JSON.parse(rawData)).toHaveLength(6);
  expect(requests[0]?.query).toMatchObject({
    programId: "7",
    lastModifiedSinceUtc: "2030-01-15T14:00:00.000Z",
  });
});

test("a trial reads one page of sessions; refused keys and an answer without a list fail the import", async () => {
  const { requests } = await start();
  await fetchFrom("OPEN_WATER", "People", { settings, isTest: true });
  expect(requests.filter(({ path }) => path === "/Sessions")).toHaveLength(1);
  const refused = fetchFrom("OPEN_WATER", "People", { settings: { ...settings, apiKey: "old" } });
  await expect(refused).rejects.toThrow("401");
  await startOutsideSystem(() => ({ message: "No such program" }), "openWater");
  await expect(fetchFrom("OPEN_WATER", "People", { settings })).rejects.toThrow("Unreadable Answer");
});
