import { once } from "node:events";
import { createServer } from "node:http";
import { settings } from "korvessa-platform/settings";
import { onTestFinished } from "vitest";

export type Received = Readonly<{
  method: string;
  path: string;
  query: Readonly<Record<string, string>>;
  headers: Readonly<Record<string, string>>;
  body: string;
}>;

/** Thrown by the answering function, it becomes the status of the answer. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly body = "",
    readonly headers: Readonly<Record<string, string>> = {},
  ) {
    super(`Status ${status}`);
  }
}

/** Thrown by the answering function, it breaks the connection off. */
export class BreakOff extends Error {}

/**
 * Stands for an outside system, as a small server for the running test that answers as the function says: texts and
 * bytes as they are, all else as JSON. With a name it stands at the address that the settings give under it.
 */
export async function startOutsideSystem(answer: (request: Received) => unknown, name?: string) {
  const requests: Received[] = [];
  const server = createServer((incoming, response) => {
    const parts: Buffer[] = [];
    incoming.on("data", (part: Buffer) => parts.push(part));
    incoming.on("end", () => {
      const { pathname, searchParams } = new URL(incoming.url ?? "", "http://outside");
      const request = {
        method: incoming.method ?? "",
        path: pathname,
        query: Object.fromEntries(searchParams),
        headers: Object.fromEntries(
          Object.entries(incoming.headers).map(([header, value]) => [header, String(value)]),
        ),
        body: Buffer.concat(parts).toString(),
      };
      requests.push(request);
      try {
        const content = answer(request);
        const isRaw = typeof content === "string" || Buffer.isBuffer(content);
        response.end(isRaw ? content : JSON.stringify(content));
      } catch (error) {
        const refusal = error instanceof Refusal ? error : new Refusal(500, String(error));
        if (error instanceof BreakOff) incoming.socket.destroy();
        else response.writeHead(refusal.status, refusal.headers).end(refusal.body);
      }
    });
  });
  server.listen(0, "127.0.0.1");
  await once(server, "listening");
  onTestFinished(() => {
    server.closeAllConnections();
    server.close();
  });
  const { port } = Object(server.address());
  const root = `http://127.0.0.1:${port}`;
  if (name) Object.assign(settings.public, { addresses: { [name]: root } });
  return { root, requests };
}
