/*
 * Runs the whole Eloqua import against an imitated service that knows one set of credentials and
 * makes up as many registrations as a test wants. The service records its requests, so the tests
 * can check the paging as well as the records.
 */
import { fetchFrom } from "korvessa-importer/server/adapters/testing/fetch-from";
import { Refusal, startOutsideSystem } from "korvessa-importer/server/adapters/testing/outside-system";
import { expect, test } from "vitest";

const settings = { siteName: "Site", username: "ada", password: "secret", partnerReference: "P 7" };
const authorization = `Basic ${Buffer.from("Site\\ada:secret").toString("base64")}`;

/** Has as many registrations. */
const startEloqua = (total: number) =>
  startOutsideSystem(({ path, query, headers }) => {
    // Wrong credentials get "null" here and no refusal, so the import has to notice by itself that
    // it was given no identity.
    if (path === "/id")
      return headers["authorization"] === authorization
        ? { urls: { base: `http://${headers["host"]}/tenant` } }
        : "null";
    if (headers["authorization"] !== authorization) throw new Refusal(401);
    if (path === "/tenant/api/REST/1.0/assets/customObject/62")
      return {
        fields: [
          { id: "1", name: "E-mail" },
          { id: "2", name: "City" },
        ],
      };
    if (path !== "/tenant/api/REST/1.0/data/customObject/62") throw new Refusal(404);
    const [count, page] = [Number(query["count"]), Number(query["page"])];
    // With a total of 1999 and 1000 to a page, page 2 has min(1000, 999) = 999 rows; page 3 would
    // come to -1, which the outer bound turns into none.
    const length = Math.max(0, Math.min(count, total - count * (page - 1)));
    // The second field has no `value`; the record must still have a City, with empty text.
    const fieldValues = [{ id: "1", value: `a${page}@example.org` }, { id: "2" }];
    return { elements: Array.from({ length }, () => ({ fieldValues })) };
  }, "eloqua");

test.each([
  [1999, {}, 2, 1999, "-1"],
  [2000, { afterDate: new Date("2030-01-01T00:00:00.5Z") }, 3, 2000, "1893456000"],
  [2000, { isTest: true }, 1, 20, "-1"],
])("of %i registrations, %j reads %i pages", async (total, given, pages, records, lastUpdatedAt) => {
  const { requests } = await startEloqua(total);
  const { jsonArray } = await fetchFrom("ELOQUA", "People", { settings, ...given });
  expect(jsonArray).toHaveLength(records);
  expect(jsonArray[0]).toEqual({ "E-mail": "a1@example.org", City: "" });
  // The first two requests fetch the identity and the field definitions; those after them are
  // pages of registrations.
  const asked = requests.slice(2).map(({ query }) => query);
  expect(asked).toHaveLength(pages);
  expect(asked[0]).toMatchObject({ search: "Partner_Reference_1=P 7", lastUpdatedAt });
});

test("unknown credentials fail the import", async () => {
  await startEloqua(1);
  const read = fetchFrom("ELOQUA", "People", { settings: { ...settings, password: "old" } });
  await expect(read).rejects.toThrow("Unable to parse the received body list.");
});
