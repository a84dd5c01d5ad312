import { currentTime } from "korvessa-platform/reactivity/now";
import type { File, FileLists } from "korvessa-ui/containers/widgets/files-list/sort-files";
import { isPlayersVideo, nameOfVideo } from "korvessa-ui/containers/widgets/files-list/sort-files";

/** A video that the session's player offers. */
export type PlayerVideo = Readonly<{
  _id: string;
  name: string;
  url?: string | undefined;
  imageUrl?: string | undefined;
  /** It lies at the video service, whose page plays it. */
  shouldUseZoomPlayer?: boolean | undefined;
  /** Stands for the live meeting itself. */
  isLiveMeetingVideo?: boolean | undefined;
}>;

type Session = Readonly<{
  _id: string;
  name?: string | undefined;
  startsAt?: Date | undefined;
  enabledForZEMLO?: boolean | undefined;
  enabledForVirtualVideos?: boolean | undefined;
  hasEnded(): boolean;
}>;

/** Whether a video that plays for all at once is still running. */
export const isStreaming = (
  {
    isLivestreamEnabled,
    livestream,
    duration,
  }: Pick<File, "isLivestreamEnabled" | "livestream" | "duration">,
  { startsAt, hasEnded }: Pick<Session, "startsAt"> & Readonly<{ hasEnded: boolean }>,
): boolean =>
  Boolean(isLivestreamEnabled && livestream?.url && startsAt) &&
  !hasEnded &&
  (!duration || currentTime() < Number(startsAt) + duration);

/** What the player of a session has to show: recordings first, then the prepared videos, then the live meeting. */
export function videosOf(
  meeting: Session,
  { videos, recordingVideos }: Pick<FileLists, "videos" | "recordingVideos">,
): readonly PlayerVideo[] {
  const hasEnded = meeting.hasEnded();
  const prepared = meeting.enabledForVirtualVideos ? videos.filter(isPlayersVideo) : [];
  const files = [...recordingVideos, ...prepared].map((file, index, shown) => ({
    _id: file._id,
    name: nameOfVideo(file, index, shown, meeting.name),
    url: (isStreaming(file, { startsAt: meeting.startsAt, hasEnded }) && file.livestream?.url) || file.url,
  }));
  const live = { _id: meeting._id, name: "Live meeting", isLiveMeetingVideo: true };
  return meeting.enabledForZEMLO && !hasEnded ? [...files, live] : files;
}
