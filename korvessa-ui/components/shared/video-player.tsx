import { defaultConnection } from "korvessa-platform/client/default";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { Loading } from "korvessa-ui/components/shared/loading";
import { useInterval } from "korvessa-ui/hooks/use-interval";
import { useVideoWatchLogger } from "korvessa-ui/hooks/use-file-access";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import type { StoreState } from "korvessa-ui/store-state";
import { memberOf } from "korvessa-utilities/common/operation";
import { clsx } from "korvessa-vendor/clsx";
import { Suspense, useEffect, useEffectEvent, useState } from "korvessa-vendor/react";
import type { Ref, SyntheticEvent } from "korvessa-vendor/react";
import { useSelector } from "korvessa-vendor/react-redux";
import type { MediaPlayerInstance, ReactPlayerProps } from "korvessa-vendor/react-player";

const MediaPlayer = lazyPart(() => import("korvessa-ui/components/shared/video/media-player"));

/** So often it is noted how long somebody has watched. */
const REPORT_EVERY = 30_000;

type Video = Readonly<{
  url?: string | null | undefined;
  _id?: string | undefined;
  name?: string | null | undefined;
  isVideo?: () => boolean;
  isLiveMeetingVideo?: boolean | null | undefined;
}>;

type Props = Pick<ReactPlayerProps, "playing" | "muted" | "light" | "onEnded"> &
  Readonly<{
    /** An upload, or the address of a video at another service. */
    video: Video;
    isDownloadable?: boolean | null | undefined;
    /** Gets the media player, by which the video can be controlled. */
    videoPlayerRef?: Ref<MediaPlayerInstance> | undefined;
    className?: string | undefined;
  }>;

const prevent = (event: SyntheticEvent): void => event.preventDefault();

const selectIsLoggedIn = ({ auth }: StoreState) => Boolean(auth.get("loggedIn"));

/** Tells the server who watches a stored video, and for how long. */
function useWatching(video: Video) {
  const [isPlaying, setIsPlaying] = useState(false);
  const [file] = useState({ ...video, _id: video._id ?? "" });
  const report = useVideoWatchLogger(file);
  const isLoggedIn = useSelector(selectIsLoggedIn);
  const tell = (next: Parameters<typeof report>[0]): void => {
    if (video._id && isLoggedIn) report(next);
  };
  const turn = (next: boolean): void => {
    setIsPlaying(next);
    tell({ isPlaying: next });
  };
  useInterval(() => tell({ isPlaying: true, flush: true }), isPlaying ? REPORT_EVERY : null);
  const leave = useEffectEvent(() => {
    if (isPlaying) tell({ isPlaying: false });
  });
  useEffect(() => () => leave(), []);
  return { onPlay: () => turn(true), onPause: () => turn(false), onStop: () => turn(false) };
}

/** The browser wants a click before there is sound, or something else has stopped the start: the player waits for its reader. */
const WAITING: readonly unknown[] = ["NotAllowedError", "AbortError"];

/** Players also report what they get over, as a piece of a stream that comes late. */
const isFailure = (error: unknown, report: unknown): boolean =>
  !WAITING.includes(memberOf(error, "name")) && memberOf(report, "fatal") !== false;

const isStream = (url: string): boolean => /\.m3u8(?:$|[?#])/i.test(url);

/** Whether an address leads to a page, as those of video calls and shared folders do, and not to a film. */
const isPage = (url: string): boolean =>
  /^https?:\/\/[^/?#]+(?:\/(?:[^?#]*\/)?(?:[^./?#]*|[^/?#]*\.html?))?(?:[?#]|$)/i.test(url);

/** So often a stream is looked for that is not on. */
const LOOK_EVERY = 10_000;

const Failed = ({ url, className }: Readonly<{ url: string; className?: string | undefined }>) => (
  <p className={clsx("video-player m-failed", className)} role={isStream(url) ? "status" : "alert"}>
    {isStream(url)
      ? "This stream is not on yet, or can’t be reached. It appears here by itself."
      : "This video can’t be played here."}
    {isPage(url) && (
      <AppLink to={url} openInNewTab>
        Open its own page
      </AppLink>
    )}
  </p>
);

function Player({
  video,
  isDownloadable = false,
  videoPlayerRef,
  className,
  onEnded,
  ...rest
}: Props & Readonly<{ video: Readonly<{ url: string }> }>) {
  const { onPlay, onPause, onStop } = useWatching(video);
  const [hasFailed, setHasFailed] = useState(false);
  // What failed for want of a connection plays when there is one again.
  const isConnected = useTracker(() => defaultConnection().status().connected, []);
  useEffect(() => {
    if (isConnected) setHasFailed(false);
  }, [isConnected]);
  useInterval(() => setHasFailed(false), hasFailed && isStream(video.url) ? LOOK_EVERY : null);
  if (hasFailed) return <Failed url={video.url} className={className} />;
  const attributes = {
    "aria-label": video.name || "Video",
    ...(!isDownloadable && { controlsList: "nodownload", onContextMenu: prevent }),
  };
  return (
    <MediaPlayer
      {...rest}
      ref={videoPlayerRef}
      className={clsx("video-player", className)}
      url={video.url}
      width="100%"
      height="auto"
      controls
      playsinline
      config={{ file: { attributes } }}
      onPlay={onPlay}
      onPause={onPause}
      onEnded={() => {
        onStop();
        onEnded?.();
      }}
      onError={(error: unknown, report?: unknown) => {
        if (isFailure(error, report)) setHasFailed(true);
      }}
    />
  );
}

/** Plays a video, wherever it lies. */
export const VideoPlayer = ({ video, ...rest }: Props) =>
  video.url ? (
    <Suspense
      fallback={
        <div className={clsx("video-player video-player-loader", rest.className)}>
          <Loading />
        </div>
      }
    >
      <Player key={video._id ?? video.url} {...rest} video={{ ...video, url: video.url }} />
    </Suspense>
  ) : null;
