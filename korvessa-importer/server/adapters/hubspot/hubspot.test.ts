/*
 * Checks how the connected account is read when the stored token has ended, against a server
 * started by the test. The server grants the token "new" for the right credentials and refuses any
 * other token, so an answer proves that the renewal came first.
 */
import { testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { connectionOf } from "korvessa-importer/server/adapters/common/data-fetcher";
import { getHubspotInfo } from "korvessa-importer/server/adapters/hubspot/get-hubspot-info";
import { Refusal, startOutsideSystem } from "korvessa-importer/server/adapters/testing/outside-system";
import { getCollection } from "korvessa-platform/collection/registry";
import { expect, test } from "vitest";

const connection = {
  clientId: "app",
  clientSecret: "s&cret",
  refreshToken: "refresh",
  accessToken: "old",
  propertyTypes: {},
};

/**
 * The secret contains an `&`, so it arrives whole only if the form is encoded properly.
 */
const start = () =>
  startOutsideSystem(({ method, path, headers, body }) => {
    if (method === "POST" && path === "/oauth/v1/token") {
      const { refresh_token, client_secret } = Object.fromEntries(new URLSearchParams(body));
      if (refresh_token !== "refresh" || client_secret !== "s&cret")
        throw new Refusal(400, "BAD_REFRESH_TOKEN");
      return { access_token: "new", refresh_token, expires_in: 1800 };
    }
    if (headers["authorization"] !== "Bearer new") throw new Refusal(401);
    return { portalId: 62515 };
  }, "hubspot");

test("the account is read with a token that is renewed once it has ended, and kept", async () => {
  const { communityId } = testEvent();
  const { requests } = await start();
  // Created 1800 seconds ago with a life of 1800 seconds, the token has none left, and less than
  // 60 leads to a renewal.
  const createdAt = String(Math.floor(Date.now() / 1000) - 1800);
  const ended = { ...connection, createdAt, expiresIn: "1800" };
  getCollection("communities").update(communityId, { $set: { hubspotIntegration: ended } });
  for (let count = 0; count < 2; count++) {
    // The community is read again in each round, so the second finds the token that the first one
    // kept. That is why three requests are expected and not four.
    const community = getCollection("communities").findOne(communityId) ?? { _id: communityId };
    const info = await getHubspotInfo(communityId, connectionOf(community, "hubspotIntegration"));
    expect(info).toEqual({ portalId: 62515 });
  }
  expect(requests.map(({ path }) => path)).toEqual([
    "/oauth/v1/token",
    "/integrations/v1/me",
    "/integrations/v1/me",
  ]);
});

test("a connection that was ended there says so", async () => {
  await start();
  // This connection has no times, so the remaining life is not a number and the token does not
  // count as fresh. The renewal is tried and refused.
  await expect(getHubspotInfo("community", { ...connection, refreshToken: "gone" })).rejects.toMatchObject({
    detail: expect.stringContaining("BAD_REFRESH_TOKEN"),
  });
});
