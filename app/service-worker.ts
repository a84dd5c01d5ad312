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

/** Other pages on this site, such as the end of a sign-in elsewhere, cannot stand for it. */
const isShell = (html: string): boolean => html.includes(' id="app"');

const HASH = "?hash=";

/** The files of a build have their hashes in their names, and a list. */
const ASSETS = "/assets/";
const FILES = "/files.json";

/** Where the page of a build lies in the cache, and the list of its files. */
type Place = Readonly<{ page: string; files: string }>;

/** A build whose files are on their way does not take the place of the one before. */
const PRESENT: Place = { page: SHELL, files: "/last-build" };
const NEXT: Place = { page: "/next-page", files: "/next-build" };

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

/** What changes under the same address, unless its name says which version it is. */
const mayHaveChanged = (kept: Response): boolean =>
  isPage(kept) || (/javascript|json/.test(typeOf(kept)) && !new URL(kept.url).pathname.startsWith(ASSETS));

/** The kept answer, if it is good whatever the server has now. One with a hash is only under the same hash. */
function findKept({ url }: Request, kept: Response | undefined): Response | undefined {
  if (!kept) return undefined;
  if (url.includes(HASH)) return kept.url === url ? kept : undefined;
  return mayHaveChanged(kept) ? undefined : kept;
}

const scriptOf = (html: string | undefined): string | undefined =>
  /<script type="module" src="([^"]+)"/.exec(html ?? "")?.[1];

async function readFiles(cache: Cache, { files }: Place): Promise<readonly string[]> {
  const list: unknown = await (await cache.match(files))?.json();
  return Array.isArray(list) ? list.map((file) => `/${String(file)}`) : [];
}

async function keptPaths(cache: Cache): Promise<ReadonlySet<string>> {
  return new Set((await cache.keys()).map(({ url }) => new URL(url).pathname));
}

/** The place of the build with which somebody without a connection gets further: the newer one, unless it lacks more. */
async function findBest(cache: Cache): Promise<Place> {
  if (!(await cache.match(NEXT.page))) return PRESENT;
  const kept = await keptPaths(cache);
  const countMissing = async (place: Place): Promise<number> => {
    const files = await readFiles(cache, place);
    return files.length === 0 ? Infinity : files.filter((file) => !kept.has(file)).length;
  };
  return (await countMissing(NEXT)) <= (await countMissing(PRESENT)) ? NEXT : PRESENT;
}

async function move(cache: Cache, from: Place, to: Place): Promise<void> {
  for (const part of ["files", "page"] as const) {
    const kept = await cache.match(from[part]);
    if (kept) await cache.put(to[part], kept);
    await cache.delete(from[part]);
  }
}

/** Keeps the list of a build's files. A server that is just being replaced may answer with that of another one. */
async function keepFiles(cache: Cache, { files }: Place, script: string | undefined): Promise<void> {
  if (await cache.match(files)) return;
  const answer = await fetch(FILES, { cache: "no-cache" });
  if (answer.ok && (await answer.clone().text()).includes(`"${script?.slice(1)}"`))
    await cache.put(files, answer);
}

/** Makes room. Pages that are still open go on with the files of the build before, which the server no longer has. */
async function forgetOldBuilds(cache: Cache): Promise<void> {
  const lists = await Promise.all([PRESENT, NEXT].map((place) => readFiles(cache, place)));
  if (lists.some((files) => files.length === 0)) return;
  const present = new Set(lists.flat());
  const isOld = ({ pathname }: URL): boolean => pathname.startsWith(ASSETS) && !present.has(pathname);
  const old = (await cache.keys()).filter(({ url }) => isOld(new URL(url)));
  await Promise.all(old.map((one) => cache.delete(one)));
}

async function keepPage(cache: Cache, page: Response): Promise<void> {
  const html = await page.clone().text();
  // A browser refuses to show a page that was kept from another address.
  if (page.status !== 200 || page.redirected || !isShell(html)) return;
  const script = scriptOf(html);
  const [present, next] = await Promise.all(
    [PRESENT, NEXT].map(async (place) => scriptOf(await (await cache.match(place.page))?.text())),
  );
  const place = present === undefined || present === script ? PRESENT : NEXT;
  const isNew = place === NEXT && next !== script;
  if (isNew && (await findBest(cache)) === NEXT) await move(cache, NEXT, PRESENT);
  // The site may have gone back to the build before.
  if (isNew || place === PRESENT)
    await Promise.all([NEXT.page, NEXT.files].map((part) => cache.delete(part)));
  await cache.put(place.page, page);
  await keepFiles(cache, place, script);
  if (isNew) await forgetOldBuilds(cache);
}

/** A page that is fetched while another one is being kept waits for it. */
let pageKeeping: Promise<unknown> = Promise.resolve();
function keepPageInTurn(cache: Cache, page: Response): Promise<void> {
  const keeping = pageKeeping.then(() => keepPage(cache, page));
  pageKeeping = keeping.catch(() => undefined);
  return keeping;
}

async function keep(request: Request, answer: Response): Promise<void> {
  const cache = await caches.open(CACHE);
  if (isPage(answer)) {
    if (request.mode === "navigate") await keepPageInTurn(cache, answer);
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

/** The page for whoever has no connection. */
async function findPage(): Promise<Response | undefined> {
  const cache = await caches.open(CACHE);
  return cache.match((await findBest(cache)).page);
}

/** In milliseconds. In a full hall the network may neither answer nor refuse. */
const PATIENCE = 5000;

/**
 * Here the server answers itself, with a file, the way into a live meeting, or the end of a sign-in at another system: the
 * app's page cannot stand for it, however late it comes.
 */
const ANSWERS = /^\/(?:(?:_oauth|uploads|calendar-files|exports|qr-codes|zoom)\/|[a-z]+-token$)/;

/** The page as the network brings it, or the kept one when none has come by then. */
async function pageInTime(fetching: Promise<Response>): Promise<Response> {
  const late = new Promise<undefined>((resolve) => setTimeout(() => resolve(undefined), PATIENCE));
  const fresh = await Promise.race([fetching, late]);
  return fresh ?? (await findPage().catch(() => undefined)) ?? fetching;
}

/**
 * In milliseconds. Firefox never asks again for a script that has failed once, so a network that is gone for some seconds is
 * waited for here. Whoever clicks without one is still to hear soon that they need it.
 */
const WAITS = [500, 1000, 2000, 4000];

async function fetchAtLast(request: Request, [wait, ...others]: readonly number[]): Promise<Response> {
  try {
    return await fetch(request);
  } catch (error) {
    if (wait === undefined) throw error;
    await new Promise((resolve) => setTimeout(resolve, wait));
    return fetchAtLast(request, others);
  }
}

async function answer(event: FetchEvent): Promise<Response> {
  const { request } = event;
  // A device without room may refuse it: the network is there all the same.
  const kept = await caches.match(request).catch(() => undefined);
  const good = findKept(request, kept);
  if (good) return good;
  try {
    const fetching = fetchAtLast(request, request.destination === "script" && !kept ? WAITS : []);
    // The page does not wait until its answer is kept. One that comes too late is for the next visit.
    const keeping = fetching.then((fresh) => (mayBeKept(fresh) ? keep(request, fresh.clone()) : undefined));
    event.waitUntil(keeping.catch(() => undefined));
    const isPageWanted = request.mode === "navigate" && !ANSWERS.test(new URL(request.url).pathname);
    return await (isPageWanted ? pageInTime(fetching) : fetching);
  } catch (error) {
    // Only who goes to a page gets the page: a script or an image of that content would do harm.
    const instead = request.mode === "navigate" ? await findPage() : kept;
    if (instead) return instead;
    throw error;
  }
}

self.addEventListener("install", (event) => {
  void self.skipWaiting();
  event.waitUntil(
    caches.open(CACHE).then((cache) => {
      // Should this fail, the next page that is fetched takes its place.
      fetch(SHELL)
        .then((page) => keepPageInTurn(cache, page))
        .catch(() => undefined);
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
