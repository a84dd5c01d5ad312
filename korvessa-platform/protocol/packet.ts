import { stringify } from "korvessa-platform/ejson";
import type { ServerMessage } from "korvessa-platform/protocol/server-messages";

/** A message made ready for the wire once, for however many connections it goes to. */
export class Packet {
  readonly bytes: Buffer;

  constructor(message: ServerMessage) {
    this.bytes = Buffer.from(stringify(message));
  }
}
