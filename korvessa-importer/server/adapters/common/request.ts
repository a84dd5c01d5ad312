import { hasDoneNothing, untilServed } from "korvessa-importer/server/adapters/common/patience";
import { LARGEST_ANSWER, PATIENCE } from "korvessa-importer/server/adapters/common/request-limits";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import { memberOf } from "korvessa-utilities/common/operation";

type Value = string | number | boolean | null | undefined;

export type OutgoingRequest = Readonly<{
  /** May already have a query. */
  url: string;
  /** A header or parameter without a value is not sent. */
  headers?: Readonly<Record<string, Value>>;
  qs?: Readonly<Record<string, Value>>;
  body?: string;
  /** Sent as a form, instead of a body. */
  form?: Readonly<Record<string, Value>>;
}>;

export type Answer = Readonly<{ status: number; statusText: string; headers: Headers; bytes: Buffer }>;

/** Pairs of names and values, as in a query or a form. */
export const encodePairs = (values: Readonly<Record<string, Value>>): string =>
  Object.entries(values)
    .flatMap(([name, value]) =>
      value === null || value === undefined
        ? []
        : `${encodeURIComponent(name)}=${encodeURIComponent(String(value))}`,
    )
    .join("&");

/** What is wrong stands in the cause of what the platform throws; its own text says only that it has failed. */
function underlying(error: unknown, { host }: URL): unknown {
  const cause = error instanceof Error && error.cause instanceof Error ? error.cause : error;
  if (!hasDoneNothing(cause)) return cause;
  const reason = `${host} cannot be reached: ${cause instanceof Error ? cause.message : String(cause)}`;
  return Object.assign(new Error(reason), { code: memberOf(cause, "code") });
}

/** Addresses may hold keys, so none stands in an error or in the log. */
function addressOf({ url, qs = {} }: OutgoingRequest): URL {
  if (!URL.canParse(url))
    throw new ImporterError("Invalid Address", "The outside system's address is no URL");
  const address = new URL(url);
  address.search = [address.search.slice(1), encodePairs(qs)].filter(Boolean).join("&");
  return address;
}

async function readBytes({ body }: Response): Promise<Buffer> {
  const parts: Uint8Array[] = [];
  let size = 0;
  const reader = body?.getReader();
  for (let part = await reader?.read(); part?.value; part = await reader?.read()) {
    size += part.value.length;
    if (size > LARGEST_ANSWER) {
      await reader?.cancel();
      throw new ImporterError(
        "Too Much Data",
        `The outside system has sent more than ${LARGEST_ANSWER} bytes`,
      );
    }
    parts.push(part.value);
  }
  return Buffer.concat(parts);
}

const REDIRECTS = [301, 302, 303, 307, 308];
const MOST_REDIRECTS = 10;

/**
 * Follows a system that sends us elsewhere. Headers and bodies carry keys: they stay with the host for which they are
 * meant.
 */
async function fetchWithin(address: URL, options: RequestInit, left = MOST_REDIRECTS): Promise<Response> {
  const response = await fetch(address, { ...options, redirect: "manual" });
  const location = response.headers.get("location");
  if (!REDIRECTS.includes(response.status) || location === null) return response;
  await response.body?.cancel();
  if (left === 0) throw new ImporterError("Invalid Address", "The outside system redirects without end");
  const next = new URL(location, address);
  const keepsBody = response.status >= 307 || options.method === "GET" || options.method === "HEAD";
  const { body: _body, ...withoutBody } = options;
  if (next.origin === address.origin)
    return fetchWithin(next, keepsBody ? options : { ...withoutBody, method: "GET" }, left - 1);
  if (options.body !== undefined && keepsBody)
    throw new ImporterError("Invalid Address", "The outside system sends what it should get to another host");
  return fetchWithin(next, { method: "GET", signal: options.signal ?? null }, left - 1);
}

async function ask(address: URL, options: RequestInit): Promise<Answer> {
  try {
    const response = await fetchWithin(address, { ...options, signal: AbortSignal.timeout(PATIENCE) });
    const { status, statusText, headers } = response;
    return { status, statusText, headers, bytes: await readBytes(response) };
  } catch (error) {
    throw underlying(error, address);
  }
}

/**
 * Asks an outside system, within limits of time and size. Whatever it answers is an answer; it throws when there is
 * none.
 */
export async function request(given: OutgoingRequest, method: string): Promise<Answer> {
  const address = addressOf(given);
  const { headers: wanted = {}, form } = given;
  const headers = new Headers();
  for (const [name, value] of Object.entries(wanted))
    if (value !== null && value !== undefined) headers.set(name, String(value));
  if (form && !headers.has("content-type")) headers.set("content-type", "application/x-www-form-urlencoded");
  const body = form ? encodePairs(form) : given.body;
  return untilServed(address.host, () =>
    ask(address, { method, headers, ...(body !== undefined && { body }) }),
  );
}
