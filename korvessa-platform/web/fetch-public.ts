import { lookup } from "node:dns";
import { get as getPlain, type IncomingMessage } from "node:http";
import { get as getEncrypted } from "node:https";
import { isIP, type LookupFunction } from "node:net";
import { isPublicAddress } from "korvessa-platform/web/public-address";
import { readUpTo } from "korvessa-platform/web/read-up-to";

type Options = Readonly<{
  /** Whether a file of this type is wanted, as in "image/png". */
  accepts: (type: string) => boolean;
  /** The most bytes that are taken. */
  limit: number;
  /** How many milliseconds all of it may take. */
  within: number;
}>;

export type FetchedFile = Readonly<{ type: string; body: Buffer }>;

const MOST_REDIRECTS = 3;

/** Finds a host as usual, and refuses it when one of its addresses is not public: what was checked is what is called. */
const publicLookup: LookupFunction = (host, options, callback) =>
  lookup(host, { ...options, all: true }, (error, addresses) => {
    const [first] = addresses ?? [];
    if (error || !first) return callback(error ?? new Error(`${host} has no address`), "");
    if (!addresses.every(({ address }) => isPublicAddress(address)))
      return callback(new Error(`${host} is not public`), "");
    return options.all ? callback(null, addresses) : callback(null, first.address, first.family);
  });

function request(url: URL, signal: AbortSignal): Promise<IncomingMessage> {
  const host = url.hostname.replace(/^\[|\]$/g, "");
  if (isIP(host) && !isPublicAddress(host)) throw new Error(`${host} is not public`);
  const get = url.protocol === "https:" ? getEncrypted : getPlain;
  return new Promise((resolve, reject) => {
    get(url, { lookup: publicLookup, signal }, resolve).on("error", reject);
  });
}

/**
 * Fetches a file whose address came from outside. Only hosts that everybody can reach are asked, also after a redirect,
 * so nobody gets to see through this server what stands behind it.
 */
export async function fetchPublic(
  address: string,
  { accepts, limit, within }: Options,
): Promise<FetchedFile> {
  const signal = AbortSignal.timeout(within);
  let url = new URL(address);
  for (let redirects = 0; redirects <= MOST_REDIRECTS; redirects++) {
    if (!/^https?:$/.test(url.protocol)) throw new Error(`${url.protocol} is not fetched`);
    const answer = await request(url, signal);
    const { statusCode = 0, headers } = answer;
    if (statusCode >= 300 && statusCode < 400 && headers.location) {
      answer.destroy();
      url = new URL(headers.location, url);
      continue;
    }
    const [type = ""] = (headers["content-type"] ?? "").toLowerCase().split(";");
    if (statusCode === 200 && accepts(type.trim())) {
      const body = await readUpTo(limit, answer);
      if (!body) throw new Error(`The file has more than ${limit} bytes`);
      return { type: type.trim(), body };
    }
    answer.destroy();
    throw new Error(`${url.host} answers with status ${statusCode} and the type "${type}"`);
  }
  throw new Error(`${address} leads from one address to the next`);
}
