/*
 * Checks the listing of events and the handling of tokens against a server started by the test.
 * One test offers a token that is still valid and expects no sign-in; the other starts with an
 * ended one and looks at what is stored after a successful and after a refused sign-in.
 */
import { testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { listEvents } from "korvessa-importer/server/adapters/testing/list-events";
import { Refusal, startOutsideSystem } from "korvessa-importer/server/adapters/testing/outside-system";
import { Logger } from "korvessa-logs/logger";
import { getCollection } from "korvessa-platform/collection/registry";
import { decryptAll } from "korvessa-utilities/common/secrets";
import { expect, test, vi } from "vitest";

const inAnHour = () => new Date(Date.now() + 3_600_000).toISOString();

/** Two pages of events; signs in who knows the password. */
const startImis = () =>
  startOutsideSystem(({ path, query, headers, body }) => {
    if (path === "/token") {
      const { grant_type: grant, password } = Object.fromEntries(new URLSearchParams(body));
      // The refusal is an ordinary answer without a token, not an error status, so the adapter has
      // to notice that the token is missing.
      if (grant !== "password" || password !== "p&ss") return { error: "invalid_grant" };
      return { access_token: "new", token_type: "bearer", expires_in: 3600 };
    }
    // "kept" is accepted beside "new", so the first test can succeed without signing in. "old" is
    // refused.
    if (!["Bearer new", "Bearer kept"].includes(headers["authorization"] ?? "")) throw new Refusal(401);
    const event = (EventId: string, Status = "A") => ({ EventId, Name: `Event ${EventId}`, Status });
    // Event 2 is closed and is sent all the same, which puts the adapter's own filter to the test.
    return query["Offset"] === "0"
      ? { Items: { $values: [event("1"), event("2", "C")] }, HasNext: true, NextOffset: 500 }
      : { Items: { $values: [event("3")] }, HasNext: false, NextOffset: 0 };
  });

const events = [
  { id: "1", name: "Event 1" },
  { id: "3", name: "Event 3" },
];

test("open events come from all pages, with the kept token while it is valid", async () => {
  const { root, requests } = await startImis();
  const settings = { baseUrl: root, username: "reader", password: "p&ss", accessToken: "kept" };
  expect(await listEvents("IMIS", { ...settings, expiresAt: inAnHour() })).toEqual(events);
  // No request to `/token` is among them, so the kept token was used for both pages.
  expect(requests.map(({ path, query }) => [path, query["Offset"]])).toEqual([
    ["/api/event", "0"],
    ["/api/event", "500"],
  ]);
});

test("a new token is kept with the community and the job; a refused one leaves theirs", async () => {
  const { communityId } = testEvent();
  vi.spyOn(Logger, "error").mockReturnValue(undefined);
  const { root } = await startImis();
  // There is no `expiresAt`, so "old" does not count as valid and a sign-in follows.
  const settings = { baseUrl: root, username: "reader", password: "p&ss", accessToken: "old" };
  const importJobId = getCollection("import-jobs").insert({
    communityId,
    dataModelName: "People",
    dataSource: "DataFeed",
    status: "queued",
    feedInfo: {
      name: "Events",
      active: true,
      frequencyInMin: 60,
      dataSource: "imis",
      dataFeedSettings: settings,
    },
  });
  const list = (given: object) =>
    listEvents("IMIS", { ...settings, importJobId, ...given }, { _id: communityId });
  expect(await list({})).toEqual(events);
  // A function, so that each call reads the stored state afresh. The secrets are decrypted for the
  // comparison.
  const kept = () => [
    decryptAll(getCollection("communities").findOne(communityId)?.imisIntegration),
    decryptAll(getCollection("import-jobs").findOne(importJobId)?.feedInfo?.dataFeedSettings),
  ];
  const token = { accessToken: "new", tokenType: "bearer", expiresAt: expect.any(String) };
  // The job's other settings, such as the user name, must survive when the token is written beside
  // them.
  expect(kept()).toMatchObject([token, { ...token, username: "reader" }]);
  // `settings` still holds the old token, so this call signs in again, now with a wrong password.
  await expect(list({ password: "wrong" })).rejects.toThrow("Authentication token failed");
  // Both copies still hold the token from the successful sign-in.
  expect(kept()).toMatchObject([token, token]);
});
