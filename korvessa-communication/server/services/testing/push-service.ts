/*
 * Opens an HTTP server on a free local port that answers like the push service, for tests of its
 * client. Each request is read whole, checked for the app's key and id, and then handed on by
 * method and path. Accepted messages gather in one array, which the caller holds as well, so tests
 * can see what has arrived.
 */
import { once } from "node:events";
import { createServer, type IncomingMessage, type ServerResponse } from "node:http";

export const APP = { appId: "the app", apiKey: "the app's key" } as const;

export type Pushed = Readonly<{
  include_player_ids: readonly string[];
  headings: Readonly<{ en: string }>;
  contents: Readonly<{ en: string }>;
  /** What the phone reads when somebody taps the message. */
  data: Readonly<{ route: string; scope: Readonly<Record<string, string>> }>;
  external_id: string;
}>;

/** Stands for the push service, as a small server that speaks its protocol. It knows one app, and phones by any name but "gone". */
export async function startPushService() {
  // A message's place in this list gives its id, so nothing may be taken out or reordered.
  const messages: Pushed[] = [];

  function take(message: Pushed): object {
    const phones = message.include_player_ids.filter((id) => id !== "gone");
    // This comes before the look at the list, so a message for "gone" alone is not kept and uses
    // up no number.
    if (phones.length === 0)
      return { id: "", recipients: 0, errors: ["All included players are not subscribed"] };
    // A repeat is answered as the first time, and goes to nobody.
    const known = messages.findIndex(({ external_id: id }) => id === message.external_id);
    // `push` returns the new length: for the first message 1 - 1 = 0, which becomes "message 1"
    // below.
    const index = known < 0 ? messages.push(message) - 1 : known;
    return { id: `message ${index + 1}`, recipients: phones.length };
  }

  async function answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const parts: Buffer[] = [];
    for await (const part of request) parts.push(Buffer.from(part));
    const say = (status: number, answer: object): void =>
      void response.writeHead(status, { "Content-Type": "application/json" }).end(JSON.stringify(answer));
    const url = new URL(request.url ?? "/", "http://localhost");
    const body = parts.length > 0 ? JSON.parse(Buffer.concat(parts).toString()) : undefined;
    // A POST names the app in its body, a GET in its query.
    const appId: unknown = body?.app_id ?? url.searchParams.get("app_id");
    if (request.headers.authorization !== `Basic ${APP.apiKey}` || appId !== APP.appId)
      say(401, { errors: ["Please include a case-sensitive header of Authorization"] });
    else if (request.method === "POST" && url.pathname === "/api/notifications") say(200, take(body));
    else if (url.pathname.startsWith("/api/players/"))
      say(200, {
        id: url.pathname.slice(13),
        device_os: "17.1",
        device_type: 0,
        device_model: "iPhone14,5",
        session_count: 3,
      });
    else say(404, { errors: ["Not found"] });
  }

  const server = createServer((request, response) => void answer(request, response)).listen(0, "127.0.0.1");
  // The port is known only once the server listens.
  await once(server, "listening");
  const listening = server.address();
  const port = typeof listening === "object" && listening ? listening.port : 0;
  return { address: `http://127.0.0.1:${port}/api/`, messages, stop: () => void server.close() };
}
