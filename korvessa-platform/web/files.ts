import { createHash } from "node:crypto";
import { createReadStream, readFileSync, readdirSync } from "node:fs";
import { readFile } from "node:fs/promises";
import type { IncomingHttpHeaders, ServerResponse } from "node:http";
import { extname, join } from "node:path";
import { pipeline } from "node:stream/promises";
import { acceptedEncoding, compress, isCompressible } from "korvessa-platform/web/compression";
import type { Encoding } from "korvessa-platform/web/compression";

const TYPES: Readonly<Record<string, string>> = {
  ".css": "text/css; charset=utf-8",
  ".gif": "image/gif",
  ".html": "text/html; charset=utf-8",
  ".ico": "image/x-icon",
  ".jpeg": "image/jpeg",
  ".jpg": "image/jpeg",
  ".js": "text/javascript; charset=utf-8",
  ".json": "application/json; charset=utf-8",
  ".map": "application/json; charset=utf-8",
  ".mp3": "audio/mpeg",
  ".mp4": "video/mp4",
  ".pdf": "application/pdf",
  ".png": "image/png",
  ".svg": "image/svg+xml",
  ".ttf": "font/ttf",
  ".txt": "text/plain; charset=utf-8",
  ".wasm": "application/wasm",
  ".wav": "audio/wav",
  ".webm": "video/webm",
  ".webmanifest": "application/manifest+json",
  ".webp": "image/webp",
  ".woff": "font/woff",
  ".woff2": "font/woff2",
  ".xml": "text/xml; charset=utf-8",
};

const FOREVER = "public, max-age=31536000, immutable";
const ASK_AGAIN = "public, no-cache";

type WebFile = Readonly<{
  path: string;
  type: string;
  size: number;
  tag: string;
  caching: string;
  packed: Map<Encoding, Promise<Buffer>>;
}>;

type Range = Readonly<{ start: number; end: number }>;

/** The part that is asked for: nothing for the whole file, null for a part that does not exist. */
function rangeOf(header: string | undefined, size: number): Range | undefined | null {
  const [, first = "", last = ""] = /^bytes=(\d*)-(\d*)$/.exec(header ?? "") ?? [];
  if (!first && !last) return undefined;
  const start = first ? Number(first) : Math.max(0, size - Number(last));
  const end = first && last ? Math.min(Number(last), size - 1) : size - 1;
  if (first && last && Number(last) < Number(first)) return undefined;
  return start < size && (first !== "" || Number(last) > 0) ? { start, end } : null;
}

/** Sends a file as it is, or the part of it that the header asks for, as players do. */
export async function sendFile(
  response: ServerResponse,
  { path, size }: Readonly<{ path: string; size: number }>,
  wanted: string | undefined,
): Promise<void> {
  response.setHeader("Accept-Ranges", "bytes");
  const range = rangeOf(wanted, size);
  if (range === null) {
    response.writeHead(416, { "Content-Range": `bytes */${size}` }).end();
    return;
  }
  const { start, end } = range ?? { start: 0, end: size - 1 };
  if (range) response.setHeader("Content-Range", `bytes ${start}-${end}/${size}`);
  response.writeHead(range ? 206 : 200, { "Content-Length": end - start + 1 });
  if (response.req.method === "HEAD" || size === 0) response.end();
  else await pipeline(createReadStream(path, { start, end }), response);
}

/**
 * The files of one folder. They are listed once, when the server starts, and only a listed path is served:
 * no request can reach another file. What lies in `assets/` bears its content's hash in its name, so the files of
 * earlier builds, for which open pages still ask, can stand beside them.
 */
export class WebFiles {
  readonly #files = new Map<string, WebFile>();

  constructor(folder: string) {
    for (const entry of readdirSync(folder, { withFileTypes: true, recursive: true })) {
      const path = join(entry.parentPath, entry.name);
      const name = path
        .slice(folder.length)
        .replaceAll("\\", "/")
        .replace(/^\/earlier\//, "/assets/");
      if (!entry.isFile() || name.includes("/.")) continue;
      const content = readFileSync(path);
      this.#files.set(name, {
        path,
        type: TYPES[extname(name).toLowerCase()] ?? "application/octet-stream",
        size: content.length,
        tag: createHash("sha256").update(content).digest("base64url").slice(0, 22),
        caching: name.startsWith("/assets/") ? FOREVER : ASK_AGAIN,
        packed: new Map(),
      });
    }
  }

  /** Answers false when there is no such file. */
  async serve(path: string, headers: IncomingHttpHeaders, response: ServerResponse): Promise<boolean> {
    const file = this.#files.get(path);
    if (!file) return false;
    const packable = isCompressible(file.type, file.size);
    const encoding = packable && headers.range === undefined ? acceptedEncoding(headers) : undefined;
    const tag = `"${file.tag}${encoding ? `-${encoding}` : ""}"`;
    response.setHeader("Cache-Control", file.caching);
    response.setHeader("ETag", tag);
    if (packable) response.setHeader("Vary", "Accept-Encoding");
    const known = headers["if-none-match"]?.split(",").map((item) => item.trim().replace(/^W\//, ""));
    if (known?.some((item) => item === tag || item === "*")) {
      response.writeHead(304).end();
      return true;
    }
    response.setHeader("Content-Type", file.type);
    if (encoding) {
      const content = await this.#pack(file, encoding);
      response
        .writeHead(200, { "Content-Encoding": encoding, "Content-Length": content.length })
        .end(content);
      return true;
    }
    const isSame = headers["if-range"] === undefined || headers["if-range"] === tag;
    await sendFile(response, file, isSame ? headers.range : undefined);
    return true;
  }

  /** Each file is packed once, when it is first asked for, well and off the main thread. */
  #pack(file: WebFile, encoding: Encoding): Promise<Buffer> {
    const known = file.packed.get(encoding);
    if (known) return known;
    const packing = readFile(file.path).then((content) => compress(content, encoding, true));
    file.packed.set(encoding, packing);
    packing.catch(() => file.packed.delete(encoding));
    return packing;
  }
}
