import { testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { listEvents } from "korvessa-importer/server/adapters/testing/list-events";
import { Refusal, startOutsideSystem } from "korvessa-importer/server/adapters/testing/outside-system";
import { getCollection } from "korvessa-platform/collection/registry";
import { settings as deployment } from "korvessa-platform/settings";
import { decryptAll } from "korvessa-utilities/common/secrets";
import { expect, test } from "vitest";

/**
 * The "&" in the password shows that it is encoded in the query; sent as it is, it would separate
 * two parameters and arrive as "p".
 */
const settings = {
  organizationId: "acme",
  clientId: "id",
  clientSecret: "s",
  username: "me",
  password: "p&",
};
const events = [{ name: "Gala", date: "2024-05-01", id: 5 }];

async function startMemberclicks() {
  const system = await startOutsideSystem(({ path, method, headers, query }) => {
    if (method === "POST" && path === "/acme/oauth/v1/token") {
      // Cuts off "Basic " with its blank, six characters, and decodes the rest.
      const client = Buffer.from(headers["authorization"]?.slice(6) ?? "", "base64").toString();
      if (client !== "id:s" || query["password"] !== "p&") throw new Refusal(401);
      return { access_token: "new", token_type: "bearer", refresh_token: "later", expires_in: 3600 };
    }
    if (path !== "/acme/api/v1/event" || headers["authorization"] !== "Bearer new") throw new Refusal(401);
    return { events };
  });
  // The organization's id takes the place of ORGANIZATION, which is why the paths above start with
  // /acme.
  Object.assign(deployment.public, { addresses: { memberclicks: `${system.root}/ORGANIZATION` } });
  return system;
}

test("events are listed with a token that the community keeps until it expires", async () => {
  const { communityId } = testEvent();
  const { requests } = await startMemberclicks();
  // Reads the community anew at each call; an object read before the first listing would not show
  // the token that was kept since.
  const community = () => getCollection("communities").findOne(communityId) ?? { _id: communityId };
  expect(await listEvents("MEMBERCLICKS", settings, community())).toEqual(events);
  expect(decryptAll(community())).toMatchObject({
    memberclicksIntegration: { accessToken: "new", tokenType: "bearer", refreshToken: "later" },
  });
  expect(await listEvents("MEMBERCLICKS", settings, community())).toEqual(events);
  // One sign-in serves both listings: the second sends only its GET.
  expect(requests.map(({ method }) => method)).toEqual(["POST", "GET", "GET"]);
});

test("an id that would lead to another host gets no password", async () => {
  const { requests } = await startMemberclicks();
  // The slash would end the host name early, so that the rest of the address became a path.
  await expect(listEvents("MEMBERCLICKS", { ...settings, organizationId: "evil.example/" })).rejects.toThrow(
    "Invalid Address",
  );
  // The list covers the token request too, so the id is refused before the credentials are sent.
  expect(requests).toEqual([]);
});
