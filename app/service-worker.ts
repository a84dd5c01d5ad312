/**
 * Runs beside the pages and keeps what they are made of, so that the application begins without a connection. It
 * shares nothing with them but the cache.
 */

interface WorkerEvent extends Event {
  waitUntil(work: Promise<unknown>): void;
}
interface FetchEvent extends WorkerEvent {
  readonly request: Request;
  respondWith(answer: Promise<Response>): void;
}

declare const self: Readonly<{
  addEventListener(type: "install" | "activate", listener: (event: WorkerEvent) => void): void;
  addEventListener(type: "fetch", listener: (event: FetchEvent) => void): void;
  skipWaiting(): Promise<void>;
  clients: Readonly<{ claim(): Promise<void> }>;
}>;

/** Another name empties the cache with the next visit. */
const CACHE = "MSW V0.4";

/** The page without which nothing begins. Every address shows the same one. */
const SHELL = "/";

const HASH = "?hash=";

/** Style sheets that are made for single pages; the network that delivers them keeps them itself. */
const PAGE_STYLES = "/page-styles/";

const withoutHash = (address: string): string => address.split(HASH)[0] ?? "";
const typeOf = (answer: Response): string => answer.headers.get("content-type") ?? "";

const isPage = (answer: Response): boolean => typeOf(answer).includes("html");

/** Pages are the same for everybody. Of other answers some are for one reader, on a device that others use too. */
const mayBeKept = (answer: Response): boolean =>
  answer.status === 200 &&
  answer.type === "basic" &&
  (isPage(answer) || !/no-store|private/i.test(answer.headers.get("cache-control") ?? ""));

/** The kept answer, if it is still good: a page never is, and a resource with a hash only under the same one. */
async function findKept({ url }: Request, kept: Response | undefined): Promise<Response | undefined> {
  if (!kept) return undefined;
  if (url.includes(HASH)) return kept.url === url ? kept : undefined;
  return isPage(kept) ? undefined : kept;
}

async function keep(request: Request, answer: Response): Promise<void> {
  const cache = await caches.open(CACHE);
  if (isPage(answer)) {
    if (request.mode === "navigate") await cache.put(SHELL, answer);
    return;
  }
  if (request.url.includes(HASH)) {
    const address = withoutHash(request.url);
    const older = (await cache.keys()).filter(
      ({ url }) => url.includes(HASH) && withoutHash(url) === address,
    );
    await Promise.all(older.map((one) => cache.delete(one)));
  }
  await cache.put(request, answer);
}

async function answer(event: FetchEvent): Promise<Response> {
  const { request } = event;
  const kept = await caches.match(request);
  const good = await findKept(request, kept);
  if (good) return good;
  try {
    const fresh = await fetch(request);
    // The page does not wait until its answer is kept.
    if (mayBeKept(fresh)) event.waitUntil(keep(request, fresh.clone()).catch(() => undefined));
    return fresh;
  } catch (error) {
    // Only who goes to a page gets the page: a script or an image of that content would do harm.
    const instead = request.mode === "navigate" ? await caches.match(SHELL) : kept;
    if (instead) return instead;
    throw error;
  }
}

self.addEventListener("install", (event) => {
  void self.skipWaiting();
  event.waitUntil(
    caches.open(CACHE).then((cache) => {
      // Should this fail, the next page that is fetched takes its place.
      cache.add(SHELL).catch(() => undefined);
    }),
  );
});

self.addEventListener("activate", (event) => {
  void self.clients.claim();
  event.waitUntil(
    caches
      .keys()
      .then((names) =>
        Promise.all(names.filter((name) => name !== CACHE).map((name) => caches.delete(name))),
      ),
  );
});

self.addEventListener("fetch", (event) => {
  const { request } = event;
  if (request.method !== "GET" || request.headers.has("range") || request.url.includes(PAGE_STYLES)) return;
  event.respondWith(answer(event));
});

export {};
