import type { Duplex } from "node:stream";
import type { WebSocket } from "korvessa-vendor/ws";
import { Packet } from "korvessa-platform/protocol/packet";
import type { ServerMessage } from "korvessa-platform/protocol/server-messages";

/** A reader for whom more than this waits, in bytes, has stopped reading or can't keep up for good. */
const MOST_WAITING = 32 * 1024 * 1024;

let corked: Duplex[] = [];

function uncorkAll(): void {
  const streams = corked;
  corked = [];
  for (const stream of streams) stream.uncork();
}

/** What is said to one client in one go leaves the process in one go. */
function gather(stream: Duplex): void {
  if (stream.writableCorked > 0) return;
  stream.cork();
  if (corked.push(stream) === 1) process.nextTick(uncorkAll);
}

/**
 * The way out to one client. Messages are written as ready frames, beside the library's own pings and closings.
 * What waits for a slow reader is bounded: past that he is disconnected.
 */
export class Outlet {
  readonly #readsCompressed: boolean;

  constructor(
    readonly socket: WebSocket,
    readonly stream: Duplex,
  ) {
    this.#readsCompressed = socket.extensions.includes("permessage-deflate");
  }

  say(message: ServerMessage): void {
    this.send(new Packet(message));
  }

  send(packet: Packet): void {
    const { socket, stream } = this;
    if (socket.readyState !== socket.OPEN) return;
    gather(stream);
    stream.write(this.#readsCompressed ? packet.compressed : packet.plain);
    if (stream.writableLength > MOST_WAITING) socket.terminate();
  }
}
