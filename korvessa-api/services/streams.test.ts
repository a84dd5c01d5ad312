/*
 * Tests videos that play by themselves, against one local server that stands in for both the file
 * service and the streaming service. The variables `status` and `isAway` steer its answers, while
 * `requests` and `bodies` collect what it was sent. The tests follow a video from its upload
 * through preparation and scheduling to removal, then look at moved meetings, start times and
 * failed workflows. They share this state and run in order, so each has to leave the server
 * reachable.
 */
import { once } from "node:events";
import { createServer } from "node:http";
import { hmac } from "korvessa-vendor/crypto";
import { afterAll, expect, test, vi } from "vitest";

const SECRET = "signs calls";
const requests: string[] = [];
let status = "Started";
let isAway = false;

/** The file service accepts what is signed for the right work; the streaming service what bears its token. */
function answer(method: string, path: string, token: string | undefined): object | undefined {
  // No answer becomes a 403 below, so being away looks like a refusal to the caller.
  if (isAway) return undefined;
  // The path begins with a slash, so the first piece is empty and skipped. A handle at the end
  // means that work is started; without one the caller asks how it stands.
  const [, key, security = "", task = "", handle] = path.split("/");
  if (key === "KEY") {
    const [, policy = "", signature] = /^security=p:([\w=-]+),s:(\w+)$/.exec(security) ?? [];
    const { expiry, call } = JSON.parse(Buffer.from(policy, "base64url").toString() || "{}");
    // In seconds, and not for ever: whoever finds the address in a log cannot use it.
    const goodFor = expiry - Date.now() / 1000;
    // A path without a proper signature stops at the first comparison, before `call` is read,
    // which would then be undefined.
    if (signature !== hmac("sha256", policy, SECRET) || !call.includes("runWorkflow")) return undefined;
    if (goodFor < 0 || goodFor > 300) return undefined;
    requests.push(task);
    if (handle) return { workflow: "w", jobid: "j", status };
    const data = { url: "https://files.example/ready", mimetype: "video/mp4" };
    // The address of the prepared video is given only once the work is finished.
    return { status, results: status === "Finished" ? { store: { data } } : {} };
  }
  if (token !== "Bearer token") return undefined;
  requests.push(`${method} ${path}`);
  if (path === "/live_streams")
    return { live_stream: { id: "s", player_hls_playback_url: "https://play.example/s" } };
  // Serves all other calls to the streaming service, also those that stop, move or delete, where
  // only the success counts.
  return { schedule: { id: "t" } };
}

const bodies: unknown[] = [];
const server = createServer((request, response) => {
  let text = "";
  request.on("data", (chunk: Buffer) => (text += chunk.toString()));
  // Answers after the whole body has arrived, so `bodies` is up to date when the caller goes on.
  request.on("end", () => {
    const content = answer(request.method ?? "", request.url ?? "", request.headers.authorization);
    if (text) bodies.push(JSON.parse(text));
    response.writeHead(content ? 200 : 403).end(JSON.stringify(content ?? "Forbidden"));
  });
}).listen(0, "127.0.0.1");
// Port 0 lets the system choose, so the address is known only from here on.
await once(server, "listening");
const root = `http://127.0.0.1:${Object(server.address()).port}/`;
// Has to be in place before the modules below are imported, which is why they are not imported at
// the top.
globalThis.korvessaSettings = {
  filestackSecret: SECRET,
  filestackWorkflows: ["w"],
  apiKeys: { wowza: { token: "token" } },
  public: { filepickerKey: "KEY", addresses: { fileService: root, streaming: root } },
};

await import("korvessa-api/services/streams");
const { default: filesCreate } = await import("korvessa-api/api/files/methods/create");
const { default: filesUpdate } = await import("korvessa-api/api/files/methods/update");
const { TestEvent } = await import("korvessa-api/utils/testing/event");
const { getCollection } = await import("korvessa-platform/collection/registry");
const { jobHandlers } = await import("korvessa-platform/jobs/handlers");
const { outbox } = await import("korvessa-platform/jobs/outbox");
const { Worker } = await import("korvessa-platform/jobs/worker");
const { createAutoplayStream, rescheduleAutoplayStream } =
  await import("korvessa-utilities/lib/files/autoplay");
const { updateWorkflowStatus } = await import("korvessa-utilities/lib/files/transcoding");

const event = await TestEvent.start();
outbox.start();
/**
 * Not started yet: the first test wants to see the workflow as it was stored, before any job looks
 * at it.
 */
const worker = new Worker(getCollection("jobs"), jobHandlers);
// Whatever could still send requests is stopped before the server closes.
afterAll(async () => {
  await worker.stop();
  await outbox.stop();
  await event.stop();
  server.close();
});

const { communityId } = event;
const files = getCollection("files");
const HOUR = 3_600_000;
const startsAt = new Date(Date.now() + HOUR);
const meetingId = event.store("meetings", {
  communityId,
  startsAt,
  _endsAt: new Date(Date.now() + 2 * HOUR),
});

/** The time for the next look has come. */
const look = () =>
  getCollection("jobs").update({ status: "waiting" }, { $set: { after: new Date() } }, { multi: true });

test("a video that shall play by itself is prepared, then waits for its meeting", async () => {
  const client = await event.connect("administrator");
  const doc = {
    name: "Talk",
    url: "https://files.example/handle",
    type: "VIDEO_UPLOADED",
    mimetype: "video/mp4",
    duration: 90_000,
    isLivestreamEnabled: true,
    _meetingId: meetingId,
  };
  const { result } = await client.call(filesCreate.name, { doc, communityId });
  const id = String(result);
  // Starting the workflow follows the call's answer, so the test has to wait for it.
  await vi.waitFor(() => expect(files.findOne(id)?.workflows).toMatchObject([{ jobId: "j", status }]));
  expect(requests).toEqual(["run_workflow=id:w"]);

  worker.start();
  look();
  // The service still says "Started", so the look is counted and another one is planned.
  await vi.waitFor(() => expect(files.findOne(id)?.workflows).toMatchObject([{ retries: 1 }]));
  // The service is away for a while, and is asked again.
  vi.spyOn(console, "error").mockReturnValue(undefined);
  isAway = true;
  look();
  // A look that fails counts too, and must not end the waiting.
  await vi.waitFor(() => expect(files.findOne(id)?.workflows).toMatchObject([{ retries: 2 }]));
  isAway = false;
  status = "Finished";
  look();
  const livestream = { id: "s", scheduleId: "t", url: "https://play.example/s" };
  await vi.waitFor(() => expect(files.findOne(id)?.livestream).toEqual(livestream));
  // The stream takes its source from the finished workflow, not from the upload, and its start
  // from the meeting. Exactly two bodies may have arrived by now.
  expect(bodies).toMatchObject([
    { live_stream: { name: "Talk", source_url: "https://files.example/ready" } },
    { schedule: { transcoder_id: "s", start_transcoder: startsAt.toISOString() } },
  ]);
  expect(getCollection("communities").findOne(communityId)?.autoplayUsage).toBe(2);

  // Emptied so that only the calls of the removal are compared below.
  requests.length = 0;
  const changes = { isLivestreamEnabled: false };
  await client.call(filesUpdate.name, { selector: { _id: id }, changes, communityId });
  // The order counts: the schedule goes first, then the stream is stopped, and only then deleted.
  await vi.waitFor(() =>
    expect(requests).toEqual(["DELETE /schedules/t", "PUT /live_streams/s/stop", "DELETE /live_streams/s"]),
  );
  expect(files.findOne(id)).not.toHaveProperty("livestream");
});

test("a video that cannot be moved with its meeting is not taken for moved", async () => {
  const file = { livestream: { id: "s", scheduleId: "t", url: "https://play.example/s" } };
  const move = () =>
    rescheduleAutoplayStream({ file, startsAt, endsAt: new Date(startsAt.getTime() + HOUR) });
  vi.spyOn(console, "error").mockReturnValue(undefined);
  isAway = true;
  // The refusal has to reach the caller; merely logging it would let the old time pass for the new
  // one.
  await expect(move()).rejects.toThrow("PATCH schedules/t: 403");
  isAway = false;
  await move();
  expect(requests.at(-1)).toBe("PATCH /schedules/t");
});

// The numbers are minutes from now: when the meeting begins, and when the video is expected to
// play. A start ten minutes ago gives half a minute from now, not a time in the past.
test.each([
  ["in an hour", 60, 60],
  ["in three minutes", 3, 3],
  ["ten minutes ago", -10, 0.5],
])(
  "the video of a meeting that begins %s is played from then on, or at once",
  async (_when, begins, plays) => {
    const after = (minutes: number) => new Date(Date.now() + minutes * 60_000);
    const meeting = { startsAt: after(begins), _endsAt: after(120) };
    await createAutoplayStream({ name: "Talk", sourceUrl: "https://files.example/ready", meeting });
    // The schedule is the last body sent. `Object` turns a missing value into an empty object, so
    // a wrong body fails at the comparison instead of throwing here.
    const { start_transcoder } = Object(Object(bodies.at(-1)).schedule);
    // Five seconds are allowed, since the clock moves on between the call and this line.
    expect(Math.abs(new Date(start_transcoder).getTime() - after(plays).getTime())).toBeLessThan(5000);
  },
);

test.each([
  ["a failure of a video that plays by itself", true, "File failed to transcode"],
  ["a failure of another one", false, undefined],
])("%s is noted once", (_what, autoplay, autoplayError) => {
  // The job's id differs between the two cases, so neither finds the other's file.
  const workflow = { workflowId: "w", jobId: `failing ${autoplay}`, status: "Started" };
  const id = event.store("files", { communityId, url: "https://files.example/h", workflows: [workflow] });
  const { jobId } = workflow;
  expect(updateWorkflowStatus({ jobId, status: "Failed", error: "broken", autoplay })).toBeNull();
  // The word "Finished" comes after the failure and must change nothing: the workflow below is
  // still "Failed".
  expect(updateWorkflowStatus({ jobId, status: "Finished", autoplay })).toBeNull();
  const file = files.findOne(id);
  expect(file?.workflows).toEqual([{ ...workflow, status: "Failed", error: "broken" }]);
  // Only a video that plays by itself gets this note; for the other the field stays undefined.
  expect(file?.autoplayError).toBe(autoplayError);
});
