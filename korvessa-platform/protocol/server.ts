import type { IncomingMessage, Server } from "node:http";
import type { Duplex } from "node:stream";
import { WebSocketServer } from "korvessa-vendor/ws";
import type { WebSocket } from "korvessa-vendor/ws";
import { addressOf } from "korvessa-platform/client-address";
import { Outlet } from "korvessa-platform/protocol/outlet";
import { LARGEST_OF_VISITORS, Session } from "korvessa-platform/protocol/session";
import type { Writes } from "korvessa-platform/protocol/session";

const WEBSOCKET_PATH = "/websocket";

const SECOND = 1000;
const LOOK_EVERY = 10 * SECOND;
/** A client that is quiet for this long is asked whether it is there. */
const ASK_AFTER = 30 * SECOND;
const GONE_AFTER = 60 * SECOND;

/** Each message stands alone, so that one text serves all readers and no connection keeps a dictionary. */
const COMPRESSION = {
  serverNoContextTakeover: true,
  clientNoContextTakeover: true,
  zlibInflateOptions: { chunkSize: 4096 },
};

const STOP_WITHIN = 10 * SECOND;
const CLOSE_WITHIN = SECOND;
const LOOK_AGAIN_AFTER = 20;
const GOING_AWAY = 1001;

export interface LiveServer {
  readonly sessions: ReadonlySet<Session>;
  /** Takes no more clients, lets running calls end and closes the connections. */
  stop(): Promise<void>;
}

/** What the store does for those who answer its writes. */
export type FollowedStore = Readonly<{
  /** Calls back after each write. */
  follow(listener: () => void): () => void;
  /** Settles when all that has been written would survive a power cut. */
  durable(): Promise<void>;
}>;

/** Serves clients at "/websocket" of a web server. */
export function serveClients(server: Server, store: FollowedStore): LiveServer {
  let count = 0;
  const unfollow = store.follow(() => count++);
  const writes: Writes = { count: () => count, durable: () => store.durable() };
  const sockets = new WebSocketServer({
    noServer: true,
    clientTracking: false,
    maxPayload: LARGEST_OF_VISITORS,
    perMessageDeflate: COMPRESSION,
  });
  const sessions = new Set<Session>();
  let isStopping = false;

  function welcome(socket: WebSocket, stream: Duplex, request: IncomingMessage): void {
    const session = new Session(new Outlet(socket, stream), addressOf(request), request.headers, writes);
    sessions.add(session);
    socket.on("message", (data) => {
      if (Buffer.isBuffer(data)) session.receive(data.toString());
    });
    // The "close" that follows says all there is to say.
    socket.on("error", () => {});
    socket.on("close", () => {
      sessions.delete(session);
      session.ended();
    });
  }

  function upgrade(request: IncomingMessage, socket: Duplex, head: Buffer): void {
    const path = (request.url ?? "").split("?")[0];
    if (path === WEBSOCKET_PATH && !isStopping)
      sockets.handleUpgrade(request, socket, head, (accepted) => welcome(accepted, socket, request));
    else if (isStopping || server.listenerCount("upgrade") === 1) socket.destroy();
  }

  const looking = setInterval(() => {
    const now = Date.now();
    for (const session of sessions) {
      // Nobody who is not listened to can be heard.
      if (session.isPaused) continue;
      const quietFor = now - session.heardAt;
      if (quietFor > GONE_AFTER) session.outlet.socket.terminate();
      else if (quietFor > ASK_AFTER) session.outlet.say({ msg: "ping" });
    }
  }, LOOK_EVERY);
  looking.unref();

  server.on("upgrade", upgrade);
  return {
    sessions,
    async stop() {
      isStopping = true;
      clearInterval(looking);
      for (const session of sessions) session.finish();
      await until(() => [...sessions].every(({ runningCalls }) => runningCalls === 0), STOP_WITHIN);
      server.off("upgrade", upgrade);
      for (const { outlet } of sessions) outlet.socket.close(GOING_AWAY, "The server is stopping");
      await until(() => sessions.size === 0, CLOSE_WITHIN);
      for (const { outlet } of sessions) outlet.socket.terminate();
      unfollow();
    },
  };
}

async function until(isDone: () => boolean, longest: number): Promise<void> {
  const end = Date.now() + longest;
  while (!isDone() && Date.now() < end) await new Promise((resolve) => setTimeout(resolve, LOOK_AGAIN_AFTER));
}
