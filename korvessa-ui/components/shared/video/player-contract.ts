/** The commands and questions of the media player. It asks a player only once that has said it is ready. */
export type PlayerOperations = Readonly<{
  load: (url: string, isReady?: boolean) => unknown;
  play: () => void;
  pause: () => void;
  stop: () => void;
  seekTo: (seconds: number) => void;
  setVolume: (fraction: number) => void;
  mute: () => void;
  unmute: () => void;
  getDuration: () => number | null;
  getCurrentTime: () => number | null;
  getSecondsLoaded: () => number | null;
}>;

/** What the media player gives each of its players. */
export type PlayerProps = Readonly<{
  url: string;
  config?: Readonly<{ playerId?: string | undefined }> | undefined;
  /** Takes the player, which from then on gets the commands. */
  onMount?: ((player: PlayerOperations) => void) | undefined;
  onLoaded?: (() => void) | undefined;
  onReady?: (() => void) | undefined;
  onPlay?: (() => void) | undefined;
  onPause?: (() => void) | undefined;
  onEnded?: (() => void) | undefined;
}>;

const nothing = (): null => null;
const ignore = (): void => {};

/** A player that cannot be controlled: it does nothing and knows nothing. */
export const UNCONTROLLED: PlayerOperations = {
  load: ignore,
  play: ignore,
  pause: ignore,
  stop: ignore,
  seekTo: ignore,
  setVolume: ignore,
  mute: ignore,
  unmute: ignore,
  getDuration: nothing,
  getCurrentTime: nothing,
  getSecondsLoaded: nothing,
};
