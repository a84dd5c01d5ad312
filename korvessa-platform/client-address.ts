import type { IncomingMessage } from "node:http";
import { setting } from "korvessa-platform/settings";

/**
 * The client's address. Behind proxies it is the one that the outermost of them has seen: the setting
 * `trustedProxies` tells how many there are. Whatever a client itself puts into the header is not believed.
 */
export function addressOf(request: Pick<IncomingMessage, "headers" | "socket">): string {
  const proxies = setting("trustedProxies");
  const forwarded = [request.headers["x-forwarded-for"] ?? []].flat().join().split(",");
  const told = typeof proxies === "number" && proxies > 0 ? forwarded.at(-proxies)?.trim() : undefined;
  return told || (request.socket.remoteAddress ?? "");
}
