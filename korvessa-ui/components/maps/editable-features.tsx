/*
 * Puts the stored shapes on the map as layers, and turns what somebody draws or reshapes back into
 * a `Feature`. It renders nothing itself: one effect keeps the shapes, the other the drawing
 * tools, which are there only while the selected place has no shape. Both ways of editing end in
 * `change`, which gives the shape the id of the selected place and passes it to `onFeatureChange`.
 */
import type { LayerKind } from "korvessa-ui/components/maps/constants";
import { CustomMarkIcon, toFeature, toLayer } from "korvessa-ui/components/maps/layers";
import type { Feature } from "korvessa-ui/components/maps/layers";
import L from "korvessa-vendor/leaflet-geoman";
import type { Layer } from "korvessa-vendor/leaflet";
import { useMap } from "korvessa-vendor/leaflet/map";
import { useEffect, useEffectEvent } from "korvessa-vendor/react";

type EditProps = Readonly<{
  features: readonly Feature[];
  coefficient: number;
  mapId: string;
  /** The place that is being drawn or reshaped. */
  selectedLocationId?: string | undefined;
  onLocationSelect?: ((event: unknown, place: Readonly<{ id: string }>) => void) | undefined;
  /** Gets each shape that was drawn or reshaped, as it is to be stored. */
  onFeatureChange?: ((feature: Feature) => void) | undefined;
}>;

const TOOLS = {
  position: "topleft",
  drawMarker: true,
  drawRectangle: true,
  drawPolygon: true,
  drawPolyline: false,
  drawCircle: false,
  drawCircleMarker: false,
  drawText: false,
  editMode: false,
  dragMode: false,
  cutPolygon: false,
  removalMode: false,
  rotateMode: false,
} as const;

/**
 * Typed as plain strings so that `includes` takes any text, while `satisfies` still checks that
 * each entry is a `LayerKind`.
 */
const KINDS: readonly string[] = ["marker", "rectangle", "polygon"] satisfies LayerKind[];
const isKind = (shape: string): shape is LayerKind => KINDS.includes(shape);

/** Lets somebody draw the shape of a place that has none on the map yet, and reshape the one that it has. */
function EditableFeatures(props: EditProps) {
  const { features, coefficient, mapId, selectedLocationId } = props;
  const map = useMap();
  // Effect events see the newest props when they are called, so a new handler does not make the
  // effects run again and build the layers anew.
  const select = useEffectEvent((event: unknown, id: string): void =>
    props.onLocationSelect?.(event, { id }),
  );
  const change = useEffectEvent((layer: Layer, kind?: LayerKind): void =>
    props.onFeatureChange?.(toFeature(layer, { coefficient, mapId, locationId: selectedLocationId }, kind)),
  );

  useEffect(() => {
    const group = L.featureGroup().addTo(map);
    for (const feature of features) {
      const { locationId } = feature;
      const layer = toLayer(feature, coefficient)?.addTo(group);
      // A shape without a place stays visible, but cannot be clicked or reshaped.
      if (!layer || !locationId) continue;
      layer.on("click", (event) => select(event, locationId));
      // From here on it is the selected shape alone: the others get no handles, as `change` would
      // store them under the selected place.
      if (locationId !== selectedLocationId) continue;
      layer.pm.enable({ allowSelfIntersection: false, draggable: true });
      for (const name of ["pm:edit", "pm:dragend"]) layer.on(name, () => change(layer));
    }
    // New features or another selection take the whole group away, and with it the handles and
    // listeners of its layers.
    return () => void group.remove();
  }, [map, features, coefficient, selectedLocationId]);

  const canDraw =
    selectedLocationId !== undefined && !features.some(({ locationId }) => locationId === selectedLocationId);
  // It depends on the boolean, not on the features, so the tools stay in place while shapes of
  // other places change.
  useEffect(() => {
    if (!canDraw) return undefined;
    map.pm.setGlobalOptions({ markerStyle: { icon: new CustomMarkIcon() }, allowSelfIntersection: false });
    map.pm.addControls(TOOLS);
    const drawn: Layer[] = [];
    const take = ({ layer, shape }: Readonly<{ layer: Layer; shape: string }>): void => {
      drawn.push(layer);
      map.pm.disableDraw();
      // The tools say `Rectangle` where a `LayerKind` is `rectangle`. The kind has to come along,
      // because a layer just drawn has no `type` among its options and `toFeature` would take it
      // for a polygon.
      const kind = shape.toLowerCase();
      if (isKind(kind)) change(layer, kind);
    };
    map.on("pm:create", take);
    return () => {
      map.off("pm:create", take);
      map.pm.disableDraw();
      map.pm.removeControls();
      // By now the features have it.
      for (const layer of drawn) layer.remove();
    };
  }, [map, canDraw]);
  return null;
}

export default EditableFeatures;
