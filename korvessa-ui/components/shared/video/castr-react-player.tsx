/*
 * Shows a Castr stream in a plain frame and reports nothing but that the frame has loaded. The
 * media player gets UNCONTROLLED on mounting, so its commands have no effect and its questions
 * yield null. Play, pause and end are never reported from here.
 */
import { UNCONTROLLED } from "korvessa-ui/components/shared/video/player-contract";
import type { PlayerProps } from "korvessa-ui/components/shared/video/player-contract";
import { serviceAddress } from "korvessa-utilities/constants/service-address";
import { Component } from "korvessa-vendor/react";

let count = 0;

const isHost = (host: string): boolean =>
  [serviceAddress("video.castr", "player.castr.com"), "player.castr.io"].includes(host.toLowerCase());

/** Shows the live streams of Castr, whose player takes no commands. */
export class CastrReactPlayer extends Component<PlayerProps> {
  static displayName = "Castr";

  static canPlay = (url: unknown): boolean => {
    // The path may hold only letters, digits, hyphens and slashes, so an address with a query or a
    // dot in its path is refused. Without a match, path stays undefined.
    const [, host = "", path] = /^https?:\/\/([^/]+)\/([a-z\d/-]+)$/i.exec(String(url)) ?? [];
    return path !== undefined && isHost(host);
  };

  readonly #playerId = this.props.config?.playerId ?? `castr-player-${++count}`;

  override componentDidMount(): void {
    this.props.onMount?.(UNCONTROLLED);
  }

  /** A frame that is drawn anew begins its stream again. */
  override shouldComponentUpdate({ url }: PlayerProps): boolean {
    // New callbacks alone cause no drawing, yet they are not lost: onLoad reads this.props only
    // when it runs.
    return url !== this.props.url;
  }

  override render() {
    const { url } = this.props;
    return (
      <div id={this.#playerId} className="castr" data-href={url} data-allowfullscreen="true">
        <iframe
          src={url}
          title="Live stream"
          scrolling="no"
          allow="autoplay; microphone *; camera *; fullscreen *"
          sandbox="allow-forms allow-scripts allow-same-origin allow-popups"
          onLoad={() => this.props.onReady?.()}
        />
      </div>
    );
  }
}
