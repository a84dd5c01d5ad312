import { keepUpload } from "korvessa-api/api/files/keep-upload";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { type Fields, isFields } from "korvessa-platform/ejson";
import { handleJobs } from "korvessa-platform/jobs/handlers";
import { Id, schema } from "korvessa-platform/schema/schema";
import { startup } from "korvessa-platform/startup";
import { logZemloAutoRecord } from "korvessa-utilities/common/logs/zemloAutoRecord";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { FILE_TYPES, SUPPORTING_FILE_KEYS } from "korvessa-utilities/constants/files";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import { storeImageOnFilestack } from "korvessa-utilities/lib/files/filestack";
import { hasFileService } from "korvessa-utilities/lib/files/own-files";
import type { Upload } from "korvessa-utilities/lib/files/upload-path";
import { hasVideoAccount } from "korvessa-utilities/lib/zoom/app-token";
import { getMeetingRecordings, removeMeetingRecordings } from "korvessa-utilities/lib/zoom/zoom-api";
import { groupBy } from "korvessa-vendor/lodash";

/**
 * The recordings of live meetings. The video service makes them where a meeting asks for it; afterwards they become
 * files of the meeting, and members watch them on its page.
 */

const { MEETINGS_ZEMLO_TRANSFER_MISSING_RECORDING, MEETINGS_ZEMLO_TRANSFER_RECORDING } = JOB_TYPES;

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

/** The kinds of files that a recording has at the service. */
const VIDEO = "MP4";
const MIMETYPES: Readonly<Record<string, string>> = {
  [VIDEO]: "video/mp4",
  M4A: "audio/mp4",
  CHAT: "text/plain",
  TRANSCRIPT: "text/vtt",
};
const SUPPORTING: ReadonlyMap<string, string> = new Map([
  ["M4A", SUPPORTING_FILE_KEYS.AUDIO],
  ["CHAT", SUPPORTING_FILE_KEYS.CHAT],
  ["TRANSCRIPT", SUPPORTING_FILE_KEYS.TRANSCRIPT],
]);

/** Of several views of the same time, this one shows most: the slides and who speaks. */
const FULL_VIEW = "shared_screen_with_speaker_view";

const typeOf = (file: Fields): string => textOf(file, "file_type") ?? "";

type Recorded = Upload &
  Readonly<{
    name: string;
    type: string;
    duration?: number;
    supportingFiles: Readonly<Record<string, Upload>>;
  }>;

/** Has one file kept where the event's other files are. */
async function keep(file: Fields, name: string, token: string, signal: AbortSignal): Promise<Upload> {
  const address = new URL(textOf(file, "download_url") ?? "");
  const filename = `${name}.${(textOf(file, "file_extension") ?? typeOf(file)).toLowerCase()}`;
  const mimetype = MIMETYPES[typeOf(file)] ?? "application/octet-stream";
  if (hasFileService()) {
    address.searchParams.set("access_token", token);
    const stored = await storeImageOnFilestack({ url: address.href, mimetype, patience: HOUR });
    if (!stored) throw new Error(`The file service has not taken "${filename}"`);
    return { url: stored.url, filename, mimetype, size: Number(file["file_size"]) || 0 };
  }
  const response = await fetch(address, { headers: { Authorization: `Bearer ${token}` }, signal });
  if (!response.ok || !response.body)
    throw new Error(`The video service has not given "${filename}": ${response.status}`);
  return keepUpload({ content: response.body, userId: "", filename, mimetype });
}

/** The files of each stretch that was recorded without a break. */
function stretchesIn(recordings: Fields): Fields[][] {
  const files = memberOf(recordings, "recording_files");
  const all = Array.isArray(files) ? files.filter(isFields) : [];
  if (all.some((file) => textOf(file, "status") === "processing"))
    throw new Error("The video service still works on the recording");
  return Object.values(groupBy(all, (file) => textOf(file, "recording_start")));
}

const timeOf = (file: Fields, name: string): number => new Date(textOf(file, name) ?? "").getTime();

async function keepStretch(
  files: readonly Fields[],
  name: string,
  token: string,
  signal: AbortSignal,
): Promise<Recorded | undefined> {
  const videos = files.filter((file) => typeOf(file) === VIDEO);
  const video = videos.find((file) => textOf(file, "recording_type") === FULL_VIEW) ?? videos[0];
  if (!video) return undefined;
  const supportingFiles: Record<string, Upload> = {};
  for (const file of files) {
    const key = SUPPORTING.get(typeOf(file));
    if (key && !supportingFiles[key]) supportingFiles[key] = await keep(file, name, token, signal);
  }
  const duration = timeOf(video, "recording_end") - timeOf(video, "recording_start");
  return {
    ...(await keep(video, name, token, signal)),
    ...(duration > 0 && { duration }),
    name,
    type: FILE_TYPES.VIDEO_RECORDED,
    supportingFiles,
  };
}

const findMeeting = (meetingId: string): Meeting | undefined =>
  getCollection(COLLECTIONS_NAMES.MEETINGS).findOne({ _id: meetingId, removedAt: null });

async function transfer(meeting: Meeting, zoomMeetingId: string, signal: AbortSignal): Promise<void> {
  const { _id: _meetingId, communityId, name: title = "Recording" } = meeting;
  const recordings = await getMeetingRecordings(zoomMeetingId);
  if (!recordings) throw new Error(`The recording of meeting ${_meetingId} is not there yet`);
  const token = textOf(recordings, "download_token") ?? "";
  const stretches = stretchesIn(recordings);
  const kept: Recorded[] = [];
  for (const [index, files] of stretches.entries()) {
    const name = stretches.length > 1 ? `${title} (${index + 1})` : title;
    const file = await keepStretch(files, name, token, signal);
    if (file) kept.push(file);
  }
  const isNew = atomic(() => {
    if (!findMeeting(_meetingId) || findMeeting(_meetingId)?.checkIsRecorded()) return false;
    for (const file of kept)
      getCollection(COLLECTIONS_NAMES.FILES).insert({ ...file, communityId, _meetingId });
    return kept.length > 0;
  });
  logZemloAutoRecord("transferred", { meetingId: _meetingId, files: kept.length, isNew });
  // The service keeps them in its trash for a while.
  if (isNew) await removeMeetingRecordings(zoomMeetingId);
}

const jobSchema = schema({ meetingId: Id });

handleJobs(MEETINGS_ZEMLO_TRANSFER_RECORDING, async ({ data, signal }) => {
  const meeting = findMeeting(jobSchema.parse(data).meetingId);
  const zoomMeetingId = meeting?.externalWebinar?.id;
  if (!meeting || !zoomMeetingId || meeting.checkIsRecorded()) return;
  await transfer(meeting, zoomMeetingId, signal);
});

/** Fetches what was recorded of a meeting, if it was to be recorded. */
export function fetchRecordingOf(meetingId: string): void {
  const jobs = getCollection("jobs");
  const type = MEETINGS_ZEMLO_TRANSFER_RECORDING;
  const underWay = {
    type,
    "data.meetingId": meetingId,
    status: { $nin: ["completed", "failed", "cancelled"] },
  };
  atomic(() => {
    const meeting = findMeeting(meetingId);
    if (!meeting?.enabledForAutoRecord || meeting.checkIsRecorded() || jobs.findOne(underWay)) return;
    const retry = { retries: 5, wait: MINUTE, backoff: "exponential" } as const;
    jobs.create(type, { meetingId }, { retry });
  });
}

/** The service's word that a recording is ready may be lost, or not be sent to this installation at all. */
handleJobs(MEETINGS_ZEMLO_TRANSFER_MISSING_RECORDING, () => {
  const now = Date.now();
  const ended = { $gt: new Date(now - DAY), $lt: new Date(now) };
  getCollection(COLLECTIONS_NAMES.MEETINGS)
    .find({ enabledForZEMLO: true, enabledForAutoRecord: true, _endsAt: ended, removedAt: null })
    .fetch()
    .filter((meeting) => meeting.checkIsProcessingRecording())
    .forEach(({ _id }) => fetchRecordingOf(_id));
});

startup(() => {
  if (hasVideoAccount()) getCollection("jobs").keepRepeating(MEETINGS_ZEMLO_TRANSFER_MISSING_RECORDING, HOUR);
});
