import { createContext, useCallback, useContext, useEffect, useState } from "korvessa-vendor/react";
import type { HTMLAttributes, ReactNode } from "korvessa-vendor/react";
import { createPortal } from "korvessa-vendor/react-dom";
import L from "./index";
import type { Layer as LeafletLayer, Map as LeafletMap, MapOptions } from "./index";

const MapContext = createContext<LeafletMap | undefined>(undefined);

/** The map around a component. */
export function useMap(): LeafletMap {
  const map = useContext(MapContext);
  if (!map) throw new Error("useMap needs a Map around it");
  return map;
}

type MapProps = HTMLAttributes<HTMLDivElement> & {
  /** Read when the map appears; later changes go through `useMap`. */
  options?: MapOptions;
};

export function Map({ options, children, ...attributes }: MapProps) {
  const [map, setMap] = useState<LeafletMap>();
  const [initial] = useState(options);
  const attach = useCallback(
    (element: HTMLDivElement) => {
      const made = L.map(element, initial);
      setMap(made);
      return () => {
        setMap(undefined);
        made.remove();
      };
    },
    [initial],
  );
  return (
    <>
      <div {...attributes} ref={attach} />
      {map && <MapContext value={map}>{children}</MapContext>}
    </>
  );
}

type LayerProps = {
  /** Makes the layer; another function, another layer. */
  create: () => LeafletLayer;
  /** What the layer's pop-up shows. */
  children?: ReactNode;
};

/** Keeps a layer on the map around it: a picture, a marker, a shape. */
export function Layer({ create, children }: LayerProps) {
  const map = useMap();
  const [popup] = useState(() => document.createElement("div"));
  const hasPopup = children != null;
  useEffect(() => {
    const layer = create().addTo(map);
    if (hasPopup) layer.bindPopup(popup);
    return () => void layer.remove();
  }, [map, create, popup, hasPopup]);
  return hasPopup ? createPortal(children, popup) : null;
}
