import { focusToFeature } from "korvessa-ui/components/maps/focus-to-feature";
import type { MapRef } from "korvessa-ui/components/maps/focus-to-feature";
import { findLayers, openPopups } from "korvessa-ui/components/maps/location-popup";
import type { MapProps } from "korvessa-ui/components/maps/map";
import { MapFeatures } from "korvessa-ui/components/maps/map-feature";
import { boundsOf, coefficientOf } from "korvessa-ui/components/maps/scale";
import type { Size } from "korvessa-ui/components/maps/scale";
import { usePictureSize } from "korvessa-ui/components/maps/use-picture-size";
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { transformUrlForCaching } from "korvessa-utilities/common/offline";
import { MAP_ZOOM_CONFIGS } from "korvessa-utilities/constants/maps";
import L from "korvessa-vendor/leaflet";
import type { Map as LeafletMap } from "korvessa-vendor/leaflet";
import { Map as MapFrame, useMap } from "korvessa-vendor/leaflet/map";
import { Suspense, useEffect, useEffectEvent, useMemo, useRef } from "korvessa-vendor/react";

// The drawing tools are large, and few draw.
const EditableFeatures = lazyPart(() => import("korvessa-ui/components/maps/editable-features"));

const OPTIONS = {
  crs: L.CRS.Simple,
  zoomControl: false,
  attributionControl: false,
  minZoom: 0,
  maxZoom: 2,
  zoomDelta: 0.7,
  zoomSnap: 0,
  maxBoundsViscosity: 1,
  center: [0, 0],
  zoom: 0,
} satisfies L.MapOptions;

/** With these somebody takes the map into their own hands. */
const MOVES = ["pointerdown", "wheel", "keydown"] as const;

/** On a phone the whole plan is smaller than at level 0. */
const SMALLEST = -3;

/** Room around the first view, so that a pop-up at the edge of the picture can be read. */
const MARGIN = 0.5;

/** How near a preview may come. */
const NEAREST = { [MAP_ZOOM_CONFIGS.CLOSE]: 2, [MAP_ZOOM_CONFIGS.FAR]: 0 } as const;

/** What was begun on a map may end after it has been taken away. */
const isThere = (map: LeafletMap): boolean => map.getPane("mapPane")?.isConnected ?? false;

type PlanProps = MapProps & Readonly<{ $map: MapRef; url: string; size: Size }>;

const isView = (center: MapProps["center"]): center is readonly [string | number, string | number] =>
  center?.length === 2 && center.every((value) => value !== "" && Number.isFinite(Number(value)));

/** Where the map begins: at the view that the address names, at the place that is looked for, or as a whole. */
function begin(map: LeafletMap, { $map, size, ...props }: PlanProps): void {
  const { center, zoom, focusFeature, staticMode = false, zoomConfig = MAP_ZOOM_CONFIGS.CLOSE } = props;
  const { selectedLocations = [], locations = [] } = props;
  const bounds = L.latLngBounds(boundsOf(size));
  map.options.wheelPxPerZoomLevel = ((size.width + size.height) / 2) * coefficientOf(size);
  map.invalidateSize({ pan: false });
  map.setMinZoom(SMALLEST);
  const whole = map.getBoundsZoom(bounds);
  map.stop();
  map.fitBounds(bounds, { animate: false });
  // Limits that the present view breaks would move it, for a while and against the next step.
  map.setMinZoom(Math.min(0, whole));
  map.setMaxBounds(map.getBounds().extend(bounds).pad(MARGIN));
  if (isView(center)) {
    map.setView([Number(center[0]), Number(center[1])], Number(zoom ?? map.getZoom()), { animate: false });
    openPopups($map, { selectedLocations });
  } else if (focusFeature && staticMode) {
    const level = Math.min(map.getZoom(), NEAREST[zoomConfig]);
    map.setZoom(level, { animate: false });
    map.setMinZoom(level);
    openPopups($map, { selectedLocations: locations, focus: true });
  } else if (focusFeature) {
    focusToFeature($map, { layer: findLayers(map, [focusFeature.locationId ?? ""])[0] });
    openPopups($map, { selectedLocations });
  }
}

function Plan(props: PlanProps) {
  const { $map: mapRef, url, size, features = [], edit = false, staticMode = false, map: document } = props;
  const map = useMap();
  const coefficient = coefficientOf(size);

  useEffect(() => {
    mapRef.current = map;
    return () => {
      mapRef.current = null;
    };
  }, [map, mapRef]);

  const { width, height } = size;
  const start = useEffectEvent(() => begin(map, props));
  // Until somebody moves the map, it fits itself into whatever room it gets.
  const isMovedRef = useRef(false);
  const tellView = useEffectEvent((): void => {
    if (!isMovedRef.current || !isThere(map)) return;
    const { lat, lng } = map.getCenter();
    props.onViewChange?.({ center: [lat, lng], zoom: map.getZoom() });
  });
  useEffect(() => {
    const picture = L.imageOverlay(url, boundsOf({ width, height })).addTo(map);
    // The shapes and their pop-ups are drawn after the map.
    const timer = setTimeout(() => {
      start();
      map.on("moveend", tellView);
    });
    return () => {
      clearTimeout(timer);
      map.off("moveend", tellView);
      picture.remove();
    };
  }, [map, url, width, height]);

  useEffect(() => {
    const container = map.getContainer();
    const note = (): void => {
      isMovedRef.current = true;
    };
    for (const name of MOVES) container.addEventListener(name, note, { passive: true });
    const watch = new ResizeObserver(() => {
      // A map that is being taken away has no size either.
      if (!isThere(map)) return;
      map.invalidateSize({ pan: false });
      if (!isMovedRef.current) start();
    });
    watch.observe(container);
    return () => {
      watch.disconnect();
      for (const name of MOVES) container.removeEventListener(name, note);
    };
  }, [map]);

  if (edit)
    return (
      <Suspense>
        <EditableFeatures {...props} features={features} coefficient={coefficient} mapId={document._id} />
      </Suspense>
    );
  return (
    <MapFeatures
      key={document._id}
      features={features}
      coefficient={coefficient}
      locations={props.locations}
      isPicture={staticMode}
      onFeatureSelect={props.onFeatureSelect}
      onFeatureUnselect={props.onFeatureUnselect}
    />
  );
}

export default function VenueMap(props: MapProps) {
  const { overlayImage, staticMode = false, $map: given } = props;
  const own = useRef<LeafletMap>(null);
  const $map = given ?? own;
  const url = overlayImage?.url ? transformUrlForCaching(overlayImage.url) : undefined;
  const size = usePictureSize(url);
  const options = useMemo(
    () => (staticMode ? { ...OPTIONS, dragging: false, scrollWheelZoom: false, keyboard: false } : OPTIONS),
    [staticMode],
  );
  return (
    <MapFrame className="leaflet-map" options={options}>
      {url && size && <Plan {...props} $map={$map} url={url} size={size} />}
      {size === null && (
        <p className="leaflet-map_missing" role="status">
          The picture of this map is not there.
        </p>
      )}
    </MapFrame>
  );
}
