/*
 * Runs the video service's client against a local service that logs the requests it gets. The
 * service is started first and its addresses go into the global settings, which the client and its
 * helpers are then imported to read. Tests compare answers, token lifetimes and the request log,
 * which is shared and so emptied before each test.
 */
import { KEYS, startVideoService } from "korvessa-utilities/lib/zoom/testing/service";
import { jwtHelper as jwt } from "korvessa-vendor/jsonwebtoken";
import { afterAll, beforeEach, expect, test } from "vitest";

const service = await startVideoService();
afterAll(service.stop);
const apiKeys = { zoom: KEYS };
const addresses = { videoMeetingsApi: service.root, videoMeetingsSignIn: service.signIn };
// Has to stand before the dynamic imports below: static imports would be evaluated before this
// assignment and find no settings.
globalThis.korvessaSettings = { apiKeys, public: { addresses } };

const api = await import("korvessa-utilities/lib/zoom/zoom-api");
const { settings } = await import("korvessa-platform/settings");
const { encrypt } = await import("korvessa-utilities/common/secrets");

// Removals change the meetings and later tests replace the keys, so both are put back here and no
// test depends on its order.
beforeEach(() => {
  service.requests.length = 0;
  service.meetings.set("meetings/1", { id: 1, people: [] });
  service.meetings.set("meetings/2", { id: 2, people: [], isEmpty: true });
  Object.assign(settings, { apiKeys });
});

/**
 * Lifetime in seconds. Verifying with the secret also proves which account signed the token, as a
 * wrong secret throws.
 */
const secondsOf = (token: unknown, secret: string): number => {
  const { exp = 0, iat = 0 } = Object(jwt.verify(String(token), secret));
  return exp - iat;
};

test("recordings come with a token of the account that keeps them", async () => {
  const recordings = await api.getMeetingRecordings("1");
  expect(recordings).toMatchObject({ recording_files: [{ id: "r" }] });
  // 3 * 60 * 60 is 10800 seconds, signed with the sub-account's secret; the app token below lives
  // 60 seconds and is signed with the main one.
  expect(secondsOf(recordings?.["download_token"], KEYS.apiSecretSubAccount)).toBe(3 * 60 * 60);
  expect(secondsOf(api.createAppToken(), KEYS.apiSecret)).toBe(60);
  expect(await api.getMeetingRecordings("gone")).toBeNull();
});

// True means removed, false that the meeting had no recordings, null that the service does not
// know the meeting.
test.each([
  ["1", true],
  ["2", false],
  ["gone", null],
])("removing the recordings of %s answers %s", async (id, answer) => {
  expect(await api.removeMeetingRecordings(id)).toBe(answer);
});

test("participants come in pages; of an unknown meeting there are none", async () => {
  const { content } = await api.getParticipantReport({ type: "meetings", id: "1" });
  expect(content).toMatchObject({ participants: [{ name: "Ann" }] });
  const next = { type: "meetings", id: "gone", nextPageToken: "T2" };
  expect(await api.getParticipantReport(next)).toEqual({ content: [] });
  expect(service.requests).toEqual([
    "GET report/meetings/1/participants?page_size=300",
    "GET report/meetings/gone/participants?page_size=300&next_page_token=T2",
  ]);
});

test("an account with an id fetches its tokens, once for many requests, and anew when they end early; keys may be stored encrypted", async () => {
  const apiSecret = encrypt(KEYS.apiSecret);
  Object.assign(settings, { apiKeys: { zoom: { ...KEYS, apiSecret, accountId: "account" } } });
  await api.requestZoomApi("GET", "users");
  await api.requestZoomApi("GET", "users");
  expect(service.requests).toEqual(["POST /token", "GET users", "GET users"]);
  // The 401 costs one more token and a repeat of the request, hence three new log entries after
  // the first three.
  service.failOnce("GET users", 401);
  await api.requestZoomApi("GET", "users");
  expect(service.requests.slice(3)).toEqual(["GET users", "POST /token", "GET users"]);
});

test("without keys nothing is asked, and a refusal names what was refused, but no key", async () => {
  const refused = api.requestZoomApi("GET", "meetings/9?token=hidden");
  await expect(refused).rejects.toMatchObject({
    message: "The video service has refused GET meetings/9: 404, Meeting does not exist: 9.",
    response: { statusCode: 404 },
  });
  // Drops the refused request from the log, so that the empty list below proves that a missing key
  // stops the call before anything is sent.
  service.requests.length = 0;
  Object.assign(settings, { apiKeys: {} });
  await expect(api.requestZoomApi("GET", "users")).rejects.toThrow("lack a key");
  expect(service.requests).toEqual([]);
});
