/*
 * Shows a location on a map with a marker, or other content where no map can be had. `ServiceMap`
 * loads the map code once it is mounted, opens the map in an element that is hidden until then,
 * and afterwards passes changes of place and window state on through effects. React draws the
 * window's content into a separate element through a portal, and the map gets that element when it
 * opens.
 */
import { Loading } from "korvessa-ui/components/shared/loading";
import type { PartProps } from "korvessa-ui/composers/with-widget-data/get-css-styles-builder";
import { _console } from "korvessa-utilities/common/console";
import { getGoogleMapsUrl, hasMapService } from "korvessa-utilities/common/maps";
import type { Location } from "korvessa-vendor/google-maps";
import type { MapControls, MarkerMap } from "korvessa-vendor/google-maps/map";
import { useEffect, useEffectEvent, useRef, useState } from "korvessa-vendor/react";
import type { ReactNode, Ref } from "korvessa-vendor/react";
import { createPortal } from "korvessa-vendor/react-dom";

type Props = MapControls &
  Readonly<{
    location?: Location | null | undefined;
    /** Stands in the window at the marker. */
    content?: ReactNode;
    /** Stands in the place of a map that cannot be shown; without it the content does. */
    instead?: ReactNode;
    /**
     * Counts only at the start; afterwards clicks on the marker and closing the window decide.
     */
    isOpen?: boolean | undefined;
    infoWindowRef?: Ref<HTMLDivElement> | undefined;
    css?: ((part: string) => PartProps | undefined) | undefined;
  }>;

const USUAL_SIZE = { style: { height: 300 } };

function ServiceMap({
  location,
  content,
  instead = content,
  isOpen: isOpenAtFirst = true,
  infoWindowRef,
  css,
  ...controls
}: Props & Readonly<{ location: Location }>) {
  const element = useRef<HTMLDivElement>(null);
  // Made once and kept, since the map holds on to this very element while the portal goes on
  // drawing into it.
  const [inWindow] = useState(() => document.createElement("div"));
  const [map, setMap] = useState<MarkerMap>();
  const [hasFailed, setHasFailed] = useState(false);
  const [isOpen, setIsOpen] = useState(isOpenAtFirst);

  // As an effect event it reads the newest location and controls when it runs, yet changes of them
  // do not open the map again.
  const open = useEffectEvent(async () => {
    const { openMarkerMap } = await import("korvessa-vendor/google-maps/map");
    // The component may have been removed while the code was loading; then there is nothing to put
    // the map in.
    if (!element.current) return;
    const opened = await openMarkerMap(element.current, {
      script: getGoogleMapsUrl(),
      location,
      controls,
      content: inWindow,
      // Handed over once, at opening, so it works from the previous state and not from a value
      // that would have grown old.
      onMarkerClick: () => setIsOpen((wasOpen) => !wasOpen),
      onClose: () => setIsOpen(false),
    });
    setMap(opened);
  });
  useEffect(() => {
    open().catch((error: unknown) => {
      _console.error("The map could not be opened:", error);
      setHasFailed(true);
    });
  }, []);
  // The effect compares the two numbers, so a new object with the same coordinates does not move
  // the map.
  const { lat, lng } = location;
  useEffect(() => map?.move({ lat, lng }), [map, lat, lng]);
  const isShown = isOpen && Boolean(content);
  useEffect(() => map?.showWindow(isShown), [map, isShown]);

  const size = css?.("map") ?? USUAL_SIZE;
  if (hasFailed) return instead;
  return (
    <>
      {!map && (
        <div {...size}>
          <Loading />
        </div>
      )}
      <div {...size} ref={element} hidden={!map} />
      {createPortal(<div ref={infoWindowRef}>{content}</div>, inWindow)}
    </>
  );
}

/** Where something is, on a map with a marker. Without a key for the map service it only says so in words. */
const LocationMap = ({ location, ...rest }: Props) => {
  if (!location) return null;
  return hasMapService() ? <ServiceMap {...rest} location={location} /> : (rest.instead ?? rest.content);
};

export default LocationMap;
