import { once } from "node:events";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { request } from "korvessa-importer/server/adapters/common/request";
import { afterAll, expect, test } from "vitest";

const heard: string[] = [];
/** Answers at "/end" and sends everybody else there: "/here" on the same host, "/away" on the other one. */
async function start(other: () => string): Promise<{ address: string; stop(): void }> {
  const server = createServer(({ url = "", method = "", headers }, response) => {
    heard.push(`${method} ${url} ${String(headers["x-api-key"])}`);
    if (url === "/end") response.end("done");
    else response.writeHead(302, { location: url === "/away" ? `${other()}/end` : "/end" }).end();
  }).listen(0, "127.0.0.1");
  await once(server, "listening");
  const address: AddressInfo | string | null = server.address();
  const port = typeof address === "object" ? address?.port : undefined;
  return { address: `http://127.0.0.1:${port}`, stop: () => server.close() };
}

const other = await start(() => "");
const system = await start(() => other.address);
afterAll(() => {
  other.stop();
  system.stop();
});

test.each([
  ["/here", ["GET /here key", "GET /end key"]],
  ["/away", ["GET /away key", "GET /end undefined"]],
])("whoever is sent from %s takes a key along only to the same host", async (path, expected) => {
  heard.length = 0;
  const headers = { "x-api-key": "key" };
  const { status, bytes } = await request({ url: system.address + path, headers }, "GET");
  expect([status, bytes.toString(), heard]).toEqual([200, "done", expected]);
});
