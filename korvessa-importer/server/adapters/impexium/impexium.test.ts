import { fetchFrom } from "korvessa-importer/server/adapters/testing/fetch-from";
import { listEvents } from "korvessa-importer/server/adapters/testing/list-events";
import { Refusal, startOutsideSystem } from "korvessa-importer/server/adapters/testing/outside-system";
import { expect, test } from "vitest";

/**
 * Holds the edge cases of toRecord: a primary address that is not the first, a phone that is not
 * primary, an answer of null and an answer without a caption.
 */
const ada = {
  id: "1",
  firstName: "Ada",
  addresses: [
    { id: 8, primary: false, city: "Paris" },
    { id: 9, primary: true, city: "London", countryData: { name: "UK" } },
  ],
  emails: [{ primary: true, address: "ada@example.org" }],
  phones: [{ primary: false, number: "1" }],
  primaryOrganization: { name: "Engines" },
  itemizedCustomFields: [{ caption: "Diet", value: null }, { value: "lost" }],
};
/**
 * Has an email of its own beside the primary one in the list, to show which of them wins.
 */
const lee = { id: "2", email: "own@example.org", emails: [{ primary: true, address: "lee@example.org" }] };

/**
 * Each list is an array of pages. The keys hold the event code "E 1" as it is encoded in the path.
 */
const LISTS: Readonly<Record<string, readonly (readonly object[])[]>> = {
  "Events/All": [[{ eventName: "Spring" }], [{ eventName: "Autumn" }]],
  "Events/E%201/Registrations": [[ada], [lee]],
  "Events/E%201/Cancellations": [[{ id: "2", eventCancellationDate: "2024-01-02", sessions: [1] }]],
};

/** After a list's last page it answers with a text. `failing` breaks one page. */
async function startImpexium(failing?: string, failure?: string) {
  const system = await startOutsideSystem(({ path, headers, body }) => {
    // The uri leads back to this same server, so the second step of the sign-in arrives below.
    if (path === "/Api/v1/WebApiUrl")
      return JSON.parse(body).AppKey === "key"
        ? { uri: `http://${headers["host"]}/sign-in`, accessToken: "first" }
        : { exceptionMessage: "Unknown application" };
    if (path === "/sign-in") {
      if (headers["accesstoken"] !== "first") throw new Refusal(401, "No access");
      // A wrong password is answered with an empty object and no error status, which leaves both
      // tokens undefined.
      return JSON.parse(body).AppUserPassword === "p" ? { appToken: "a", userToken: "u" } : {};
    }
    // With a failure text the broken page is answered as a success with that text; without one,
    // the next check refuses it with 401.
    if (path === failing && failure) return failure;
    if (headers["apptoken"] !== "a" || headers["usertoken"] !== "u" || path === failing)
      throw new Refusal(401, "Expired");
    // The two slashes are expected: an endPoint ends in one and the page number is added after
    // another.
    const [, list = "", page] = /^\/api\/v1\/(.+)\/\/(\d+)$/.exec(path) ?? [];
    // Pages count from 1 and the array from 0, so page 2 is at index 1.
    const dataList = LISTS[list]?.[Number(page) - 1];
    // 404 is among the statuses that end a list, so after page 2 of the registrations page 3 stops
    // the reading without an error.
    if (!dataList) throw new Refusal(404, "No data found");
    return { dataList };
  }, "impexium");
  const access = {
    appName: "app",
    appKey: "key",
    appId: "id",
    appPassword: "ap",
    email: "me",
    password: "p",
  };
  return { ...system, settings: { ...access, baseUrl: system.root, eventCode: "E 1" } };
}

test("registrations of all pages come with their primary entries and cancellations", async () => {
  const { settings } = await startImpexium();
  const { jsonArray, rawData } = await fetchFrom("IMPEXIUM", "People", { settings });
  // There is no phone column and no "lost" answer, and the city is that of the primary address.
  expect(jsonArray).toEqual([
    {
      id: "1",
      firstName: "Ada",
      email: "ada@example.org",
      cancelled: false,
      "address.city": "London",
      country: "UK",
      "primaryOrganization.name": "Engines",
      Diet: "",
    },
    { id: "2", email: "own@example.org", cancelled: true, eventCancellationDate: "2024-01-02" },
  ]);
  expect(JSON.parse(rawData).registrations).toEqual([ada, lee]);
});

test("a trial reads one page; the events are all there, by name", async () => {
  const { settings } = await startImpexium();
  // The first page holds Ada alone, hence one record instead of two.
  expect((await fetchFrom("IMPEXIUM", "People", { settings, isTest: true })).jsonArray).toHaveLength(1);
  expect(await listEvents("IMPEXIUM", settings)).toEqual([{ eventName: "Autumn" }, { eventName: "Spring" }]);
});

test("a refused sign-in, and a page that cannot be read, fail the import", async () => {
  const { settings } = await startImpexium("/api/v1/Events/E%201/Registrations//2");
  // Reads people with some settings replaced; an empty object leaves them as they are.
  const read = (given: object) => fetchFrom("IMPEXIUM", "People", { settings: { ...settings, ...given } });
  await expect(read({ appKey: "old" })).rejects.toThrow("Unknown application");
  await expect(read({ password: "old" })).rejects.toThrow(
    "Authentication failed appToken: undefined userToken: undefined",
  );
  // Page 2 answers 401, which is not a status that ends a list: the import must fail and not
  // return Ada alone.
  await expect(read({})).rejects.toMatchObject({ detail: expect.stringContaining("Expired") });
  // Text that starts like markup is an error, while other plain text would count as a message and
  // end the list early.
  const closed = await startImpexium("/api/v1/Events/E%201/Registrations//2", "<html>We are closed</html>");
  const { baseUrl } = closed.settings;
  // Only the root changes, since both servers grant the same tokens.
  await expect(read({ baseUrl })).rejects.toMatchObject({ detail: expect.stringContaining("closed") });
});
