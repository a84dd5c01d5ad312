import { randomUUID } from "node:crypto";
import { once } from "node:events";
import { readFileSync } from "node:fs";
import { createServer } from "node:http";
import { basename } from "node:path";
import { withCommas } from "imports/manage/import/with-commas";
import { onStop } from "korvessa-platform/web/stopping";

/**
 * Imports read files from an address. This one answers on this machine alone, and only to who knows it, until the
 * command ends.
 */
export async function handOut(file: string): Promise<string> {
  const content = await withCommas(readFileSync(file));
  const path = `/${randomUUID()}/${encodeURIComponent(basename(file))}`;
  const server = createServer(({ url }, response) => {
    if (url === path) response.end(content);
    else response.writeHead(404).end();
  });
  server.listen(0, "127.0.0.1");
  await once(server, "listening");
  onStop("the handing out of the file", () => void server.close());
  const address = server.address();
  if (address === null || typeof address === "string") throw new Error("There is no port for the file");
  return `http://127.0.0.1:${address.port}${path}`;
}
