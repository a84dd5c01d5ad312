import { WebSocket as ServerSideSocket } from "korvessa-vendor/ws";

export type SocketHandlers = Readonly<{
  opened(): void;
  received(text: string): void;
  /** Called once, also when the socket never opened. Not called after `close`. */
  lost(): void;
}>;

export type Socket = Readonly<{ send(text: string): void; close(): void }>;

/** Opens a websocket with what this process has for it: the browser's own, or the server's library. */
export function openSocket(url: string, handlers: SocketHandlers): Socket {
  const socket = KORVESSA_SIDE === "server" ? new ServerSideSocket(url) : new WebSocket(url);
  let isOver = false;
  const whileInUse = (work: () => void) => () => {
    if (!isOver) work();
  };
  const lost = whileInUse(() => {
    isOver = true;
    handlers.lost();
  });
  socket.onopen = whileInUse(handlers.opened);
  socket.onclose = lost;
  socket.onerror = lost;
  socket.onmessage = (event: { data: unknown }) => {
    if (!isOver && typeof event.data === "string") handlers.received(event.data);
  };
  return {
    send: (text) => socket.send(text),
    close() {
      isOver = true;
      socket.close();
    },
  };
}

/** The websocket's address at the server of a web address: "https://host/" is served at "wss://host/websocket". */
export function toSocketUrl(address: string): string {
  const url = new URL(/^[a-z]+:\/\//i.test(address) ? address : `http://${address}`);
  url.protocol = url.protocol === "https:" || url.protocol === "wss:" ? "wss:" : "ws:";
  if (!url.pathname.endsWith("/websocket")) url.pathname = `${url.pathname.replace(/\/$/, "")}/websocket`;
  url.hash = "";
  return url.href;
}
