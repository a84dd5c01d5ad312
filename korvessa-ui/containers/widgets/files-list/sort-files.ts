import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { getVideo } from "korvessa-utilities/common/embed-videos";
import { isEmbeddable } from "korvessa-utilities/common/file";
import { FILE_TYPES } from "korvessa-utilities/constants/files";
import { groupBy } from "korvessa-vendor/lodash";

export type File = RecordIn<"files">;

/** What of a meeting decides about its files. */
export type FilesMeeting = Readonly<{
  startsAt?: Date | undefined;
  releaseVideoOnStart?: boolean | undefined;
  publishRecording?: boolean | undefined;
  isPoster?: boolean | undefined;
  enabledForVirtualVideos?: boolean | undefined;
  getDurationUntilStart(minutesBefore?: number): Readonly<{ asMilliseconds(): number }>;
}>;

export type FileLists = Readonly<{
  files: File[];
  videos: File[];
  nonVideos: File[];
  recordingVideos: File[];
  /** The documents of a poster that can be shown on the page. */
  embeddableFiles?: File[];
}>;

const { FILE_EXTERNAL, FILE_UPLOADED, VIDEO_EXTERNAL, VIDEO_RECORDED, VIDEO_UPLOADED } = FILE_TYPES;

/** The clocks of the server and of the page are not quite the same. */
export const EARLY = 300;

/** An import calls a film of a video site by a part of its address, such as "watch": the session's name says more. */
const isNamed = ({ name, url }: File): boolean =>
  Boolean(name) && !(getVideo(url).id && url?.split(/[/?#&=]/).includes(name ?? ""));

/** What a video of a list is called. Films that are called as their session are told apart by their place. */
export function nameOfVideo(
  video: File,
  index: number,
  { length }: readonly File[],
  sessionName: string | undefined,
): string {
  const ofSession = sessionName && length > 1 ? `${sessionName} (${index + 1})` : sessionName;
  return (isNamed(video) ? video.name : video.filename || ofSession || video.name) || "Video";
}

export const isHeldBack = (meeting: FilesMeeting | undefined): boolean =>
  Boolean(meeting?.releaseVideoOnStart) && (meeting?.getDurationUntilStart(0).asMilliseconds() ?? 0) > EARLY;

/** Those that a meeting's own player shows. */
export const isPlayersVideo = ({ type }: File): boolean => type === VIDEO_UPLOADED || type === VIDEO_EXTERNAL;

function listOf(file: File): "videos" | "nonVideos" | "recordingVideos" {
  const { type, mimetype, url, supportingFiles } = file;
  if (!file.isVideo()) return "nonVideos";
  if (type === VIDEO_RECORDED && supportingFiles) return "recordingVideos";
  const isPlayed =
    isPlayersVideo(file) ||
    (type === FILE_UPLOADED && mimetype?.startsWith("video/")) ||
    (type === FILE_EXTERNAL && getVideo(url).id);
  return isPlayed ? "videos" : "nonVideos";
}

/** Sorts files into videos, recordings and others, and keeps back what members of a meeting are not to see yet. */
export function sortFiles(files: File[], meeting: FilesMeeting | undefined): FileLists {
  const { videos = [], nonVideos = [], recordingVideos = [] } = groupBy(files, listOf);
  const isSecret = isHeldBack(meeting);
  return {
    files,
    videos: isSecret ? videos.filter((file) => !isPlayersVideo(file)) : videos,
    nonVideos,
    recordingVideos: meeting && !meeting.publishRecording ? [] : recordingVideos,
    ...(meeting?.isPoster && { embeddableFiles: files.filter(isEmbeddable) }),
  };
}
