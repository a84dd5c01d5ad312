/*
 * Draws a map with one rectangle and drawing tools.
 */
import L from "korvessa-vendor/leaflet-geoman";
import { Layer, Map } from "korvessa-vendor/leaflet/map";
import { useEffect } from "korvessa-vendor/react";
import { useMap } from "korvessa-vendor/leaflet/map";

/**
 * The simple reference system takes coordinates as plain units on a plane, not as places on the
 * globe.
 */
const options = { crs: L.CRS.Simple, center: [50, 50] as [number, number], zoom: 1 };
/**
 * The browser test finds the shape by its class.
 */
const rectangle = () =>
  L.rectangle(
    [
      [20, 20],
      [60, 60],
    ],
    { className: "hall" },
  );

/**
 * Has to stand within the map, whose instance it asks for; the controls go when it unmounts.
 */
function DrawingTools() {
  const map = useMap();
  useEffect(() => {
    map.pm.addControls({ position: "topleft" });
    return () => map.pm.removeControls();
  }, [map]);
  return null;
}

export default function Venue() {
  return (
    <Map options={options} style={{ height: 300 }}>
      <DrawingTools />
      <Layer create={rectangle}>Hall 1</Layer>
    </Map>
  );
}
