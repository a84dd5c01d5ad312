import { constants, deflateRawSync } from "node:zlib";
import { stringify } from "korvessa-platform/ejson";
import type { ServerMessage } from "korvessa-platform/protocol/server-messages";

/** Shorter texts gain nothing by it. In bytes. */
const WORTH_COMPRESSING = 1024;

const WHOLE_TEXT = 0x81;
const COMPRESSED = 0x40;

/** The end of every flushed block, which the protocol leaves out. */
const BLOCK_END = 4;

function frameHeader(firstByte: number, length: number): Buffer {
  const size = length < 126 ? 2 : length < 0x10000 ? 4 : 10;
  const header = Buffer.alloc(size);
  header[0] = firstByte;
  header[1] = size === 2 ? length : size === 4 ? 126 : 127;
  if (size === 4) header.writeUInt16BE(length, 2);
  if (size === 10) header.writeBigUInt64BE(BigInt(length), 2);
  return header;
}

/** What is ready for the wire, for however many connections it goes to: as it is, and for those who can read it compressed. */
export type Frames = Readonly<{ plain: Buffer; compressed: Buffer }>;

/** A message made ready once, as a whole websocket frame. */
export class Packet implements Frames {
  readonly plain: Buffer;
  readonly #text: Buffer;
  #compressed: Buffer | undefined;

  constructor(message: ServerMessage) {
    const text = Buffer.from(stringify(message));
    const header = frameHeader(WHOLE_TEXT, text.length);
    this.plain = Buffer.concat([header, text]);
    this.#text = this.plain.subarray(header.length);
  }

  get compressed(): Buffer {
    this.#compressed ??= this.#text.length < WORTH_COMPRESSING ? this.plain : this.#compress();
    return this.#compressed;
  }

  #compress(): Buffer {
    const deflated = deflateRawSync(this.#text, { level: 1, finishFlush: constants.Z_SYNC_FLUSH });
    const data = deflated.subarray(0, -BLOCK_END);
    return Buffer.concat([frameHeader(WHOLE_TEXT | COMPRESSED, data.length), data]);
  }
}

/** Several messages that always leave together. */
export class Bundle implements Frames {
  readonly plain: Buffer;
  #packets: readonly Packet[] | undefined;
  #compressed: Buffer | undefined;

  constructor(packets: readonly Packet[]) {
    this.plain = Buffer.concat(packets.map(({ plain }) => plain));
    this.#packets = packets;
  }

  get compressed(): Buffer {
    this.#compressed ??= Buffer.concat((this.#packets ?? []).map(({ compressed }) => compressed));
    this.#packets = undefined;
    return this.#compressed;
  }
}
