/*
 * Writes complete answers: a general one that may be packed, and short forms for text, JSON and
 * redirects. JSON goes through the general path; text and redirects write their head themselves
 * and are not packed. Answers are marked no-store, unless headers given to the general path
 * replace that.
 */
import type { IncomingHttpHeaders, ServerResponse } from "node:http";
import {
  acceptedEncoding,
  compress,
  type Encoding,
  isCompressible,
  type PackedTexts,
} from "korvessa-platform/web/compression";

export type Answer = Readonly<{
  status?: number;
  type: string;
  body: string | Buffer;
  headers?: Readonly<Record<string, string>>;
  /** Knows texts that others have asked for. */
  packed?: PackedTexts;
}>;

/** Sends a body that was made for this request, packed when the client can read it. */
export async function respond(
  headers: IncomingHttpHeaders,
  response: ServerResponse,
  { status = 200, type, body, headers: further = {}, packed }: Answer,
): Promise<void> {
  // For a string this counts characters, not bytes; the Content-Length below is that of the buffer
  // that is really sent.
  const packable = isCompressible(type, body.length);
  const encoding = packable ? acceptedEncoding(headers) : undefined;
  const pack = (by: Encoding): Promise<Buffer> =>
    packed && typeof body === "string" ? packed.pack(body, by) : compress(Buffer.from(body), by);
  const sent = encoding ? await pack(encoding) : Buffer.from(body);
  // Vary is told even when this client gets the body unpacked. What the caller adds comes last and
  // so wins over these.
  response.writeHead(status, {
    "Content-Type": type,
    "Content-Length": sent.length,
    "Cache-Control": "no-store",
    ...(packable ? { Vary: "Accept-Encoding" } : {}),
    ...(encoding ? { "Content-Encoding": encoding } : {}),
    ...further,
  });
  response.end(sent);
}

export const respondText = (response: ServerResponse, status: number, text: string): void => {
  response.writeHead(status, { "Content-Type": "text/plain; charset=utf-8", "Cache-Control": "no-store" });
  response.end(`${text}\n`);
};

export const respondJson = (
  headers: IncomingHttpHeaders,
  response: ServerResponse,
  value: unknown,
  status = 200,
) =>
  respond(headers, response, {
    status,
    type: "application/json; charset=utf-8",
    body: JSON.stringify(value),
  });

/** An address as it may stand in a header: whatever is no visible ASCII character is percent-encoded. */
const toHeaderAddress = (address: string): string =>
  Buffer.from(address, "utf8")
    .toString("latin1")
    .replace(/[^!-~]/g, (byte) => `%${byte.charCodeAt(0).toString(16).toUpperCase().padStart(2, "0")}`);

/**
 * A line break in the address becomes %0D%0A and cannot begin another header, while a percent sign
 * already there stays as it is.
 */
export function redirect(response: ServerResponse, address: string, status = 302): void {
  response.writeHead(status, { Location: toHeaderAddress(address), "Cache-Control": "no-store" });
  response.end();
}
