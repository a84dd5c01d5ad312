import type { WebSocket } from "korvessa-vendor/ws";
import { Packet } from "korvessa-platform/protocol/packet";
import type { ServerMessage } from "korvessa-platform/protocol/server-messages";

/** A reader for whom more than this waits, in bytes, has stopped reading or can't keep up for good. */
const MOST_WAITING = 32 * 1024 * 1024;

/** The way out to one client. What waits for a slow reader is bounded: past that he is disconnected. */
export class Outlet {
  constructor(readonly socket: WebSocket) {}

  say(message: ServerMessage): void {
    this.send(new Packet(message));
  }

  send(packet: Packet): void {
    const { socket } = this;
    if (socket.readyState !== socket.OPEN) return;
    socket.send(packet.bytes, { binary: false });
    if (socket.bufferedAmount > MOST_WAITING) socket.terminate();
  }
}
