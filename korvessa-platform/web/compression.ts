import type { IncomingHttpHeaders } from "node:http";
import { promisify } from "node:util";
import { brotliCompress, constants, gzip } from "node:zlib";

const toBrotli = promisify(brotliCompress);
const toGzip = promisify(gzip);

export type Encoding = "br" | "gzip";

const COMPRESSIBLE =
  /^(text\/|application\/(json|manifest\+json|javascript|xml|wasm)|image\/svg\+xml|font\/ttf)/;

/** Below this size the packing costs more than it saves. */
const WORTHWHILE = 1024;

export const isCompressible = (type: string, size: number): boolean =>
  size >= WORTHWHILE && COMPRESSIBLE.test(type);

/** The best encoding that the client accepts; one with a quality of 0 is refused. */
export function acceptedEncoding(headers: IncomingHttpHeaders): Encoding | undefined {
  const accepted = new Set<string>();
  for (const item of String(headers["accept-encoding"] ?? "").split(",")) {
    const [name = "", ...options] = item.split(";").map((part) => part.trim().toLowerCase());
    if (!options.some((option) => /^q=0(\.0*)?$/.test(option))) accepted.add(name);
  }
  if (accepted.has("br")) return "br";
  return accepted.has("gzip") ? "gzip" : undefined;
}

/** `thorough` is for what is packed once and sent often. */
export function compress(content: Buffer, encoding: Encoding, thorough = false): Promise<Buffer> {
  if (encoding === "gzip") return toGzip(content, { level: thorough ? 9 : 6 });
  return toBrotli(content, {
    params: {
      [constants.BROTLI_PARAM_QUALITY]: thorough ? 10 : 4,
      [constants.BROTLI_PARAM_SIZE_HINT]: content.length,
    },
  });
}

/** In characters of all texts that are kept. */
const MOST_KEPT = 10_000_000;

/** Packs texts of which many ask for the same: each once, for as long as others do not need the room. */
export class PackedTexts {
  readonly #packed = { br: new Map<string, Promise<Buffer>>(), gzip: new Map<string, Promise<Buffer>>() };
  #size = 0;

  pack(text: string, encoding: Encoding): Promise<Buffer> {
    const known = this.#packed[encoding].get(text);
    if (known) return known;
    // A new design changes all pages, and the old ones are never asked for again.
    if (this.#size + text.length > MOST_KEPT) {
      for (const packed of Object.values(this.#packed)) packed.clear();
      this.#size = 0;
    }
    const packing = compress(Buffer.from(text), encoding);
    this.#packed[encoding].set(text, packing);
    this.#size += text.length;
    packing.catch(() => this.#packed[encoding].delete(text));
    return packing;
  }
}
