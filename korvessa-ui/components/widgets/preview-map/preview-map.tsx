/*
 * Draws up to two maps of one place under its name: a street map if the location has both
 * coordinates, and a venue plan if a map is given. Each is decided on its own, so either can stand
 * alone, and with neither the widget draws nothing, not even the name.
 */
import { Map } from "korvessa-ui/components/maps/map";
import type { MapProps } from "korvessa-ui/components/maps/map";
import StreetMap from "korvessa-ui/components/shared/map";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import { MAP_ZOOM_CONFIGS } from "korvessa-utilities/constants/maps";
import { createElement } from "korvessa-vendor/react";

type Location = Readonly<{
  _id: string;
  name: string;
  /**
   * Either half may be missing, and then the street map is left out.
   */
  coordinates?: Readonly<{ lat?: number | undefined; lng?: number | undefined }> | undefined;
}>;

type Props = WidgetViewProps<"PreviewMap"> &
  Readonly<{
    map?: MapProps["map"] | undefined;
    mapOverlayImage?: MapProps["overlayImage"];
    location?: Location | null | undefined;
    feature?: MapProps["focusFeature"];
  }>;

/**
 * Spread onto StreetMap, so that it stays a still preview without dragging or controls.
 */
const HIDDEN = {
  draggable: false,
  mapTypeControl: false,
  scaleControl: false,
  navigationControl: false,
  streetViewControl: false,
  fullscreenControl: false,
  zoomControl: false,
} as const;

/** Where something is: on the city's map, and on the plan of the venue. */
export const PreviewMapWidget = styleNames()((props: Props) => {
  const {
    widgetConfig,
    styleName,
    tagName = "section",
    style,
    map,
    mapOverlayImage,
    location,
    feature,
  } = props;
  // A location that is null, or has no coordinates, falls back to an empty object, which leaves
  // both values undefined.
  const { lat, lng } = location?.coordinates ?? {};
  // Compared with undefined and not by truthiness, because 0 is a valid latitude and longitude.
  const isInCity = lat !== undefined && lng !== undefined;
  if (!isInCity && !map) return null;
  // Just two zooms are passed on: any configured value other than FAR, a missing one included,
  // ends as CLOSE.
  const isFar = widgetConfig.zoom === MAP_ZOOM_CONFIGS.FAR;
  // The tag is known only at run time, as a string in tagName, so the element is created by a
  // call.
  return createElement(
    tagName,
    { ...styleName("section"), style },
    location && <h4>{location.name}</h4>,
    <div {...styleName("wrapper")}>
      {isInCity && <StreetMap location={{ lat, lng }} {...HIDDEN} />}
      {map && (
        <Map
          map={map}
          overlayImage={mapOverlayImage}
          features={feature ? [feature] : []}
          locations={location ? [location] : []}
          zoomConfig={isFar ? MAP_ZOOM_CONFIGS.FAR : MAP_ZOOM_CONFIGS.CLOSE}
          focusFeature={feature}
          staticMode
        />
      )}
    </div>,
  );
});

export default PreviewMapWidget;
