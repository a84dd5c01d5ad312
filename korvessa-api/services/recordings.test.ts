import { readFileSync } from "node:fs";
import { KEYS, startVideoService } from "korvessa-utilities/lib/zoom/testing/service";
import { afterAll, expect, test, vi } from "vitest";

const service = await startVideoService();
afterAll(service.stop);
// Set before the modules below are loaded. They are imported dynamically for that reason, as
// static imports would run before this assignment.
globalThis.korvessaSettings = {
  apiKeys: { zoom: KEYS },
  public: { addresses: { videoMeetingsApi: service.root } },
};

const { pathOf } = await import("korvessa-api/api/files/keep-upload");
const { fetchRecordingOf } = await import("korvessa-api/services/recordings");
const { testEvent } = await import("korvessa-collections/collections/meetings/testing/event");
const { getCollection } = await import("korvessa-platform/collection/registry");
const { jobHandlers } = await import("korvessa-platform/jobs/handlers");
const { startJobs } = await import("korvessa-collections/testing/jobs");
const { ownFiles } = await import("korvessa-utilities/lib/files/own-files");
const { JOB_TYPES } = await import("korvessa-utilities/constants/jobs/types");

const HOUR = 3_600_000;
const start = "2026-05-01T09:00:00Z";

const recorded = (file_type: string, more: object = {}) => ({
  file_type,
  file_extension: file_type === "CHAT" ? "TXT" : file_type,
  recording_start: start,
  recording_end: "2026-05-01T09:45:00Z",
  status: "completed",
  download_url: `${service.recorded}${file_type.toLowerCase()}`,
  ...more,
});

test("what was recorded of a live meeting becomes its file, also when nobody has told that it is ready", async () => {
  const { communityId } = testEvent();
  const meetings = getCollection("meetings");
  // Stores a meeting here and at the service under the same number. It ended an hour ago, which is
  // within the day that the search for missing recordings looks back.
  const meeting = (id: number, more: object = {}) => {
    service.meetings.set(`meetings/${id}`, { id, people: [] });
    return meetings.insert(
      {
        communityId,
        name: "Harbour lights",
        enabledForZEMLO: true,
        enabledForAutoRecord: true,
        externalWebinar: { id: String(id) },
        startsAt: new Date(Date.now() - 2 * HOUR),
        _endsAt: new Date(Date.now() - HOUR),
        duration: 60,
        ...more,
      },
      { noHooks: true, validate: false },
    );
  };
  const recordedId = meeting(1);
  const privateId = meeting(2, { enabledForAutoRecord: false });
  const view = (name: string) => ({
    recording_type: name,
    download_url: `${service.recorded}${name}`,
  });
  // Replaces the entry that `meeting(1)` made. The gallery view comes first, so taking simply the
  // first video would fail the test. The timeline is of a kind that is not kept.
  service.meetings.set("meetings/1", {
    id: 1,
    people: [],
    recordings: [
      recorded("MP4", view("gallery_view")),
      recorded("MP4", view("shared_screen_with_speaker_view")),
      recorded("CHAT"),
      recorded("TIMELINE"),
    ],
  });
  fetchRecordingOf(privateId);
  // A meeting that did not ask for recording gets no job.
  expect(getCollection("jobs").find({}).count()).toBe(0);

  // Half of it is fetched when the service fails.
  service.failOnce("/recorded/shared_screen_with_speaker_view");
  const transfer = jobHandlers.get(JOB_TYPES.MEETINGS_ZEMLO_TRANSFER_RECORDING);
  const job = getCollection("jobs").newJobInstance("COUNT", { meetingId: recordedId });
  // The chat is fetched before the video, so one upload already exists when the video's download
  // fails.
  await expect(transfer?.(job)).rejects.toThrow("500");
  // That upload has been dropped again.
  expect(ownFiles.find({}).count()).toBe(0);

  startJobs();
  getCollection("jobs").create(JOB_TYPES.MEETINGS_ZEMLO_TRANSFER_MISSING_RECORDING);
  // The service is told to delete only after the files are stored, so once this request is seen
  // the meeting can be read.
  await vi.waitFor(() => expect(service.requests).toContain("DELETE meetings/1/recordings"));

  const files = meetings.findOne(recordedId)?.getFiles() ?? [];
  // The duration comes from the video's own times: 09:00 to 09:45 is 45 minutes, or 2,700,000
  // milliseconds.
  expect(files).toMatchObject([
    {
      type: "VIDEO_RECORDED",
      name: "Harbour lights",
      filename: "Harbour lights.mp4",
      mimetype: "video/mp4",
      duration: 45 * 60_000,
      supportingFiles: { chat: { filename: "Harbour lights.txt", mimetype: "text/plain" } },
    },
  ]);
  const handle = files[0]?.url.split("/").at(-1) ?? "";
  // The content shows which of the two views was chosen.
  expect(readFileSync(pathOf(handle), "utf8")).toBe("what /recorded/shared_screen_with_speaker_view holds");
  // The meeting is recorded by now, so asking again adds no second transfer.
  fetchRecordingOf(recordedId);
  expect(getCollection("jobs").find({ type: JOB_TYPES.MEETINGS_ZEMLO_TRANSFER_RECORDING }).count()).toBe(1);
});
