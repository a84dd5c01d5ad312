import { fetchFrom } from "korvessa-importer/server/adapters/testing/fetch-from";
import { Refusal, startOutsideSystem } from "korvessa-importer/server/adapters/testing/outside-system";
import { expect, test } from "vitest";

const EXPORTS: Readonly<Record<string, unknown>> = {
  "/api/Export/GetAttendees": [
    { FirstName: "Ada", Email: "ada@example.org", Country: "UK", Type: "Member" },
    { FirstName: "Bo", Email: "" },
  ],
  "/api/Export/GetSpeakers": [
    { First_Name: "Old", EMail: "ada@example.org", Bio: "Old" },
    { First_Name: "A.", EMail: "ada@example.org", Country_Code: "FR", Bio: "Writes", Type: "Speaker" },
    { First_Name: "Nobody", EMail: "", Bio: "Unknown" },
    { First_Name: "Cy", EMail: "cy@example.org" },
  ],
};

const start = (exports = EXPORTS) =>
  startOutsideSystem(({ path, headers }) => {
    if (headers["authorization"] !== `Basic ${Buffer.from("ada:p:ss").toString("base64")}`)
      throw new Refusal(401);
    return exports[path] ?? "null";
  });

const read = (baseUrl: string, given: object = {}, password = "p:ss") =>
  fetchFrom("PERSONIFY", "People", {
    settings: { baseUrl, meetingCode: "A&B", username: "ada", password },
    ...given,
  });

test("attendees gain what is known of them as speakers, and keep what they say of themselves", async () => {
  const { root } = await start();
  const { jsonArray } = await read(root);
  expect(jsonArray).toMatchObject([
    { FirstName: "Ada", Country: "UK", Bio: "Writes", Type: "Speaker", PimaryPhone: null },
    { FirstName: "Bo", Bio: null },
  ]);
  expect(jsonArray.map((record) => Object.keys(record).length)).toEqual([26, 26]);
});

test.each([
  [{ afterDate: new Date("2030-01-15T14:00:00Z") }, "2030-01-15 09:00:00"],
  [{ afterDate: new Date("2030-01-15T14:00:00Z"), isTest: true }, "1970-01-01 00:00:00"],
  [{}, "1970-01-01 00:00:00"],
])("%j asks for what has changed since %s", async (given, lastImportDateTime) => {
  const { root, requests } = await start({});
  expect((await read(root, given)).jsonArray).toEqual([]);
  const query = { meetingCode: "A&B", json: "T", lastImportDateTime };
  expect(requests.map((request) => request.query)).toEqual([query, query]);
});

test("a refused password and an answer without a list fail the import", async () => {
  const { root } = await start({ "/api/Export/GetAttendees": { Message: "No such meeting" } });
  await expect(read(root, {}, "old")).rejects.toThrow("401");
  await expect(read(root)).rejects.toMatchObject({ detail: expect.stringContaining("GetAttendees") });
});
