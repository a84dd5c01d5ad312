import { loadScript } from "../load-script";
import type { Location } from "./index";

/** A click on one of the map's own places names it, and would open what the service says of it. */
type Click = Readonly<{ placeId?: string; stop?(): void }>;

type Listening = Readonly<{ addListener(event: string, listener: (event: Click) => void): unknown }>;

type ServiceMap = Listening & Readonly<{ setOptions(options: object): void }>;
type Marker = Listening & Readonly<{ setPosition(location: Location): void }>;
type InfoWindow = Listening &
  Readonly<{ open(where: Readonly<{ map: ServiceMap; anchor: Marker }>): void; close(): void }>;

/** What the program uses of the maps library. */
export type MapLibrary = Readonly<{
  Map: new (element: Element, options: object) => ServiceMap;
  Marker: new (options: object) => Marker;
  InfoWindow: new (options: Readonly<{ content: Element }>) => InfoWindow;
}>;

export type MapControls = Readonly<
  Partial<
    Record<
      | "draggable"
      | "mapTypeControl"
      | "scaleControl"
      | "navigationControl"
      | "streetViewControl"
      | "fullscreenControl"
      | "zoomControl",
      boolean | undefined
    >
  >
>;

type Options = Readonly<{
  script: string;
  location: Location;
  controls: MapControls;
  /** What the window at the marker shows; it may change while the window is open. */
  content: Element;
  onMarkerClick: () => void;
  /** The window was closed by hand, or somebody has turned to another place of the map. */
  onClose: () => void;
}>;

export type MarkerMap = Readonly<{
  move(location: Location): void;
  setControls(controls: MapControls): void;
  /** Opens the window at the marker, or closes it. */
  showWindow(isOpen: boolean): void;
}>;

/** Draws a map with one marker into the element. The service's script comes with the first one. */
export async function openMarkerMap(
  element: Element,
  { script, location, controls, content, onMarkerClick, onClose }: Options,
): Promise<MarkerMap> {
  await loadScript(script);
  const { Map: Service, Marker: Pin, InfoWindow: Window } = globalThis.google?.maps ?? {};
  if (!Service || !Pin || !Window) throw new Error("The map service has come without its maps");
  const map = new Service(element, { zoom: 17, center: location, scrollwheel: false, ...controls });
  const marker = new Pin({ map, position: location });
  const window = new Window({ content });
  marker.addListener("click", onMarkerClick);
  window.addListener("closeclick", onClose);
  map.addListener("click", (event) => {
    if (!event.placeId) return;
    event.stop?.();
    onClose();
  });
  return {
    move(next) {
      map.setOptions({ center: next });
      marker.setPosition(next);
    },
    setControls: (next) => map.setOptions(next),
    showWindow: (isOpen) => (isOpen ? window.open({ map, anchor: marker }) : window.close()),
  };
}
