import { getMarketoToken } from "korvessa-importer/server/adapters/marketo/get-marketo-token";
import { fetchFrom } from "korvessa-importer/server/adapters/testing/fetch-from";
import { Refusal, startOutsideSystem } from "korvessa-importer/server/adapters/testing/outside-system";
import { expect, test } from "vitest";

/**
 * Writes a plain object as the list of name and value pairs that the service answers with.
 */
const tokens = (given: Readonly<Record<string, string>>) =>
  Object.entries(given).map(([name, value]) => ({ name, value }));

/**
 * Four cases for startsAt: an ISO date, a date with the month in words, a date that can't be read,
 * and a missing time.
 */
const PROGRAMS: Readonly<Record<string, ReturnType<typeof tokens>>> = {
  "1": tokens({ "Event-Date": "2019-03-07", "Event-Time": "9:30 AM", "Event-Type": "Webinar", Title: "One" }),
  "2": tokens({ "Event-Date": "March 7, 2019", "Event-Time": "01:00 pm", "Event-Type": "Talk" }),
  "3": tokens({ "Event-Date": "soon", "Event-Time": "9:30 AM" }),
  "4": tokens({ "Event-Date": "3/7/2019" }),
};

async function startMarketo() {
  const { root, requests } = await startOutsideSystem(({ path, query, headers }) => {
    // A wrong secret gets an empty object without an error status, so the adapter has to notice
    // the missing token by itself.
    if (path === "/identity/oauth/token")
      return query["client_secret"] === "s" ? { access_token: "t", expires_in: 3600 } : {};
    if (headers["authorization"] !== "Bearer t") throw new Refusal(401);
    // An unknown folder is reported in the body, with success false, under a successful status.
    if (path === "/rest/asset/v1/folder/byName.json")
      return query["name"] === "Agenda 1"
        ? { success: true, result: [{ folderId: { id: 70, type: "Folder" } }] }
        : { success: false, errors: [{ code: "610", message: "Folder not found" }] };
    if (path === "/rest/asset/v1/folder/70/content.json") {
      const result = Object.keys(PROGRAMS).map((id) => ({ id, type: "Program" }));
      // The email is there to be filtered out; if it were kept, a fifth session would appear.
      return { success: true, result: [...result, { id: 9, type: "Email" }] };
    }
    // Takes the program's id from the path, to answer with that program's tokens.
    const [, id = ""] = /folder\/(\d+)\/tokens\.json$/.exec(path) ?? [];
    return { success: true, result: [{ tokens: PROGRAMS[id] }] };
  });
  const endpoints = { identityEndpoint: `${root}/identity`, restEndpoint: `${root}/rest` };
  return { requests, settings: { ...endpoints, clientId: "id", clientSecret: "s", folderNames: "Agenda 1" } };
}

test("programs of the agenda's folders are sessions of this year", async () => {
  const { settings } = await startMarketo();
  const { jsonArray } = await fetchFrom("MARKETO_BOLVANE", "Agenda", { settings });
  // Read when the test runs, so the expected dates don't go out of date with the year.
  const year = new Date().getFullYear();
  const always = { duration: 60, "enabled for zemlo": true };
  // Program 1 shows that a token without a special meaning, Title, stays as a column. Its capacity
  // of 500 comes from the type Webinar; the others have null.
  expect(jsonArray).toEqual([
    {
      ...always,
      id: "1",
      Title: "One",
      startsAt: `03/07/${year} 09:30 AM`,
      zemloMode: "Webinar",
      capacity: 500,
    },
    { ...always, id: "2", startsAt: `03/07/${year} 01:00 PM`, zemloMode: "Talk", capacity: null },
    { ...always, id: "3", startsAt: null, zemloMode: null, capacity: null },
    { ...always, id: "4", startsAt: null, zemloMode: null, capacity: null },
  ]);
});

test("a folder that is not there, and a refused sign-in, fail the import", async () => {
  const { settings } = await startMarketo();
  // The first folder exists and the second doesn't: what was already found must not be returned as
  // if it were the whole agenda.
  const missing = { ...settings, folderNames: "Agenda 1, Agenda 2" };
  await expect(fetchFrom("MARKETO_BOLVANE", "Agenda", { settings: missing })).rejects.toMatchObject({
    detail: "Folder not found",
  });
  // One empty record is the sign that the connection works.
  expect((await fetchFrom("MARKETO_FENNAROK", "People", { settings })).jsonArray).toEqual([{}]);
  const refused = { ...settings, clientSecret: "old" };
  await expect(fetchFrom("MARKETO_FENNAROK", "People", { settings: refused })).rejects.toThrow(
    "Authentication token failed",
  );
});

test("a token is used until shortly before its end", async () => {
  const { settings, requests } = await startMarketo();
  const token = await getMarketoToken(settings);
  // 3600 seconds less the margin of 10 gives 3590. The tolerance of 30 allows for a slow run and
  // for the whole seconds of the format.
  const seconds = (Date.parse(token.tokenExpireDate ?? "") - Date.now()) / 1000;
  expect(Math.abs(seconds - 3590)).toBeLessThan(30);
  expect(await getMarketoToken({ ...settings, ...token })).toEqual(token);
  // The second call got a valid token with its expiry, so it returned that and sent nothing.
  expect(requests).toHaveLength(1);
});
