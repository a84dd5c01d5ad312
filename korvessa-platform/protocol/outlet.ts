import type { Duplex } from "node:stream";
import type { WebSocket } from "korvessa-vendor/ws";
import { Packet } from "korvessa-platform/protocol/packet";
import type { Frames } from "korvessa-platform/protocol/packet";
import type { ServerMessage } from "korvessa-platform/protocol/server-messages";
import { runInTurn } from "korvessa-platform/turns";

/** A reader for whom more than this waits, in bytes, has stopped reading or can't keep up for good. */
const MOST_WAITING = 32 * 1024 * 1024;

/**
 * The way out to one client. Messages are written as ready frames, beside the library's own pings and closings.
 * What waits for a slow reader is bounded: past that they are disconnected.
 */
export class Outlet {
  readonly #readsCompressed: boolean;
  /** Whether the client reads several messages in one text. */
  readsLists = false;

  constructor(
    readonly socket: WebSocket,
    readonly stream: Duplex,
  ) {
    this.#readsCompressed = socket.extensions.includes("permessage-deflate");
  }

  /** Answers at once. */
  say(message: ServerMessage | Frames): void {
    this.#write(message);
    this.flush();
  }

  /** Sends now what has been gathered. */
  flush(): void {
    if (this.stream.writableCorked > 0) this.stream.uncork();
  }

  /** Sends soon: what a client gets in one go leaves the process in one go. */
  send(message: ServerMessage | Frames): void {
    const { stream } = this;
    if (stream.writableCorked === 0) {
      stream.cork();
      runInTurn(() => this.flush());
    }
    this.#write(message);
  }

  #write(message: ServerMessage | Frames): void {
    const ready: Frames = "msg" in message ? new Packet(message) : message;
    const frames = (this.readsLists && ready.inOneText) || ready;
    const { socket, stream } = this;
    if (socket.readyState !== socket.OPEN) return;
    stream.write(this.#readsCompressed ? frames.compressed : frames.plain);
    if (stream.writableLength > MOST_WAITING) socket.terminate();
  }
}
