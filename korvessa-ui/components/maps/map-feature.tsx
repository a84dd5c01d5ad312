import { CustomMarkIcon, toLayer } from "korvessa-ui/components/maps/layers";
import type { Feature, FeatureLayer } from "korvessa-ui/components/maps/layers";
import { PlaceLinks } from "korvessa-ui/containers/maps/place-links";
import { useMap } from "korvessa-vendor/leaflet/map";
import { isEqual } from "korvessa-vendor/lodash";
import { useCallback, useEffect, useEffectEvent, useMemo, useState } from "korvessa-vendor/react";
import { createPortal } from "korvessa-vendor/react-dom";

export { CustomMarkIcon };

type Place = Readonly<{ _id: string; name: string }>;

type Handlers = Readonly<{
  /** Hears of a place whose pop-up is opened, and of one whose pop-up is closed. */
  onFeatureSelect?:
    | ((place: Readonly<{ locationId: string; mapId?: string | undefined }>) => void)
    | undefined;
  onFeatureUnselect?: ((locationId: string) => void) | undefined;
}>;

type Look = Readonly<{
  coefficient: number;
  /** The pop-ups only say where something is. */
  isPicture?: boolean | undefined;
}>;

type ShapeProps = Handlers & Look & Readonly<{ feature: Feature; place: Place | undefined }>;

const HIGHEST_POPUP = 240;

/** Leads into the open pop-up; Escape closes it and leads back. What it says is drawn anew now and then, its frame stays. */
function enterPopup(layer: FeatureLayer, opener: Element, name: string): void {
  const frame = layer.getPopup()?.getElement();
  if (!frame) return;
  frame.tabIndex = -1;
  frame.setAttribute("role", "dialog");
  frame.setAttribute("aria-label", name);
  frame.onkeydown = (event) => {
    if (event.key !== "Escape") return;
    event.stopPropagation();
    layer.closePopup();
    if (opener instanceof SVGElement || opener instanceof HTMLElement) opener.focus({ preventScroll: true });
  };
  frame.focus({ preventScroll: true });
}

/** Shapes and markers take the focus and open with the keys of a button. */
function letKeysOpen(layer: FeatureLayer, name: string): void {
  const element = layer.getElement();
  if (!element) return;
  element.setAttribute("tabindex", "0");
  element.setAttribute("role", "button");
  element.setAttribute("aria-label", name);
  element.addEventListener("keydown", (event) => {
    if (!(event instanceof KeyboardEvent) || !["Enter", " "].includes(event.key)) return;
    event.preventDefault();
    layer.openPopup();
    enterPopup(layer, element, name);
  });
}

const outlineOf = ({ _id, type, coordinates, locationId }: Feature) => ({
  _id,
  type,
  coordinates,
  locationId,
});

/** The library would read a text as HTML. */
function textElement(text: string): HTMLElement {
  const element = document.createElement("span");
  element.textContent = text;
  return element;
}

/** The same shape as long as it looks the same: another one would close the pop-up. */
function useSame(feature: Feature): Feature {
  const [shown, setShown] = useState(feature);
  if (shown === feature || isEqual(outlineOf(shown), outlineOf(feature))) return shown;
  setShown(feature);
  return feature;
}

function Shape({
  feature: given,
  coefficient,
  isPicture = false,
  place,
  onFeatureSelect,
  onFeatureUnselect,
}: ShapeProps) {
  const map = useMap();
  const feature = useSame(given);
  const [popup] = useState(() => document.createElement("div"));
  const [isOpen, setIsOpen] = useState(false);
  const name = place?.name ?? "";
  const layer = useMemo(() => toLayer(feature, coefficient), [feature, coefficient]);

  const open = useEffectEvent((): void => {
    setIsOpen(true);
    const { locationId, mapId } = feature;
    if (locationId) onFeatureSelect?.({ locationId, mapId });
  });
  const close = useEffectEvent((): void => {
    setIsOpen(false);
    if (feature.locationId) onFeatureUnselect?.(feature.locationId);
  });
  useEffect(() => {
    if (!layer) return undefined;
    layer.addTo(map);
    layer.bindPopup(popup, { className: "leaflet-map_popup", minWidth: 180, maxWidth: 280 });
    if (name)
      layer.bindTooltip(textElement(name), {
        direction: "top",
        sticky: true,
        className: "leaflet-map_tooltip",
      });
    letKeysOpen(layer, name);
    layer.on("popupopen", open);
    layer.on("popupclose", close);
    // Whoever leaves the map, or gets another shape, has closed nothing.
    const forget = (): void => void layer.off("popupclose", close);
    map.on("unload", forget);
    return () => {
      map.off("unload", forget);
      forget();
      layer.remove();
    };
  }, [map, layer, popup, name]);

  const makeRoom = useCallback((): void => {
    const frame = layer?.getPopup();
    if (!frame) return;
    // On a low map, as of a phone on its side, its heading and its cross have to be in view too.
    frame.options.maxHeight = Math.min(HIGHEST_POPUP, map.getSize().y * 0.6);
    frame.update();
  }, [layer, map]);
  // It was opened empty: the map moves so far that a long name can be read too.
  useEffect(() => {
    if (isOpen) makeRoom();
  }, [isOpen, makeRoom]);
  return createPortal(
    isOpen && (
      <>
        <h4 className="leaflet-map_popup-heading">{name}</h4>
        {!isPicture && <PlaceLinks featureId={feature._id} popupOpen onDraw={makeRoom} />}
      </>
    ),
    popup,
  );
}

type Props = Handlers &
  Look &
  Readonly<{
    features: readonly Feature[];
    locations?: readonly Place[] | undefined;
  }>;

/** The places of a map, which open their pop-ups. */
export const MapFeatures = ({ features, locations = [], ...rest }: Props) =>
  features.map((feature) => (
    <Shape
      {...rest}
      key={feature._id}
      feature={feature}
      place={locations.find(({ _id }) => _id === feature.locationId)}
    />
  ));
