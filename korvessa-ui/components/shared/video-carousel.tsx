/*
 * Shows videos as the slides of a carousel that is loaded apart from this code. Each player is
 * kept under the index of its slide, and before a change the carousel names the index that is
 * left, so that its player can be paused. Pausing goes to the service's own player inside, whose
 * methods differ by service.
 */
import { Icon } from "korvessa-ui/components/shared/icon";
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { VideoPlayer } from "korvessa-ui/components/shared/video-player";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { callOperation, memberOf } from "korvessa-utilities/common/operation";
import { Suspense, useRef } from "korvessa-vendor/react";
import type { ComponentProps, MouseEvent, PropsWithChildren } from "korvessa-vendor/react";
import type { MediaPlayerInstance } from "korvessa-vendor/react-player";

/**
 * The Suspense in VideoCarousel has no fallback, so nothing is shown there until this is loaded.
 */
const Carousel = lazyPart(() => import("korvessa-ui/components/shared/kit/carousel"));

type Video = ComponentProps<typeof VideoPlayer>["video"] &
  Readonly<{ _id: string; isDownloadEnabled?: boolean | null | undefined }>;

/** What the kit gives an arrow. Its class says whether there is a slide in that direction. */
type ArrowProps = Readonly<{
  className?: string | undefined;
  onClick?: ((event: MouseEvent) => void) | null | undefined;
}>;

/** Leads to a neighbouring video, if there is one. */
function Arrow({ className = "", onClick, children }: PropsWithChildren<ArrowProps>) {
  // Compares whole class names: "slick-arrow slick-disabled" disables the button, a longer name
  // that merely contains the word does not.
  const disabled = className.split(" ").includes("slick-disabled");
  return (
    <button
      type="button"
      className={className}
      disabled={disabled}
      aria-disabled={disabled}
      onClick={onClick ?? undefined}
    >
      {children}
    </button>
  );
}

/** How the players of different services are told to pause. */
const PAUSE = ["pause", "pauseVideo"];

/**
 * Takes a missing player too, for a slide whose player has not been handed over or is gone. Each
 * name is tried only if the inner player has a function under it, as calling one it lacks would
 * fail.
 */
function pause(player: MediaPlayerInstance | null | undefined): void {
  const inner: unknown = player?.getInternalPlayer();
  for (const name of PAUSE) if (typeof memberOf(inner, name) === "function") callOperation(inner, name);
}

type Props = Readonly<{ videos: readonly Video[]; styleName: StyleName }>;

/** Videos one after the other. Who goes on to the next pauses the one that is left. */
export function VideoCarousel({ videos, styleName }: Props) {
  // A ref, so that a player that comes or goes does not draw the carousel again. The keys are
  // places in videos, the same numbers that beforeChange gives, so the slides must stay in the
  // order of that list.
  const players = useRef(new Map<number, MediaPlayerInstance | null>());
  return (
    <Suspense>
      <Carousel
        {...styleName("videoCarousel")}
        arrows
        adaptiveHeight
        accessibility
        infinite={false}
        prevArrow={
          <Arrow>
            <Icon name="fal fa-chevron-left" /> <span className="arrow-text">Prev</span>
          </Arrow>
        }
        nextArrow={
          <Arrow>
            <span className="arrow-text">Next</span> <Icon name="fal fa-chevron-right" />
          </Arrow>
        }
        beforeChange={(current) => pause(players.current.get(current))}
      >
        {videos.map((video, index) => (
          <div key={video._id}>
            <VideoPlayer
              video={video}
              isDownloadable={video.isDownloadEnabled}
              videoPlayerRef={(player) => void players.current.set(index, player)}
            />
          </div>
        ))}
      </Carousel>
    </Suspense>
  );
}

export default VideoCarousel;
