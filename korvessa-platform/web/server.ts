import { createServer } from "node:http";
import type { IncomingMessage, Server, ServerResponse } from "node:http";
import type { Socket } from "node:net";
import { once } from "node:events";
import { setting } from "korvessa-platform/settings";
import { Line } from "korvessa-platform/turns";
import { PackedTexts } from "korvessa-platform/web/compression";
import { WebFiles } from "korvessa-platform/web/files";
import { isHealthy } from "korvessa-platform/web/health";
import { pageMaker } from "korvessa-platform/web/page";
import { PauseMeter } from "korvessa-platform/web/pauses";
import { RequestQueue } from "korvessa-platform/web/request-queue";
import { redirect, respond, respondJson, respondText } from "korvessa-platform/web/respond";
import { BodyTooLargeError, decodePath, findRoute } from "korvessa-platform/web/routes";

export type WebServerOptions = Readonly<{
  port: number;
  /** The folder with the client's build. Without it there is nothing to visit: no page, no file and no route. */
  clientFolder?: string | undefined;
  /** Markup for whoever asks for a page that cannot be made. */
  failurePage?: string | undefined;
}>;

export interface WebServer {
  /** What a websocket attaches to. */
  readonly server: Server;
  readonly port: number;
  /**
   * Takes no further requests and waits until the running ones are answered and the websockets have closed. A
   * client that does not read its answer is waited for no longer than the given milliseconds.
   */
  stop(within?: number): Promise<void>;
}

const STOP_WITHIN = 15_000;

/**
 * Where the server listens. In development only this machine gets in, unless `HOST` says otherwise: an event with
 * passwords that everybody knows is no one else's business.
 */
const listeningHost = (): string | undefined =>
  process.env["HOST"] || (setting("public.environment") === "development" ? "127.0.0.1" : undefined);

/** Where the health of the process is told. */
const HEALTH_PATH = "/health";

/** Who may show the app in a frame, beside itself: the admin site's preview, and whom the settings name. */
function frameAncestors(): string {
  const further = setting("frameAncestors");
  const hosts = [
    setting("public.appHost"),
    setting("public.adminHost"),
    ...(Array.isArray(further) ? further : []),
  ];
  return hosts.filter((host) => typeof host === "string" && /^[\w:/.*-]+$/.test(host)).join(" ");
}

/**
 * The app shows players, maps and posts of other services and loads their scripts, so where scripts and
 * frames come from stays open; what no part of it needs is closed.
 */
const safetyHeaders = (appHost = setting("public.appHost")): Readonly<Record<string, string>> => ({
  "Content-Security-Policy":
    `base-uri 'self'; object-src 'none'; frame-ancestors 'self' ${frameAncestors()}`.trim(),
  "Referrer-Policy": "strict-origin-when-cross-origin",
  "X-Content-Type-Options": "nosniff",
  // Browsers leave it aside where they have come without encryption, as within a hall's own network.
  ...(typeof appHost === "string" &&
    /^https:/i.test(appHost) && {
      "Strict-Transport-Security": "max-age=31536000",
    }),
});

/** In milliseconds. A connection on which nothing moves for longer is closed, unless it is a websocket. */
const LONGEST_STANDSTILL = 120_000;

/** Holds nothing but a test of cookies. Pages of any site may show it in a frame: that is what is tested. */
const COOKIE_TEST = "/cookie-test.html";

/** The path and query of a request line, also of one that names the whole address as to a proxy. */
const targetOf = (request: IncomingMessage): string => (request.url ?? "").replace(/^https?:\/\/[^/?]*/i, "");

/** Whether the header names a host, with a port or without. Old programs name none. */
const isHost = (host = ""): boolean =>
  host === "" || (!/[/\\?#@]/.test(host) && URL.canParse(`http://${host}`));

const wantsPage = (path: string, accept = ""): boolean =>
  !path.startsWith("/assets/") && (accept.includes("text/html") || !/\.\w+$/.test(path));

const siteIn = (clientFolder: string) => ({
  files: new WebFiles(clientFolder),
  makePage: pageMaker(clientFolder),
  pages: new Line(),
  packed: new PackedTexts(),
});

/** Answers a request whose handler has failed, as far as that is still possible. */
function fail(
  error: unknown,
  request: IncomingMessage,
  response: ServerResponse,
  page: string | undefined,
): void {
  // Whoever has gone away in the middle of an answer is nobody's fault.
  if (response.destroyed) return;
  const isTooLarge = error instanceof BodyTooLargeError;
  // The query of a link in a mail signs its reader in: it is for nobody who reads the log.
  const [path] = targetOf(request).split("?");
  if (!isTooLarge) console.error(`${request.method} ${path} failed:`, error);
  if (response.headersSent) {
    response.destroy();
    return;
  }
  for (const name of response.getHeaderNames()) response.removeHeader(name);
  response.setHeader("Connection", "close");
  if (isTooLarge) return respondText(response, 413, "Too large");
  // Without its database the server can do nothing for anybody, and will soon be able to again.
  const status = isHealthy() ? 500 : 503;
  if (!page || !request.headers.accept?.includes("text/html"))
    return respondText(response, status, "The server could not answer this");
  response.writeHead(status, { "Content-Type": "text/html; charset=utf-8", "Cache-Control": "no-store" });
  response.end(page);
}

/** Closes a server once its running requests are answered; whoever takes longer is cut off. */
function closer(server: Server): (within: number) => Promise<void> {
  const sockets = new Set<Socket>();
  server.on("connection", (socket) => {
    sockets.add(socket);
    socket.once("close", () => sockets.delete(socket));
  });
  return async (within) => {
    const closed = once(server, "close");
    server.close();
    // A connection whose answer was running is kept open by its client afterwards.
    const closing = setInterval(() => server.closeIdleConnections(), 50);
    const giveUp = setTimeout(() => sockets.forEach((socket) => socket.destroy()), within);
    await closed;
    clearTimeout(giveUp);
    clearInterval(closing);
  };
}

/** Fails where `startWebServer` would: whoever is started beside a running server by mistake leaves its data alone. */
export async function requireFreePort(port: number): Promise<void> {
  const trial = createServer().listen(port, listeningHost());
  await once(trial, "listening");
  trial.close();
  await once(trial, "close");
}

export async function startWebServer({
  port,
  clientFolder,
  failurePage,
}: WebServerOptions): Promise<WebServer> {
  const site = clientFolder === undefined ? undefined : siteIn(clientFolder);
  const pauses = new PauseMeter();
  const safety = Object.entries(safetyHeaders());
  let isStopping = false;

  async function answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const { method = "GET", headers } = request;
    for (const [name, value] of safety) response.setHeader(name, value);
    if (isStopping) response.setHeader("Connection", "close");
    const url = targetOf(request);
    const [path = "", query = ""] = url.split(/\?(.*)/s);
    const decoded = decodePath(path);
    if (!path.startsWith("/") || decoded === undefined || decoded.includes("\0"))
      return respondText(response, 400, "This address cannot be read");
    if (path === HEALTH_PATH) {
      const status = isStopping ? "stopping" : isHealthy() ? "ok" : "cannot write";
      const code = status === "ok" ? 200 : 503;
      return respondJson(headers, response, { status, longestPause: pauses.longest() }, code);
    }
    if (!isHost(headers.host)) return respondText(response, 400, "This host cannot be read");
    if (!site) return respondText(response, 404, "This server has no pages");
    const found = findRoute(method, path);
    if (found) {
      const { handler, params } = found;
      const asked = { method, path, params, query: new URLSearchParams(query), headers, incoming: request };
      return handler(asked, response);
    }
    if (method !== "GET" && method !== "HEAD") {
      response.setHeader("Allow", "GET, HEAD");
      return respondText(response, 405, "Only GET is understood here");
    }
    if (decoded === COOKIE_TEST)
      response.setHeader("Content-Security-Policy", "default-src 'none'; script-src 'unsafe-inline'");
    if (await site.files.serve(decoded, headers, response)) return undefined;
    if (!wantsPage(path, headers.accept)) return respondText(response, 404, "There is no such file");
    const page = await site.pages.make(request, () => site.makePage(url, headers));
    if ("redirect" in page) return redirect(response, page.redirect);
    const { status, html: body } = page;
    return respond(headers, response, {
      status,
      type: "text/html; charset=utf-8",
      body,
      packed: site.packed,
    });
  }

  const queue = new RequestQueue();
  // A film may take an hour on its way, if only something of it comes.
  const server = createServer({ requestTimeout: 0, headersTimeout: 60_000 }, (request, response) => {
    const { socket } = request;
    queue.add(socket, response, () =>
      answer(request, response).catch((error: unknown) => {
        if (!socket.destroyed) fail(error, request, response, failurePage);
      }),
    );
  }).setTimeout(LONGEST_STANDSTILL);
  const close = closer(server);
  server.listen(port, listeningHost());
  await once(server, "listening");
  const address = server.address();
  return {
    server,
    port: typeof address === "object" && address ? address.port : port,
    async stop(within = STOP_WITHIN) {
      isStopping = true;
      await close(within);
      pauses.stop();
    },
  };
}
