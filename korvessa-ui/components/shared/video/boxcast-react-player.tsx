/*
 * Lets the media player control a BoxCast player that is built inside a div of this component.
 * Once mounted, the component hands its operations to onMount; the first load opens the player in
 * that div, and every load then puts a channel into it. What the player reports goes back through
 * the callbacks in the props. Until the player is open, commands do nothing and questions are
 * answered with null.
 */
import { UNCONTROLLED } from "korvessa-ui/components/shared/video/player-contract";
import type { PlayerOperations, PlayerProps } from "korvessa-ui/components/shared/video/player-contract";
import { getVideo } from "korvessa-utilities/common/embed-videos";
import { serviceAddress } from "korvessa-utilities/constants/service-address";
import { openBoxcast } from "korvessa-utilities/lib/embeds/boxcast";
import type { BoxcastPlayer } from "korvessa-utilities/lib/embeds/boxcast";
import { Component } from "korvessa-vendor/react";

/**
 * Counts through all instances, so that two players on one page get different element ids.
 */
let count = 0;

const HOST = serviceAddress("video.boxcast", "boxcast.tv");

/** Plays the channels of BoxCast. */
export class BoxcastReactPlayer extends Component<PlayerProps> {
  static displayName = "Boxcast";

  static canPlay = (url: unknown): boolean => {
    // The value may be anything, and new URL would throw on text that is no address.
    const address = URL.canParse(String(url)) ? new URL(String(url)) : undefined;
    return (
      address !== undefined &&
      /^https?:$/.test(address.protocol) &&
      address.host === HOST &&
      address.pathname.startsWith("/view-embed/") &&
      address.search.length > 1
    );
  };

  readonly #playerId = this.props.config?.playerId ?? `boxcast-player-${++count}`;
  #player: BoxcastPlayer | undefined;
  #isGone = false;

  readonly #load = async (url: string): Promise<void> => {
    if (!this.#player) {
      const player = await openBoxcast(this.#playerId);
      // The component may have been unmounted while the player was opening. componentWillUnmount
      // had no player to unload then, so it is done here, and nothing is loaded or reported.
      if (this.#isGone) return player.unload();
      this.#player = player;
      this.props.onLoaded?.();
    }
    // Each callback looks up this.props when it runs, so it calls the handler of the latest
    // drawing. States that are not listed here are ignored.
    const states: Readonly<Record<string, (() => void) | undefined>> = {
      play: () => this.props.onPlay?.(),
      pause: () => this.props.onPause?.(),
      ended: () => this.props.onEnded?.(),
    };
    this.#player.loadChannel(getVideo(url).id ?? "", {
      onLoadBroadcast: () => this.props.onReady?.(),
      onPlayerStateChanged: (state) => states[state]?.(),
    });
  };

  readonly #operations: PlayerOperations = {
    ...UNCONTROLLED,
    load: this.#load,
    play: () => this.#player?.play(),
    pause: () => this.#player?.pause(),
    // Stopping only pauses: the player and its channel are kept, and a later play goes on with
    // them.
    stop: () => this.#player?.pause(),
    seekTo: (seconds) => this.#player?.seek(seconds),
    setVolume: (fraction) => this.#player?.setVolume?.(fraction),
    mute: () => this.#player?.mute?.(),
    unmute: () => this.#player?.unmute?.(),
    getDuration: () => this.#player?.getDuration?.() ?? null,
    getCurrentTime: () => this.#player?.getCurrentTime?.() ?? null,
  };

  override componentDidMount(): void {
    this.props.onMount?.(this.#operations);
  }

  override componentWillUnmount(): void {
    // Has to be noted for a load that is still waiting for its player.
    this.#isGone = true;
    this.#player?.unload();
  }

  override render() {
    return (
      <div className="boxcast">
        <div id={this.#playerId} />
      </div>
    );
  }
}
