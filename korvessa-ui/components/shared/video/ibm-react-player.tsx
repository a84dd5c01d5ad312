/*
 * Controls an IBM Video frame through the viewer that openViewer makes for it. CommonReactPlayer
 * draws the frame and passes the operations on; as they include a load, it leaves onReady to this
 * class. The load finds the frame by the player's id, attaches the listeners and only then reports
 * that the player is ready.
 */
import { CommonReactPlayer } from "korvessa-ui/components/shared/video/common-react-player";
import type { PlayerProps } from "korvessa-ui/components/shared/video/player-contract";
import { getVideo, VIDEO_SERVICE } from "korvessa-utilities/common/embed-videos";
import { openViewer } from "korvessa-utilities/lib/embeds/ibm-video";
import type { Viewer } from "korvessa-utilities/lib/embeds/ibm-video";
import { Component } from "korvessa-vendor/react";

let count = 0;

/** Plays the streams and recordings of IBM Video. */
export class IbmReactPlayer extends Component<PlayerProps> {
  static displayName = "IBM";
  /**
   * CommonReactPlayer would accept these addresses too; the list in media-player.ts names this
   * class before it.
   */
  static canPlay = (url: unknown): boolean =>
    typeof url === "string" && getVideo(url).service === VIDEO_SERVICE.IBM;

  readonly #playerId = this.props.config?.playerId ?? `ibm-player-${++count}`;
  #viewer: Viewer | undefined;

  /**
   * Makes a command to be run later. The viewer is looked up at the call, so the commands can be
   * built before there is one, and do nothing until then.
   */
  readonly #tell =
    (command: string, ...values: readonly unknown[]) =>
    (): void =>
      this.#viewer?.callMethod(command, ...values);

  readonly #load = async (_url: string, isReady?: boolean): Promise<void> => {
    const frame = document.getElementById(this.#playerId)?.querySelector("iframe");
    // A player that is ready keeps its viewer, so its listeners are not added twice. There is no
    // frame when CommonReactPlayer found no video in the address.
    if (isReady || !frame) return;
    const viewer = await openViewer(frame);
    viewer.addListener("playing", (_, isPlaying) =>
      isPlaying ? this.props.onPlay?.() : this.props.onPause?.(),
    );
    viewer.addListener("finished", (_, isFinished) => isFinished && this.props.onEnded?.());
    // Comes before onReady, so that a command given in answer to it already reaches the viewer.
    this.#viewer = viewer;
    this.props.onReady?.();
  };

  readonly #operations = {
    load: this.#load,
    play: this.#tell("play"),
    pause: this.#tell("pause"),
    stop: this.#tell("stop"),
    // The seconds are known only at the call, so the command is made and run at once: seekTo(90)
    // sends "seek" with 90.
    seekTo: (seconds: number): void => this.#tell("seek", seconds)(),
    mute: this.#tell("volume", 0),
    unmute: this.#tell("volume", 100),
  };

  override render() {
    return (
      <CommonReactPlayer
        {...this.props}
        service={VIDEO_SERVICE.IBM}
        playerId={this.#playerId}
        operations={this.#operations}
      />
    );
  }
}
