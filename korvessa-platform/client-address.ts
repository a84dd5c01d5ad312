import type { IncomingMessage } from "node:http";
import { setting } from "korvessa-platform/settings";

/** Of an IPv6 address as many groups say whose network it is: whoever asks for one gets up to 65,536 smaller ones in it. */
const NETWORK_GROUPS = 3;

/** So begin addresses of IPv4 that are written as ones of IPv6, and that of this machine. */
const SINGLE = /^(0*:|64:ff9b::)/i;

/** An address of IPv4 as it is, also where it is written as one of IPv6; else the first one of its network. */
function networkOf(address: string): string {
  const [start = "", end] = address.split("::");
  const groups = start.split(":").slice(0, NETWORK_GROUPS);
  if (SINGLE.test(address) || (end === undefined && groups.length < NETWORK_GROUPS)) return address;
  return `${groups.join(":").replace(/(:0)+$/, "")}::`;
}

/** Some proxies add the port, which is another one for each connection. */
const withoutPort = (told: string): string => told.replace(/^([\d.]+):\d+$|^\[(.+)\].*$/, "$1$2");

let isMissingTold = false;

/** Then all clients count as one, and a few wrong passwords of anybody lock out everybody. */
function tellMissing(): void {
  if (isMissingTold) return;
  isMissingTold = true;
  console.warn(
    'Requests come through a proxy, and the setting "trustedProxies" is missing: all clients seem to have one address, and share its limits. Set it to the number of proxies, usually 1.',
  );
}

/**
 * The client's address; with IPv6 that of its network, since a client can take any of the billions there, and what strangers
 * may do is counted by it. Behind proxies it is the one that the outermost of them has seen: the setting `trustedProxies` tells
 * how many there are. Whatever a client itself puts into the header is not believed.
 */
export function addressOf(request: Pick<IncomingMessage, "headers" | "socket">): string {
  const proxies = setting("trustedProxies");
  if (proxies === undefined && request.headers["x-forwarded-for"]) tellMissing();
  const forwarded = [request.headers["x-forwarded-for"] ?? []].flat().join().split(",");
  const told = typeof proxies === "number" && proxies > 0 ? forwarded.at(-proxies)?.trim() : undefined;
  return networkOf(told ? withoutPort(told) : (request.socket.remoteAddress ?? ""));
}
