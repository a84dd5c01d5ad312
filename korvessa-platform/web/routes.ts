import type { IncomingHttpHeaders, IncomingMessage, ServerResponse } from "node:http";
import { readUpTo } from "korvessa-platform/web/read-up-to";

export type WebRequest = Readonly<{
  method: string;
  /** The path as it was sent, without the query. */
  path: string;
  /** What stood in the place of each ":name" of the route's path, decoded. */
  params: Readonly<Record<string, string>>;
  query: URLSearchParams;
  headers: IncomingHttpHeaders;
  /** The stream of the body, for whoever does not want it whole. */
  incoming: IncomingMessage;
}>;

/** An error that it throws is answered with status 500, without its text. */
export type WebHandler = (request: WebRequest, response: ServerResponse) => void | Promise<void>;

type Route = Readonly<{ method: string; segments: readonly string[]; handler: WebHandler }>;

const routes: Route[] = [];

const toSegments = (path: string): string[] => path.split("/").slice(1);

/**
 * Answers a method and path with the handler. In the path ":name" stands for one segment, and "*" at the end
 * for all that follow. Of two routes that fit, the one that was added first answers.
 */
export function route(method: string, path: string, handler: WebHandler): void {
  if (!path.startsWith("/")) throw new Error(`A route's path begins with "/": ${path}`);
  routes.push({ method: method.toUpperCase(), segments: toSegments(path), handler });
}

/**
 * Answers what is posted to a path, also by the phone app, whose page asks from an origin of its own. So the handler goes
 * by the token that says who it is, never by what the browser adds.
 */
export function routeForPhones(path: string, handler: WebHandler): void {
  const allow = (response: ServerResponse): void => {
    response.setHeader("Access-Control-Allow-Origin", "*");
    response.setHeader("Access-Control-Allow-Headers", "Authorization, Content-Type");
  };
  route("OPTIONS", path, (_request, response) => {
    allow(response);
    response.writeHead(204).end();
  });
  route("POST", path, (request, response) => {
    allow(response);
    return handler(request, response);
  });
}

/** The text that a percent-encoded one stands for; nothing when it is broken. */
export function decodePath(text: string): string | undefined {
  try {
    return decodeURIComponent(text);
  } catch {
    return undefined;
  }
}

function paramsOf(wanted: readonly string[], given: readonly string[]): Record<string, string> | undefined {
  const params: Record<string, string> = Object.create(null);
  for (const [index, segment] of wanted.entries()) {
    const text = given[index];
    if (segment === "*") {
      params["*"] = given.slice(index).join("/");
      return params;
    }
    if (text === undefined) return undefined;
    const decoded = decodePath(text);
    if (segment.startsWith(":") && decoded) params[segment.slice(1)] = decoded;
    else if (segment !== decoded) return undefined;
  }
  return wanted.length === given.length ? params : undefined;
}

/** All that is answered besides files and pages. */
export const routesOffered = (): readonly Readonly<{ method: string; path: string }>[] =>
  routes.map(({ method, segments }) => ({ method, path: `/${segments.join("/")}` }));

type Found = Readonly<{ handler: WebHandler; params: Readonly<Record<string, string>> }>;

/** A request for the head alone is answered as one for the whole; the web server leaves the body out. */
export function findRoute(method: string, path: string): Found | undefined {
  const wanted = method === "HEAD" ? "GET" : method;
  const given = toSegments(path);
  for (const { method: offered, segments, handler } of routes) {
    const params = offered === wanted ? paramsOf(segments, given) : undefined;
    if (params) return { handler, params };
  }
  return undefined;
}

export class BodyTooLargeError extends Error {
  override readonly name = "BodyTooLargeError";
}

const MEGABYTE = 1024 * 1024;

/** The whole body. One that is larger than the limit is refused with status 413. */
export async function readBody({ incoming }: WebRequest, limit = MEGABYTE): Promise<Buffer> {
  const body = await readUpTo(limit, incoming);
  if (!body) throw new BodyTooLargeError(`A body of more than ${limit} bytes`);
  return body;
}
