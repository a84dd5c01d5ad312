/*
 * Checks over HTTP who is let into a live meeting and by which link, and which messages of the
 * video service are believed. A local video service keeps its meetings in a map, and the settings
 * point to it before the server's modules load. The tests share one event, and most of them one
 * webinar. The last two empty the map, so that links to lost meetings have to be renewed.
 */
import { KEYS, startVideoService } from "korvessa-utilities/lib/zoom/testing/service";
import { hmac } from "korvessa-vendor/crypto";
import { afterAll, expect, onTestFinished, test, vi } from "vitest";

const service = await startVideoService();
const webhookSecret = "told to the service";
// Static imports run before any statement of a module, so the modules that may read these settings
// while loading are imported dynamically below. As static imports they would load before the
// settings exist.
globalThis.korvessaSettings = {
  apiKeys: { zoom: { ...KEYS, webhookSecret } },
  public: { addresses: { videoMeetingsApi: service.root } },
};

await import("korvessa-api/api/meetings/entrance");
await import("korvessa-api/services/video-events");
const { TestEvent } = await import("korvessa-api/utils/testing/event");
const { createLoginToken, startSession } = await import("korvessa-platform/accounts/login-tokens");
const { getCollection } = await import("korvessa-platform/collection/registry");
const { startTestWebServer } = await import("korvessa-platform/web/testing-server");
const { keepHosts, setBooking } = await import("korvessa-utilities/lib/zoom/hosts");

const event = await TestEvent.start();
const host = await startTestWebServer();
afterAll(async () => {
  service.stop();
  await event.stop();
});

const { communityId, people } = event;
const zoomMeetingId = "81234567890";
service.meetings.set(`webinars/${zoomMeetingId}`, { id: Number(zoomMeetingId), people: [] });
/**
 * The service knows this webinar as well, so a start link can be fetched. The stored one ends in
 * "old" and would show up if it were handed out instead.
 */
const meetingId = event.store("meetings", {
  communityId,
  meetingZEMLOMode: "WEBINAR",
  externalWebinar: { id: zoomMeetingId, startUrl: "https://zoom.example/s/old" },
});
const hostRole = event.store("meetings-roles", { communityId, enabledForWebinarHost: true });
const takePart = (personId: string, rolesIds: string[] = []) =>
  event.store("meetings-memberships", {
    ...{ communityId, meetingId, personId, rolesIds },
    externalWebinar: { joinUrl: "https://zoom.example/j/1", joinUrlWeb: "https://web.example/wc/1/join" },
  });
const attending = takePart(people.member.personId);
const hosting = takePart(people.staff.personId, [hostRole]);

const address = (path: string) => host + path;
/**
 * Gives the link if there is one, else the status, so that one expected value tells admission from
 * refusal.
 */
const enter = async (path: string, token?: string) => {
  const headers = token ? { Authorization: `Bearer ${token}` } : undefined;
  const answer = await fetch(address(path), { method: "POST", ...(headers && { headers }) });
  const { url } = Object(await answer.json());
  return url ?? answer.status;
};
const FRESH = `https://zoom.example/s/${zoomMeetingId}?fresh`;

// With s=1 the staff member, who has the host role, gets a fetched start link, while the member
// without that role still gets joinUrl; w=1 picks joinUrlWeb. An administrator gets 403 on a
// member's link, because the membership is looked up with the caller's own personId, yet may start
// the meeting by its id.
test.each([
  ["the member", "member", `/zoom/join?id=${attending}`, "https://zoom.example/j/1"],
  ["the member in his browser", "member", `/zoom/join?id=${attending}&w=1`, "https://web.example/wc/1/join"],
  ["a member who wants to host", "member", `/zoom/join?id=${attending}&s=1`, "https://zoom.example/j/1"],
  ["the host", "staff", `/zoom/join?id=${hosting}&s=1`, FRESH],
  ["somebody with another's link", "otherMember", `/zoom/join?id=${attending}`, 403],
  ["an administrator with a member's link", "administrator", `/zoom/join?id=${attending}`, 403],
  ["the host by the meeting", "staff", `/zoom/admin/join?id=${meetingId}`, FRESH],
  ["an administrator", "administrator", `/zoom/admin/join?id=${meetingId}`, FRESH],
  ["a member by the meeting", "member", `/zoom/admin/join?id=${meetingId}`, 403],
  ["a member of another event", "memberElsewhere", `/zoom/admin/join?id=${meetingId}`, 403],
] as const)("%s gets the way in that is theirs", async (_who, role, path, expected) => {
  const { token } = startSession(people[role].userId, null);
  expect(await enter(path, token)).toBe(expected);
});

test("who has signed in for one event alone enters its meetings and no others", async () => {
  const { userId } = people.administrator;
  const paths = [
    `/zoom/join?id=${takePart(people.administrator.personId)}`,
    `/zoom/admin/join?id=${meetingId}`,
  ];
  // Same person, same two paths: a session bound to this community opens both. One bound to the
  // other community opens neither, although the administrator's membership and role are unchanged.
  for (const [realm, expected] of [
    [communityId, ["https://zoom.example/j/1", FRESH]],
    [event.elsewhere.communityId, [403, 403]],
  ] as const) {
    const { token } = startSession(userId, null, realm);
    expect(await Promise.all(paths.map((path) => enter(path, token)))).toEqual(expected);
  }
});

test("nobody enters without a session; a browser that follows the link gets a page that shows it", async () => {
  const path = `/zoom/join?id=${attending}`;
  const { token: linkToken } = createLoginToken(people.member.userId);
  for (const token of [undefined, "guessed", linkToken]) expect(await enter(path, token)).toBe(401);
  const page = await fetch(address(path));
  expect(page.headers.get("content-type")).toContain("text/html");
  expect(await page.text()).not.toContain("zoom.example");
});

test("the phone app may ask from an origin of its own", async () => {
  const path = `/zoom/join?id=${hosting}&s=1`;
  // A browser asks with OPTIONS before it sends an Authorization header to another origin. The
  // POST here has no token and is refused, but needs the headers too, or the app could not read
  // the answer.
  for (const method of ["OPTIONS", "POST"]) {
    const { headers } = await fetch(address(path), { method });
    expect(headers.get("access-control-allow-origin")).toBe("*");
    expect(headers.get("access-control-allow-headers")).toContain("Authorization");
  }
});

test("only what the video service has signed, and just now, says that a meeting is live", async () => {
  const startsAt = new Date();
  const booking = { _id: meetingId, meetingId, zoomUserId: "arena", type: 2, isWebinar: true };
  setBooking(meetingId, { ...booking, zoomMeetingId, startsAt, _endsAt: startsAt });
  // The signature covers the time in seconds and the exact text of the body, so the body is made
  // once, then signed and sent unchanged. An age of 3600 gives a correct signature that is an hour
  // old.
  const tell = (message: object, { secret = webhookSecret, age = 0 } = {}) => {
    const body = JSON.stringify(message);
    const time = String(Math.floor(Date.now() / 1000) - age);
    const signature = `v0=${hmac("sha256", `v0:${time}:${body}`, secret)}`;
    const headers = { "x-zm-request-timestamp": time, "x-zm-signature": signature };
    return fetch(address("/zoom/events"), { method: "POST", headers, body });
  };
  const isStarted = () => getCollection("meetings").findOne(meetingId)?.externalWebinar?.isStarted;
  const started = { event: "webinar.started", payload: { object: { id: zoomMeetingId } } };
  expect((await tell(started, { secret: "guessed" })).status).toBe(401);
  expect((await tell(started, { age: 3600 })).status).toBe(401);
  expect(isStarted()).toBeUndefined();
  expect((await tell(started)).status).toBe(200);
  expect(isStarted()).toBe(true);
  const now = Date.now();
  await tell({ ...started, event: "webinar.ended", event_ts: now });
  // The word of a rehearsal's start may come after that of its end.
  await tell({ ...started, event_ts: now - 1000 });
  expect(isStarted()).toBe(false);
  // An end is not final: a start dated 1000 ms after it counts, while the one dated 1000 ms before
  // it did not.
  await tell({ ...started, event_ts: now + 1000 });
  expect(isStarted()).toBe(true);

  const question = { event: "endpoint.url_validation", payload: { plainToken: "q" } };
  expect(await (await tell(question)).json()).toEqual({
    plainToken: "q",
    encryptedToken: hmac("sha256", "q", webhookSecret),
  });
});

test("a meeting that somebody has removed at the video service is held anew, once for all its hosts", async () => {
  keepHosts([{ _id: "arena", type: 2, capacity: 500, webinarCapacity: 1000 }]);
  service.meetings.clear();
  const start = (role: "staff" | "administrator") =>
    enter(`/zoom/admin/join?id=${meetingId}`, startSession(people[role].userId, null).token);
  // Both requests go out before either is answered, so two renewals could overlap. One meeting at
  // the service and two equal links show that there was a single one. The links lack "?fresh"
  // because they come from the renewed meeting's record.
  const links = await Promise.all([start("staff"), start("administrator")]);
  const [there] = service.meetings.values();
  expect(service.meetings.size).toBe(1);
  expect(links).toEqual(Array(2).fill(`https://zoom.example/s/${there?.id}`));
});

test("members who meet in private get there also when the video service has lost their meeting", async () => {
  keepHosts([{ _id: "basic", type: 1, capacity: 100, webinarCapacity: 0 }]);
  const { personId, userId } = people.member;
  const lost = { id: "1", joinUrl: "https://zoom.example/j/1" };
  const privateId = event.store("meetings", {
    ...{ communityId, isPrivate: true, meetingZEMLOMode: "PRIVATE_MEETING", externalWebinar: lost },
  });
  const member = { communityId, meetingId: privateId, personId, externalWebinar: { joinUrl: lost.joinUrl } };
  const id = event.store("meetings-memberships", member);
  // This also removes what the test before has left, so the one meeting found afterwards is the
  // one held anew here.
  service.meetings.clear();
  const link = await enter(`/zoom/join?id=${id}`, startSession(userId, null).token);
  const [there] = service.meetings.values();
  expect(link).toContain(`https://zoom.example/j/${there?.id}?email=`);

  // One that does not answer holds nobody up.
  const real = globalThis.fetch;
  const asking = vi.spyOn(globalThis, "fetch");
  onTestFinished(() => asking.mockRestore());
  // Calls to the service never settle, so withWayIn goes on after its 2000 ms with the stored
  // membership, and the link stays the same. The test's own request passes through this mock too
  // and needs the real fetch, kept from before the spy.
  asking.mockImplementation((url, options) =>
    new Request(url).url.startsWith(service.root) ? new Promise(() => {}) : real(url, options),
  );
  expect(await enter(`/zoom/join?id=${id}`, startSession(userId, null).token)).toBe(link);
});
