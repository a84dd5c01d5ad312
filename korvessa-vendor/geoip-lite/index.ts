import type GeoipLite from "geoip-lite";
import { absentOnClient } from "korvessa-vendor/server-only";

export type { Lookup } from "geoip-lite";
/** `geoip.lookup(address)` tells country, city and position, from data that lies beside the library. */
export const geoip: typeof GeoipLite =
  KORVESSA_SIDE === "server" ? (await import("geoip-lite")).default : absentOnClient();
export default geoip;
