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
const isShell = (html: string): boolean => html.includes('<div id="app">');

const HASH = "?hash=";

/** The files of a build have their hashes in their names, and a list. Here lies that of the last one. */
const ASSETS = "/assets/";
const FILES = "/files.json";
const FILES_OF_LAST_BUILD = "/last-build";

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

const readList = async (answer: Response | undefined): Promise<readonly unknown[]> => {
  const list: unknown = await answer?.json();
  return Array.isArray(list) ? list : [];
};

/** Makes room. Pages that are still open go on with the files of the build before, which the server no longer has. */
async function forgetOldBuilds(cache: Cache): Promise<void> {
  const answer = await fetch(FILES, { cache: "no-cache" });
  if (!answer.ok) return;
  const lists = [answer.clone(), await cache.match(FILES_OF_LAST_BUILD)].map(readList);
  const present = new Set((await Promise.all(lists)).flat().map((file) => `/${String(file)}`));
  const isOld = ({ pathname }: URL): boolean => pathname.startsWith(ASSETS) && !present.has(pathname);
  const old = (await cache.keys()).filter(({ url }) => isOld(new URL(url)));
  await Promise.all(old.map((one) => cache.delete(one)));
  await cache.put(FILES_OF_LAST_BUILD, answer);
}

async function keepPage(cache: Cache, page: Response): Promise<void> {
  const html = await page.clone().text();
  // A browser refuses to show a page that was kept from another address.
  if (page.status !== 200 || page.redirected || !isShell(html)) return;
  const earlier = await cache.match(SHELL);
  const hasNewBuild = scriptOf(await earlier?.text()) !== scriptOf(html);
  await cache.put(SHELL, page);
  if (hasNewBuild) await forgetOldBuilds(cache);
}

async function keep(request: Request, answer: Response): Promise<void> {
  const cache = await caches.open(CACHE);
  if (isPage(answer)) {
    if (request.mode === "navigate") await keepPage(cache, answer);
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
  // A device without room may refuse it: the network is there all the same.
  const kept = await caches.match(request).catch(() => undefined);
  const good = findKept(request, kept);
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
      fetch(SHELL)
        .then((page) => keepPage(cache, page))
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
