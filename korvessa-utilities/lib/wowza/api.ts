import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { secretSetting } from "korvessa-utilities/common/secrets";
import { serviceAddress } from "korvessa-utilities/constants/service-address";

/** The streaming service: it plays a video file at a set time to all who watch. */

const ROOT = serviceAddress("streaming", "https://api.cloud.wowza.com/api/v1.11/");
const PATIENCE = 30_000;
const LONGEST_NAME = 200;

export type ScheduledStream = Readonly<{ id: string; scheduleId: string; url: string }>;

/** All times are ISO texts. */
type Times = Readonly<{
  /** The earliest time at which the service may begin with its work. */
  startsAt: string;
  /** When the video begins. */
  startPlaybackAt: string;
  endsAt: string;
}>;

class StreamingError extends Error {
  override readonly name = "StreamingError";

  constructor(
    what: string,
    readonly status: number,
  ) {
    super(`The streaming service has refused ${what}: ${status}`);
  }
}

async function request(method: string, path: string, body?: object): Promise<unknown> {
  const token = secretSetting("apiKeys.wowza.token");
  if (!token) throw new Error("The setting apiKeys.wowza.token of the streaming service is missing");
  const response = await fetch(ROOT + path, {
    method,
    headers: { Authorization: `Bearer ${token}`, "Content-Type": "application/json" },
    ...(body && { body: JSON.stringify(body) }),
    signal: AbortSignal.timeout(PATIENCE),
  });
  if (!response.ok) throw new StreamingError(`${method} ${path}`, response.status);
  const text = await response.text();
  return text ? JSON.parse(text) : undefined;
}

/** The same when the thing may be gone, or is not running. */
async function requestIfThere(method: string, path: string): Promise<void> {
  try {
    await request(method, path);
  } catch (error) {
    if (!(error instanceof StreamingError) || ![404, 410, 422].includes(error.status)) throw error;
  }
}

/** The service plays a file from its beginning as soon as it works, so it begins with the playback. */
const toSchedule = ({ startsAt, startPlaybackAt, endsAt }: Times) => ({
  start_transcoder: new Date(startsAt) > new Date(startPlaybackAt) ? startsAt : startPlaybackAt,
  stop_transcoder: endsAt,
});

export async function createAndScheduleStream({
  name,
  sourceUrl,
  ...times
}: Times & Readonly<{ name: string; sourceUrl: string }>): Promise<ScheduledStream> {
  const title = name.slice(0, LONGEST_NAME);
  const created = await request("POST", "live_streams", {
    live_stream: {
      name: title,
      broadcast_location: secretSetting("apiKeys.wowza.location") ?? "us_west_california",
      encoder: "file",
      delivery_method: "pull",
      source_url: sourceUrl,
      aspect_ratio_width: 1280,
      aspect_ratio_height: 720,
    },
  });
  const stream = memberOf(created, "live_stream");
  const [id, url] = ["id", "player_hls_playback_url"].map((field) => textOf(stream, field));
  if (!id || !url) throw new Error("The streaming service has made a stream without an address");
  try {
    const plan = { name: title, transcoder_id: id, action_type: "start_stop", recurrence_type: "once" };
    const scheduled = await request("POST", "schedules", {
      schedule: { ...plan, state: "enabled", ...toSchedule(times) },
    });
    const scheduleId = textOf(memberOf(scheduled, "schedule"), "id");
    if (!scheduleId) throw new Error("The streaming service has not scheduled a stream");
    return { id, scheduleId, url };
  } catch (error) {
    await requestIfThere("DELETE", `live_streams/${id}`).catch(() => undefined);
    throw error;
  }
}

export async function updateSchedule({ id, ...times }: Times & Readonly<{ id: string }>): Promise<void> {
  await request("PATCH", `schedules/${encodeURIComponent(id)}`, { schedule: toSchedule(times) });
}

/** The schedule goes first, so that nothing starts the stream again. */
export async function removeScheduledStream({
  streamId,
  scheduleId,
}: Readonly<{ streamId: string; scheduleId: string }>): Promise<void> {
  const stream = `live_streams/${encodeURIComponent(streamId)}`;
  await requestIfThere("DELETE", `schedules/${encodeURIComponent(scheduleId)}`);
  await requestIfThere("PUT", `${stream}/stop`);
  await requestIfThere("DELETE", stream);
}
