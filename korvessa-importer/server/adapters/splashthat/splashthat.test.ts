import { testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { updateIntegrationEventList } from "korvessa-importer/server/adapters/splashthat/api-wrappers/helpers";
import { fetchFrom } from "korvessa-importer/server/adapters/testing/fetch-from";
import { Refusal, startOutsideSystem } from "korvessa-importer/server/adapters/testing/outside-system";
import { Logger } from "korvessa-logs/logger";
import { getCollection } from "korvessa-platform/collection/registry";
import { settings } from "korvessa-platform/settings";
import { decryptAll, encrypt } from "korvessa-utilities/common/secrets";
import { beforeEach, expect, test, vi } from "vitest";

const communities = getCollection("communities");
const HOUR = 3600;

const event = {
  data: {
    event_setting: { custom_questions: [{ custom_question_id: 5, column_name: "Dietary needs" }, {}] },
  },
};
const guest = (id: number, answers: readonly object[] = []) => ({
  id,
  contact: { email: `${id}@example.org` },
  answers,
});

beforeEach(() => {
  for (const method of ["warn", "error"] as const) vi.spyOn(Logger, method).mockReturnValue(undefined);
  Object.assign(settings, { apiKeys: { splashthat: { applicationSecret: "app secret" } } });
  Object.assign(settings.public, { apiKeys: { splashthat: { applicationId: "app" } } });
});

/** Three pages of guests. It takes the newest access token, and each refresh token once. */
async function start(secondsLeft: number, accessToken = "access 0", refusal?: number) {
  const { communityId } = testEvent();
  const createdAt = Math.floor(Date.now() / 1000) - 2 * HOUR;
  const credentials = { accessToken, refreshToken: "refresh 0", createdAt: String(createdAt) };
  const splashThatIntegration = {
    accessToken: encrypt(credentials.accessToken),
    refreshToken: encrypt(credentials.refreshToken),
    createdAt: credentials.createdAt,
    expiresIn: String(2 * HOUR + secondsLeft),
  };
  communities.update(communityId, { $set: { splashThatIntegration } }, { noHooks: true });
  updateIntegrationEventList(communityId, [{ eventId: "7", title: "Party" }]);
  let renewals = 0;
  const { root, requests } = await startOutsideSystem(({ path, query, headers }) => {
    if (path === "/token") {
      if (query["refresh_token"] !== `refresh ${renewals}` || query["client_secret"] !== "app secret")
        throw new Refusal(400, "invalid_grant");
      renewals++;
      const granted = { access_token: `access ${renewals}`, refresh_token: `refresh ${renewals}` };
      return { ...granted, token_type: "bearer", expires_in: 2 * HOUR, scope: "user" };
    }
    if (refusal) throw new Refusal(refusal);
    if (headers["authorization"] !== `Bearer access ${renewals}`) throw new Refusal(401);
    if (path === "/events/7") return event;
    const page = Number(query["page"]);
    const answers = [
      { question_id: 5, answer: "Vegan" },
      { question_id: 6, answer: "?" },
    ];
    return { data: [guest(page, page === 1 ? answers : [])], pagination: { pages: 3 } };
  });
  Object.assign(settings.public, { addresses: { splashthat: root, splashthatToken: `${root}/token` } });
  const read = (isTest = false) =>
    fetchFrom("SPLASH_THAT", "People", {
      settings: { eventId: "7" },
      community: { _id: communityId, splashThatIntegration },
      isTest,
    });
  const kept = () => communities.findOne(communityId)?.splashThatIntegration;
  return { read, kept, paths: () => requests.map(({ path }) => path), requests };
}

test("guests come from all pages, with their answers; a trial reads one", async () => {
  const { read, requests } = await start(HOUR + 60);
  expect((await read()).jsonArray).toEqual([
    { email: "1@example.org", "Dietary needs": "Vegan" },
    { email: "2@example.org" },
    { email: "3@example.org" },
  ]);
  expect(requests[2]?.query).toEqual({ event_id: "7", limit: "100", page: "3" });
  expect((await read(true)).jsonArray).toHaveLength(1);
});

test.each([
  ["end within an hour", HOUR, "access 0", ["/token", "/groupcontacts"]],
  ["are refused", 2 * HOUR, "revoked", ["/groupcontacts", "/token", "/groupcontacts"]],
])("credentials that %s are renewed once, and kept beside the events", async (_, left, token, first) => {
  const { read, kept, paths } = await start(left, token);
  expect((await read()).jsonArray).toHaveLength(3);
  expect(paths()).toEqual([...first, "/groupcontacts", "/groupcontacts", "/events/7"]);
  expect(decryptAll(kept())).toMatchObject({
    accessToken: "access 1",
    refreshToken: "refresh 1",
    eventList: [{ eventId: "7" }],
  });
  expect(JSON.stringify(kept())).not.toContain("access 1");
});

test.each([
  [404, "Connection Error", 1],
  [423, "Authentication Lock", 1],
  [500, "Connection Error", 3],
])("after the status %i the import fails with %s", async (status, message, count) => {
  const { read, paths } = await start(2 * HOUR, "access 0", status);
  await expect(read()).rejects.toMatchObject({ message, detail: expect.stringContaining(String(status)) });
  expect(paths()).toHaveLength(count);
});
