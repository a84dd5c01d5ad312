/*
 * Loads the service's script, initialises its SDK and replaces the element's content with a
 * placeholder `div`, which the SDK then turns into the plug-in. The remembered SDK object is
 * shared by all calls, so that later ones skip the initialisation.
 */
import { serviceAddress } from "korvessa-utilities/constants/service-address";
import { loadScript } from "korvessa-vendor/load-script";

type Sdk = Readonly<{
  init(options: Readonly<{ appId?: string | undefined; version: string; xfbml: boolean }>): void;
  XFBML: Readonly<{ parse(element: Element, onDrawn: () => void): void }>;
}>;

declare global {
  var FB: Sdk | undefined;
}

const VERSION = "v21.0";

const script = (): string => serviceAddress("facebookSdk", "https://connect.facebook.net/en_US/sdk.js");

let initialised: Sdk | undefined;

export type FacebookPlugin = Readonly<{
  kind: "page" | "post";
  address: string;
  width: string;
  /** What a page shows, as in "timeline". */
  tabs?: string;
}>;

/** Draws a page or a post into the element. The service's script comes with the first one. */
export async function openFacebookPlugin(
  element: Element,
  appId: string | undefined,
  { kind, address, width, tabs }: FacebookPlugin,
): Promise<void> {
  await loadScript(script());
  const sdk = globalThis.FB;
  if (!sdk) throw new Error("Facebook's script has come without its plug-ins");
  // Comparing the object, not a flag, initialises again if the global was replaced; otherwise the
  // `appId` of later calls has no effect. `xfbml: false` leaves the parsing to the explicit call
  // below.
  if (initialised !== sdk) sdk.init({ appId, version: VERSION, xfbml: false });
  initialised = sdk;
  const place = document.createElement("div");
  place.className = `fb-${kind}`;
  Object.assign(place.dataset, { href: address, width, ...(tabs && { tabs }) });
  element.replaceChildren(place);
  // Parses only this element, so the placeholder must already be in it. The promise stays pending
  // until the SDK calls back.
  await new Promise<void>((resolve) => sdk.XFBML.parse(element, resolve));
}
