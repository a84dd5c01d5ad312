import { focusToFeature } from "korvessa-ui/components/maps/focus-to-feature";
import type { MapRef } from "korvessa-ui/components/maps/focus-to-feature";
import type { Feature } from "korvessa-ui/components/maps/layers";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { getUrl, TYPES } from "korvessa-utilities/constants/system-pages";
import type { MAP_ZOOM_CONFIGS } from "korvessa-utilities/constants/maps";
import type { ValueOf } from "korvessa-utilities/constants/table";
import { Suspense } from "korvessa-vendor/react";

export { focusToFeature };

// It comes with a library that only maps need.
const VenueMap = lazyPart(() => import("korvessa-ui/components/maps/venue-map"));
const EditableMap = lazyPart(() => import("korvessa-ui/components/maps/editable-map"));

type Place = Readonly<{ _id: string; name: string }>;

export type View = Readonly<{
  center?: readonly (string | number)[] | undefined;
  zoom?: string | number | undefined;
}>;

export type MapProps = View &
  Readonly<{
    /** The map as those around it reach it. */
    $map?: MapRef | undefined;
    map: Readonly<{ _id: string }>;
    /** The plan itself. */
    overlayImage?: Readonly<{ url?: string | undefined }> | null | undefined;
    features?: readonly Feature[] | undefined;
    locations?: readonly Place[] | undefined;
    selectedLocations?: readonly Readonly<{ _id: string }>[] | undefined;
    /** The shape that is brought into view. */
    focusFeature?: Feature | undefined;
    /** How near a picture of the map shows the place. */
    zoomConfig?: ValueOf<typeof MAP_ZOOM_CONFIGS> | undefined;
    /** A picture that leads to the map. */
    staticMode?: boolean | undefined;
    /** Shapes can be drawn and changed. */
    edit?: boolean | undefined;
    selectedLocationId?: string | undefined;
    onLocationSelect?: ((event: unknown, place: Readonly<{ id: string }>) => void) | undefined;
    onFeatureChange?: ((feature: Feature) => void) | undefined;
    onFeatureSelect?:
      | ((place: Readonly<{ locationId: string; mapId?: string | undefined }>) => void)
      | undefined;
    onFeatureUnselect?: ((locationId: string) => void) | undefined;
    onViewChange?: ((view: Required<View>) => void) | undefined;
    fromDetailPage?: string | boolean | undefined;
  }>;

/** The address of the large map with this one and its place. */
function linkToFull({ map, locations = [] }: MapProps): string {
  const [place] = locations;
  const parts = [
    place ? `fromDetailPage=${place._id}` : "fromDetailPage",
    "disableMapControls",
    `mapId=${map._id}`,
    ...(place ? [`mapLocationIds[0]=${place._id}`] : []),
  ];
  return `${getUrl(TYPES.MAPS)}#/?${parts.join("&")}`;
}

/** A plan of the venue with its places. */
export const Map = (props: MapProps) => (
  <>
    {props.staticMode && (
      <AppLink
        className="leaflet-map-static-mode"
        data-cy="leaflet-map-static-mode"
        aria-label="Open the map"
        to={linkToFull(props)}
      />
    )}
    <Suspense fallback={<div className="leaflet-map" aria-busy />}>
      {props.edit ? <EditableMap {...props} /> : <VenueMap {...props} />}
    </Suspense>
  </>
);
