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
export type Frames = Readonly<{
  plain: Buffer;
  compressed: Buffer;
  /** The same for clients that read several messages in one text. */
  inOneText?: Frames;
}>;

/** A message made ready once, as a whole websocket frame. */
export class Packet implements Frames {
  readonly plain: Buffer;
  readonly #text: Buffer;
  #compressed: Buffer | undefined;

  constructor(message: ServerMessage | readonly Packet[]) {
    const text = Buffer.from("msg" in message ? stringify(message) : `[${message.map(String).join()}]`);
    const header = frameHeader(WHOLE_TEXT, text.length);
    this.plain = Buffer.concat([header, text]);
    this.#text = this.plain.subarray(header.length);
  }

  toString(): string {
    return this.#text.toString();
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

/**
 * Several messages that always leave together. In one text those of a page's first documents take a fifth of the
 * bytes, and a phone reads them several times faster.
 */
export class Bundle implements Frames {
  #plain: Buffer | undefined;
  #compressed: Buffer | undefined;
  #inOneText: Frames | undefined;

  constructor(readonly packets: readonly Packet[]) {}

  get plain(): Buffer {
    this.#plain ??= Buffer.concat(this.packets.map(({ plain }) => plain));
    return this.#plain;
  }

  get compressed(): Buffer {
    this.#compressed ??= Buffer.concat(this.packets.map(({ compressed }) => compressed));
    return this.#compressed;
  }

  get inOneText(): Frames {
    this.#inOneText ??= new Packet(this.packets);
    return this.#inOneText;
  }
}
