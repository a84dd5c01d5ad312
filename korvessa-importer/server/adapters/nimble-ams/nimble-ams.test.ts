import { fetchFrom } from "korvessa-importer/server/adapters/testing/fetch-from";
import { Refusal, startOutsideSystem } from "korvessa-importer/server/adapters/testing/outside-system";
import { expect, test } from "vitest";

const access = { clientId: "id", clientSecret: "s", username: "me", password: "p&", authenticationKey: "k" };
const ada = {
  attributes: { type: "Registration" },
  Id: "R1",
  FirstName: "A.",
  Status: "Active",
  NU__Account2__r: {
    attributes: {},
    Id: "A1",
    PersonTitle: "Dr",
    NU__PersonContact__r: { attributes: {}, Id: "C1", FirstName: "Ada" },
  },
};

async function startNimble() {
  const { root, requests } = await startOutsideSystem(({ path, headers, body }) => {
    if (path === "/services/oauth2/token")
      return new URLSearchParams(body).get("password") === "p&" ? { access_token: "t" } : {};
    if (headers["authorization"] !== "Bearer t") throw new Refusal(401);
    const { AuthenticationKey, Parameters } = JSON.parse(body).Request;
    if (AuthenticationKey !== "k" || Parameters.Event_Id !== "E1") throw new Refusal(403);
    return { Records: [ada, ...Array.from({ length: 11 }, (_, index) => ({ Id: `R${index + 2}` }))] };
  });
  const settings = { ...access, baseUrl: root, eventId: "E1" };
  return { settings, since: () => JSON.parse(requests.at(-1)?.body ?? "").Request.Parameters.StartDate };
}

test("registrations that have changed come with what is known of the person", async () => {
  const { settings, since } = await startNimble();
  const afterDate = new Date("2024-03-01T10:00:00Z");
  const { jsonArray } = await fetchFrom("NIMBLE_AMS", "People", { settings, afterDate });
  expect(since()).toBe("2024-03-01T10:00:00.000Z");
  const empty = {
    NU__FullName__c: null,
    NU__RegistrantEmail__c: null,
    NU__Account2__c: null,
    NU__PrimaryAffiliation__c: null,
    PersonTitle: null,
    NU__PersonContact__c: null,
    FirstName: null,
    LastName: null,
  };
  expect(jsonArray.slice(0, 2)).toEqual([
    { ...empty, Id: "R1", Status: "Active", PersonTitle: "Dr", FirstName: "Ada" },
    { ...empty, Id: "R2" },
  ]);
  expect(jsonArray).toHaveLength(12);
});

test("a trial reads ten of all; without a token nothing is read", async () => {
  const { settings, since } = await startNimble();
  const given = { settings, afterDate: new Date(), isTest: true };
  expect((await fetchFrom("NIMBLE_AMS", "People", given)).jsonArray).toHaveLength(10);
  expect(since()).toBe("1970-01-01T00:00:00.000Z");
  const refused = { settings: { ...settings, password: "old" } };
  await expect(fetchFrom("NIMBLE_AMS", "People", refused)).rejects.toThrow("Authentication token failed");
});
