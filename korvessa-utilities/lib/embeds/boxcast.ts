import { serviceAddress } from "korvessa-utilities/constants/service-address";
import { loadScript } from "korvessa-vendor/load-script";

type State = "play" | "pause" | "ended";

export type Channel = Readonly<{
  onLoadBroadcast: () => void;
  onPlayerStateChanged: (state: State | (string & {})) => void;
}>;

export type BoxcastPlayer = Readonly<{
  loadChannel(id: string, options: Channel): void;
  play(): void;
  pause(): void;
  seek(seconds: number): void;
  setVolume?(fraction: number): void;
  mute?(): void;
  unmute?(): void;
  getDuration?(): number;
  getCurrentTime?(): number;
  unload(): void;
}>;

declare global {
  var boxcast: ((selector: string) => BoxcastPlayer) | undefined;
}

/** Without a scheme it comes by that of the page. */
const script = (): string => serviceAddress("boxcastPlayer", "//js.boxcast.com/v3.min.js");

/** Puts the service's player into the element. Its script comes with the first one. */
export async function openBoxcast(elementId: string): Promise<BoxcastPlayer> {
  await loadScript(script());
  const bind = globalThis.boxcast;
  if (!bind) throw new Error("The video service has come without its player");
  return bind(`#${elementId}`);
}
