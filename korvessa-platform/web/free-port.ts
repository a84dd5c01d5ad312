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
 * The first of two neighbouring ports that nobody uses now: one for each site. It lies below those that the system
 * gives to whoever asks for any port, so nobody else gets it before the site has started.
 */
export async function freePort(): Promise<number> {
  for (;;) {
    const port = 10_000 + 2 * randomInt(10_000);
    if ((await isFree(port)) && (await isFree(port + 1))) return port;
  }
}
