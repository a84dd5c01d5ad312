/*
 * Tests the helpers that the adapters share: sending requests, reporting failures, reading listed
 * items one by one, and bringing loosely shaped data into one form. The first two tests send real
 * requests to a system from startOutsideSystem, which records what reaches it. The others call the
 * helpers directly on small values.
 */
import {
  camelCaseKeys,
  ensureArray,
  fetchData,
  fetchJson,
  recordsAt,
  wrapDataFeedParagraph,
} from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { StatusError } from "korvessa-importer/server/adapters/common/patience";
import { readEach } from "korvessa-importer/server/adapters/common/read-each";
import { Refusal, startOutsideSystem } from "korvessa-importer/server/adapters/testing/outside-system";
import { pullObjectParam } from "korvessa-importer/server/api-utilities";
import { getBodyString, getDefaultFields } from "korvessa-importer/server/api/methods/data-feeds/helpers";
import { expect, test } from "vitest";

test("a request carries what has a value, as text, beside the query that its address has", async () => {
  const { root, requests } = await startOutsideSystem(({ body }) => `got ${body}`);
  // These characters have a meaning of their own in a form body or need encoding, so a body joined
  // without escaping would not decode to the same values.
  const form = { user: "a&b=c", password: "ä +" };
  // The requests are awaited one after another, so the recorded ones can be checked by position.
  const answers = [
    await fetchData({
      url: `${root}/people?key=a%2Fb`,
      qs: { since: null, until: undefined, page: 2, all: true, name: "Ö & Co" },
      headers: { "page-size": 1000, "page-state": undefined },
    }),
    await fetchData({ url: root, body: "<a/>", headers: { "Content-Type": "text/xml" } }, "PUT"),
    await fetchData({ url: root, form }, "POST"),
  ];
  expect(answers).toEqual(["got ", "got <a/>", `got ${getBodyString(form)}`]);
  expect(requests).toMatchObject([
    {
      method: "GET",
      path: "/people",
      query: { key: "a/b", page: "2", all: "true", name: "Ö & Co" },
      headers: { "page-size": "1000" },
    },
    { method: "PUT", headers: { "content-type": "text/xml" } },
    { method: "POST", headers: { "content-type": "application/x-www-form-urlencoded" } },
  ]);
  // One parameter comes from the address and three from qs; null and undefined are not sent, not
  // even as empty values.
  expect(Object.keys(requests[0]?.query ?? {})).toHaveLength(4);
  expect(requests[0]?.headers).not.toHaveProperty("page-state");
  expect(Object.fromEntries(new URLSearchParams(requests[2]?.body))).toEqual(form);
});

test("a refusal fails with what the system says, unless its caller reads that; so do no answer and no JSON", async () => {
  const { root } = await startOutsideSystem(({ path }) => {
    if (path === "/page") return "<html>";
    throw new Refusal(401, "The token has expired");
  });
  // The message holds only the status, while the detail adds what the system said.
  await expect(fetchData({ url: root })).rejects.toMatchObject({
    message: "Received status 401 - Unauthorized",
    detail: "Received status 401 - Unauthorized: The token has expired",
  });
  expect(await fetchData({ url: root, readsErrors: true })).toBe("The token has expired");
  await expect(fetchJson({ url: `${root}/page` })).rejects.toMatchObject({
    detail: "This is no JSON: <html>",
  });
  // The system speaks plain HTTP, so the secure connection fails before there is any answer.
  await expect(fetchData({ url: root.replace("http", "https") })).rejects.toThrow("SSL");
  // An address without a host cannot be requested, and the error must not repeat the key from its
  // query.
  await expect(fetchData({ url: "people?key=secret" })).rejects.not.toThrow("secret");
});

test("what was deleted since a list named it is passed over, unless nothing of the list is there", async () => {
  const there = new Set([1, 3]);
  const read = async (id: number): Promise<number> => {
    if (there.has(id)) return id;
    // Only a 404 counts as deleted; item 5 is refused with a 403 instead.
    throw new StatusError(id === 5 ? 403 : 404, "Refused");
  };
  expect(await readEach([1, 2, 3], read)).toEqual([1, 3]);
  // A single missing item gives an empty list, but two missing out of two, as in the next case,
  // are a failure.
  expect(await readEach([2], read)).toEqual([]);
  await expect(readEach([2, 4], read)).rejects.toThrow("Refused");
  // The 403 fails the whole reading, although item 1 could be read.
  await expect(readEach([1, 5], read)).rejects.toThrow("Refused");
});

test("what comes once, often or not at all is a list", () => {
  const one = { id: 1 };
  const many = [one, one];
  expect([ensureArray(many), ensureArray(one), ensureArray(null), ensureArray(undefined)]).toEqual([
    many,
    [one],
    [],
    [],
  ]);
  expect(recordsAt({ rst: { person: one } }, "rst.person")).toEqual([one]);
  // An empty text in place of the parent object counts as no records.
  expect(recordsAt({ rst: "" }, "rst.person")).toEqual([]);
});

test("names, columns and languages are brought into one form", () => {
  const token = { access_token: "a", expires_in: 60, "user-info": { first_name: "Ada" } };
  // Only the outermost keys change: "user-info" becomes userInfo, but first_name inside it stays.
  expect(camelCaseKeys(token)).toEqual({ accessToken: "a", expiresIn: 60, userInfo: { first_name: "Ada" } });
  expect(getDefaultFields(["Id", "Name"])).toEqual({ Id: null, Name: null });
  // The name has a text for the language and is reduced to it; the speaker has none and is kept
  // whole.
  expect(pullObjectParam({ id: 1, name: { eng: "Hall", fra: "Salle" }, speaker: { id: 2 } }, "eng")).toEqual({
    id: 1,
    name: "Hall",
    speaker: { id: 2 },
  });
  expect(pullObjectParam({}, "eng")).toBeUndefined();
});

// Plain text is escaped and its line breaks are turned into elements. Text that already has tags
// is not escaped again, and it is wrapped only if it has no paragraphs yet.
test.each([
  ["", ""],
  ["Fish & chips\n< 5 people", "<p>Fish &amp; chips<br>&lt; 5 people</p>"],
  ["<b>Fish</b> &amp; chips", "<p><b>Fish</b> &amp; chips</p>"],
  ["<p>One</p><p>two</p>", "<p>One</p><p>two</p>"],
])("the description %j becomes rich text", (text, html) => {
  expect(wrapDataFeedParagraph(text)).toBe(html);
});
