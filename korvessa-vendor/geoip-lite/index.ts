import type { Lookup } from "geoip-lite";

export type { Lookup } from "geoip-lite";

/**
 * Country, city and position of an address, or nothing when it is unknown. The data take 150 MB of memory, so
 * a process has them from its first question on; the browser never asks.
 */
export const lookup = async (address: string): Promise<Lookup | null> =>
  KORVESSA_SIDE === "server" ? (await import("geoip-lite")).default.lookup(address) : null;
