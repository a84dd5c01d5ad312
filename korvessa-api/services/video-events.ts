import { fetchRecordingOf } from "korvessa-api/services/recordings";
import { getCollection } from "korvessa-platform/collection/registry";
import { currentStore } from "korvessa-platform/store/current";
import { respondJson, respondText } from "korvessa-platform/web/respond";
import { readBody, route } from "korvessa-platform/web/routes";
import { logZEMLO } from "korvessa-utilities/common/logs/zemlo";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { secretSetting } from "korvessa-utilities/common/secrets";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { findMeetingIdOf, noteTold } from "korvessa-utilities/lib/zoom/hosts";
import { numberIn } from "korvessa-utilities/lib/zoom/meetings";
import { hmac, safeEqual } from "korvessa-vendor/crypto";

/** What the video service tells by itself. Whoever knows the address can write to it, so only its signature counts. */

const MINUTE = 60_000;

/** An older message may be one that somebody has caught and sends again. */
const OLDEST = 5 * MINUTE;

const IS_STARTED: ReadonlyMap<string, boolean> = new Map([
  ["meeting.started", true],
  ["meeting.ended", false],
  ["webinar.started", true],
  ["webinar.ended", false],
]);

function isSigned(body: string, time: string, signature: string, secret: string): boolean {
  const age = Math.abs(Date.now() - Number(time) * 1000);
  return age < OLDEST && safeEqual(signature, `v0=${hmac("sha256", `v0:${time}:${body}`, secret)}`);
}

/** Members see that a meeting is live, and it cannot be moved or removed as long as it is. */
function follow(event: string, payload: unknown, toldAt: number): void {
  const zoomMeetingId = numberIn(memberOf(payload, "object"));
  const meetingId = zoomMeetingId && findMeetingIdOf(zoomMeetingId);
  logZEMLO(`[zoom] told of ${event}`, { zoomMeetingId, meetingId });
  if (!meetingId) return;
  if (event === "recording.completed") fetchRecordingOf(meetingId);
  const isStarted = IS_STARTED.get(event);
  if (isStarted === undefined || (toldAt && !noteTold(meetingId, new Date(toldAt), isStarted))) return;
  getCollection(COLLECTIONS_NAMES.MEETINGS).update(
    { _id: meetingId, "externalWebinar.id": zoomMeetingId },
    { $set: { "externalWebinar.isStarted": isStarted } },
    { noHooks: true },
  );
}

const headerOf = (value: string | string[] | undefined): string => (typeof value === "string" ? value : "");

route("POST", "/zoom/events", async (request, response) => {
  const { headers } = request;
  const secret = secretSetting("apiKeys.zoom.webhookSecret");
  const body = (await readBody(request)).toString("utf8");
  const [time, signature] = ["x-zm-request-timestamp", "x-zm-signature"].map((name) =>
    headerOf(headers[name]),
  );
  if (!secret || !time || !signature || !isSigned(body, time, signature, secret))
    return respondText(response, 401, "The signature does not fit");
  const message: unknown = JSON.parse(body);
  const event = textOf(message, "event") ?? "";
  const payload = memberOf(message, "payload");
  // The service asks whether the address is ours before it uses it.
  const plainToken = textOf(payload, "plainToken");
  if (event === "endpoint.url_validation" && plainToken)
    return respondJson(headers, response, { plainToken, encryptedToken: hmac("sha256", plainToken, secret) });
  follow(event, payload, Number(memberOf(message, "event_ts")) || 0);
  // What has been answered is not told again.
  await currentStore().durable();
  return respondText(response, 200, "Thank you");
});
