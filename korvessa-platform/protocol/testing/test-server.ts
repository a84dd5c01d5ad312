/*
 * Runs a real web server on the loopback address over a store in a fresh folder, and hands back a
 * stop() that takes these down in reverse order.
 */
import { once } from "node:events";
import { mkdtempSync, rmSync } from "node:fs";
import { createServer } from "node:http";
import type { Server } from "node:http";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { keepDocumentsIn } from "korvessa-platform/collection/tables";
import { serveClients } from "korvessa-platform/protocol/server";
import type { LiveServer } from "korvessa-platform/protocol/server";
import { openStore } from "korvessa-platform/store/store";
import type { Store } from "korvessa-platform/store/store";

export type TestServer = Readonly<{ http: Server; live: LiveServer; store: Store; stop(): Promise<void> }>;

/** A server with a store of its own in a temporary folder, for tests and benchmarks. */
export async function startTestServer(): Promise<TestServer> {
  const folder = mkdtempSync(join(tmpdir(), "korvessa-"));
  const remove = () => rmSync(folder, { recursive: true, force: true });
  // A benchmark ends with its process.
  process.once("exit", remove);
  const store = openStore({ folder });
  keepDocumentsIn(store);
  // Port 0 lets the system pick a free port; PlainClient reads the real one from server.address(),
  // which is null until "listening".
  const http = createServer().listen(0, "127.0.0.1");
  await once(http, "listening");
  const live = serveClients(http, store);
  return {
    http,
    live,
    store,
    async stop() {
      // Clients go first: calls still running get up to ten seconds, and need the store open to
      // finish their writes.
      await live.stop();
      http.close();
      await store.close();
      // Otherwise each stopped server would leave a listener on the process.
      process.off("exit", remove);
      remove();
    },
  };
}
