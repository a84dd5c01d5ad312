/*
 * Moves finished recordings from the video service into the event's files through two kinds of
 * jobs. An hourly search picks meetings that ended within the last day and hands them to
 * `fetchRecordingOf`, which queues a transfer unless one is under way. The transfer keeps the
 * files first, then adds them to the meeting in one atomic step, and only after that has the
 * service remove its copy. If anything fails before they are added, the uploads are dropped and
 * the error leaves the job to be tried again.
 */
import { dropUpload, keepUpload } from "korvessa-api/api/files/keep-upload";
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
/**
 * A kind that is not listed is stored as "application/octet-stream".
 */
const MIMETYPES: Readonly<Record<string, string>> = {
  [VIDEO]: "video/mp4",
  M4A: "audio/mp4",
  CHAT: "text/plain",
  TRANSCRIPT: "text/vtt",
};
/**
 * Says under which key a file accompanies the video. Kinds that are missing here, such as a
 * timeline, are not fetched; the video itself is chosen separately.
 */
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
  // Without an extension from the service the kind serves as one: "Talk" with kind "MP4" becomes
  // "Talk.mp4".
  const filename = `${name}.${(textOf(file, "file_extension") ?? typeOf(file)).toLowerCase()}`;
  const mimetype = MIMETYPES[typeOf(file)] ?? "application/octet-stream";
  // Here the file service fetches the recording itself, so the token has to travel in the address.
  // Below, this server fetches it and can send the token as a header.
  if (hasFileService()) {
    address.searchParams.set("access_token", token);
    const stored = await storeImageOnFilestack({ url: address.href, mimetype, patience: HOUR });
    if (!stored) throw new Error(`The file service has not taken "${filename}"`);
    // A size that is missing or not a number becomes 0.
    return { url: stored.url, filename, mimetype, size: Number(file["file_size"]) || 0 };
  }
  // Ends when the job is aborted or after an hour, whichever comes first.
  const response = await fetch(address, {
    headers: { Authorization: `Bearer ${token}` },
    signal: AbortSignal.any([signal, AbortSignal.timeout(HOUR)]),
  });
  if (!response.ok || !response.body)
    throw new Error(`The video service has not given "${filename}": ${response.status}`);
  return keepUpload({ content: response.body, userId: "", filename, mimetype });
}

/** The files of each stretch that was recorded without a break. */
function stretchesIn(recordings: Fields): Fields[][] {
  const files = memberOf(recordings, "recording_files");
  const all = Array.isArray(files) ? files.filter(isFields) : [];
  // One unfinished file holds up the whole recording. Otherwise the meeting would count as
  // recorded with a part missing, and the service's copy would be removed.
  if (all.some((file) => textOf(file, "status") === "processing"))
    throw new Error("The video service still works on the recording");
  // Files with the same start belong together: two that start at 09:00 and one at 10:00 make two
  // stretches.
  return Object.values(groupBy(all, (file) => textOf(file, "recording_start")));
}

/**
 * In milliseconds, or NaN when the time cannot be read.
 */
const timeOf = (file: Fields, name: string): number => new Date(textOf(file, name) ?? "").getTime();

type Keep = (file: Fields, name: string) => Promise<Upload>;

/**
 * Gives one entry, or none if the stretch has no video; a chat or sound without a video is not
 * kept.
 */
async function keepStretch(files: readonly Fields[], name: string, keepFile: Keep): Promise<Recorded[]> {
  const videos = files.filter((file) => typeOf(file) === VIDEO);
  // Takes the fullest view if there is one, else the first video in the service's order.
  const video = videos.find((file) => textOf(file, "recording_type") === FULL_VIEW) ?? videos[0];
  if (!video) return [];
  const supportingFiles: Record<string, Upload> = {};
  for (const file of files) {
    const key = SUPPORTING.get(typeOf(file));
    // The first file of each kind wins; further ones are not even fetched.
    if (key && !supportingFiles[key]) supportingFiles[key] = await keepFile(file, name);
  }
  const upload = await keepFile(video, name);
  // With an unreadable time this is NaN, which is not above 0, so the duration is then left out.
  const duration = timeOf(video, "recording_end") - timeOf(video, "recording_start");
  const type = FILE_TYPES.VIDEO_RECORDED;
  return [{ ...upload, ...(duration > 0 && { duration }), name, type, supportingFiles }];
}

/**
 * Looked up anew on each call, so a meeting that was removed meanwhile is no longer found.
 */
const findMeeting = (meetingId: string): Meeting | undefined =>
  getCollection(COLLECTIONS_NAMES.MEETINGS).findOne({ _id: meetingId, removedAt: null });

/** Adds the files to the meeting, unless another server has done so meanwhile. */
const addTo = ({ _id: _meetingId, communityId }: Meeting, files: readonly Recorded[]): boolean =>
  atomic(() => {
    // The downloads may have taken long, so the meeting passed in can be out of date. Checking and
    // inserting in one atomic step keeps two transfers from both adding files.
    const meeting = findMeeting(_meetingId);
    if (!meeting || meeting.checkIsRecorded()) return false;
    for (const file of files)
      getCollection(COLLECTIONS_NAMES.FILES).insert({ ...file, communityId, _meetingId });
    // False for an empty list as well, so a recording without any video stays at the service.
    return files.length > 0;
  });

async function transfer(meeting: Meeting, zoomMeetingId: string, signal: AbortSignal): Promise<void> {
  const { _id: meetingId, name: title = "Recording" } = meeting;
  const recordings = await getMeetingRecordings(zoomMeetingId);
  // Throwing rather than returning keeps the job from counting as done, so that it is tried again
  // later.
  if (!recordings) throw new Error(`The recording of meeting ${meetingId} is not there yet`);
  const token = textOf(recordings, "download_token") ?? "";
  // Notes each file as soon as it is kept, so that even a stretch that breaks off halfway can be
  // cleared up.
  const uploads: Upload[] = [];
  const keepFile: Keep = async (file, name) => {
    const upload = await keep(file, name, token, signal);
    uploads.push(upload);
    return upload;
  };
  let isAdded = false;
  try {
    const stretches = stretchesIn(recordings);
    const files: Recorded[] = [];
    for (const [index, stretch] of stretches.entries()) {
      // Numbered only if there are several: "Talk" in two stretches gives "Talk (1)" and "Talk
      // (2)".
      const name = stretches.length > 1 ? `${title} (${index + 1})` : title;
      files.push(...(await keepStretch(stretch, name, keepFile)));
    }
    isAdded = addTo(meeting, files);
  } finally {
    // The next try fetches them again.
    if (!isAdded) await Promise.all(uploads.map(dropUpload));
  }
  logZemloAutoRecord("transferred", { meetingId, files: uploads.length, isAdded });
  // The service keeps them in its trash for a while.
  if (isAdded) await removeMeetingRecordings(zoomMeetingId);
}

const jobSchema = schema({ meetingId: Id });

handleJobs(MEETINGS_ZEMLO_TRANSFER_RECORDING, async ({ data, signal }) => {
  const meeting = findMeeting(jobSchema.parse(data).meetingId);
  const zoomMeetingId = meeting?.externalWebinar?.id;
  // A meeting that is gone, has no number at the service or is already recorded ends the job
  // quietly, as another try would not help.
  if (!meeting || !zoomMeetingId || meeting.checkIsRecorded()) return;
  await transfer(meeting, zoomMeetingId, signal);
});

/** Fetches what was recorded of a meeting, if it was to be recorded. */
export function fetchRecordingOf(meetingId: string): void {
  const jobs = getCollection("jobs");
  const type = MEETINGS_ZEMLO_TRANSFER_RECORDING;
  // Every status but these three counts as under way, so a transfer waiting for its next try also
  // blocks a new one, while a failed one does not.
  const underWay = {
    type,
    "data.meetingId": meetingId,
    status: { $nin: ["completed", "failed", "cancelled"] },
  };
  // Looking for a job and creating one happen together, so two callers at the same time do not
  // queue two transfers.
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
  // An hourly run sees each meeting about 24 times before it drops out of this window.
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
