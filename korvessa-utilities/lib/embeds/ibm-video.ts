import { serviceAddress } from "korvessa-utilities/constants/service-address";
import { loadScript } from "korvessa-vendor/load-script";

/** Speaks with the player in a frame of the service. */
export type Viewer = Readonly<{
  callMethod(name: string, ...values: readonly unknown[]): void;
  addListener(event: string, listener: (event: string, value: unknown) => void): void;
}>;

declare global {
  var UstreamEmbed: ((frame: HTMLIFrameElement) => Viewer) | undefined;
}

const script = (): string =>
  serviceAddress("ibmVideoPlayer", "https://developers.video.ibm.com/js/ustream-embedapi.min.js");

/** Attaches the viewer's interface to the frame. The service's script comes with the first one. */
export async function openViewer(frame: HTMLIFrameElement): Promise<Viewer> {
  await loadScript(script());
  const attach = globalThis.UstreamEmbed;
  if (!attach) throw new Error("The video service has come without its player");
  return attach(frame);
}
