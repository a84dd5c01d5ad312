import { setting, settings } from "korvessa-platform/settings";
import { serviceAddress } from "korvessa-utilities/constants/service-address";

const SCRIPT = serviceAddress("googleMaps", "https://maps.googleapis.com/maps/api/js");

export const hasMapService = (): boolean => Boolean(setting("googleMapsKey", settings.public));

/** The map service's script with place suggestions, for the key in the public setting `googleMapsKey`. */
export function getGoogleMapsUrl(): string {
  const key = setting("googleMapsKey", settings.public);
  const query = new URLSearchParams({ libraries: "places", ...(typeof key === "string" && { key }) });
  return `${SCRIPT}?${query}`;
}
