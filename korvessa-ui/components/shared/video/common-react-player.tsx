import type { PlayerOperations, PlayerProps } from "korvessa-ui/components/shared/video/player-contract";
import { UNCONTROLLED } from "korvessa-ui/components/shared/video/player-contract";
import { getVideo, getVideoService, VIDEO_SERVICE } from "korvessa-utilities/common/embed-videos";
import type { VideoService } from "korvessa-utilities/common/videos/services";
import { Component } from "korvessa-vendor/react";

type Props = PlayerProps &
  Readonly<{
    service?: VideoService | undefined;
    playerId?: string | undefined;
    /** How the service's player is controlled; what is missing does nothing. */
    operations?: Partial<PlayerOperations> | undefined;
  }>;

/** The media player controls these by itself. */
const KNOWN: readonly unknown[] = [VIDEO_SERVICE.YOUTUBE, VIDEO_SERVICE.VIMEO, VIDEO_SERVICE.WISTIA];

const FEATURES = "autoplay; encrypted-media; fullscreen; picture-in-picture; camera *; microphone *";

/** Plays a video in the frame of its own service. */
export class CommonReactPlayer extends Component<Props> {
  static displayName = "Common";

  static canPlay = (url: unknown): boolean => {
    const { service } = getVideo(typeof url === "string" ? url : undefined);
    return service !== undefined && !KNOWN.includes(service);
  };

  override componentDidMount(): void {
    const { operations, onMount } = this.props;
    onMount?.({ ...UNCONTROLLED, ...operations });
  }

  override render() {
    const { url, service, playerId, operations, onReady } = this.props;
    const video = getVideoService(url);
    if (!video) return null;
    return (
      <div id={playerId} className={`common-player ${service ?? video.service}`}>
        <iframe
          src={video.embedUrl}
          title="Video"
          allow={FEATURES}
          // Who loads the player also says when it is ready.
          onLoad={operations?.load ? undefined : onReady}
        />
      </div>
    );
  }
}
