import { randomInt } from "node:crypto";
import { once } from "node:events";
import { createServer } from "node:net";

async function isFree(port: number): Promise<boolean> {
  const probe = createServer().listen(port);
  const isListening = await once(probe, "listening").then(
    () => true,
    () => false,
  );
  probe.close();
  return isListening;
}

/**
 * The first of neighbouring ports that nobody uses now: one for each site. It lies below those that the system
 * gives to whoever asks for any port, so nobody else gets it before the site has started.
 */
export async function freePort(count = 2): Promise<number> {
  for (;;) {
    const first = 10_000 + count * randomInt(Math.floor(20_000 / count));
    const ports = Array.from({ length: count }, (_, index) => first + index);
    if ((await Promise.all(ports.map(isFree))).every(Boolean)) return first;
  }
}
