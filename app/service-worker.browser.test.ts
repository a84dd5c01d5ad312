/*
 * Runs the built service worker in a real browser against a small server that can change its
 * build, cut connections or keep silent. These states are plain variables: `version`, `isAway` and
 * `isSilent` are read at each request, so a test turns them while the page is in use and turns the
 * last two off again. The tests build on each other: they share one page and its cache, and the
 * versions go up from 1 to 3 in the order of the file.
 */
import { readFileSync } from "node:fs";
import { once } from "node:events";
import { createServer, type IncomingMessage, type Server, type ServerResponse } from "node:http";
import type { Browser, Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { LAST_WORKER } from "imports/startup/server/retire-service-worker";
import { openBrowser } from "korvessa-platform/web/testing";

let browser: Browser;
let server: Server;
let address: string;
let page: Page;

/** The build that the site serves. Each file tells its version. */
let version = 1;
let isAway = false;
/** The network takes each request, and answers none until it is called. */
let isSilent = false;
const unanswered: (() => void)[] = [];
let worker = (): string => readFileSync("dist/client/sw.js", "utf8");
const asked: string[] = [];

/** A page begins with the first, and asks for the other one later. */
const files = (): readonly string[] => [`assets/main-${version}.js`, `assets/screen-${version}.js`];

/**
 * The worker knows the app's page by the id `app` and its build by the address of the module
 * script, so both have to stay in this form.
 */
const shell = (): string => `<!doctype html><script type="module" src="/${files()[0]}"></script>
<div class="app" id="app"></div><p>build ${version}</p><script>navigator.serviceWorker.register("/sw.js")</script>`;

const FILES: Readonly<Record<string, () => readonly [type: string, body: string]>> = {
  "/sw.js": () => ["text/javascript", worker()],
  "/files.json": () => ["application/json", JSON.stringify(files())],
  "/picture.svg": () => ["image/svg+xml", `<svg id="${version}"/>`],
  "/plugin.js": () => ["text/javascript", `// ${version}`],
  "/style.css": () => ["text/css", `/* ${version} */`],
  "/own.json": () => ["application/json", `${version}`],
  "/uploads/talk.html": () => ["text/html", "<p>A talk</p>"],
  "/ended.html": () => ["text/html", "<p>You can close this window.</p>"],
};

function answer(request: IncomingMessage, response: ServerResponse): void {
  const { url = "", method } = request;
  if (isAway) return void response.destroy();
  if (isSilent) return void unanswered.push(() => answer(request, response));
  const path = url.split("?")[0] ?? "";
  asked.push(`${method} ${url}`);
  const isAsset = path.startsWith("/assets/");
  // Like a server after an update, this one has only the files of its present build: with version
  // 2, `/assets/main-1.js` is gone.
  const isGone = isAsset && !files().includes(path.slice(1));
  const [type, body] = FILES[path]?.() ?? (isAsset ? ["text/javascript", ""] : ["text/html", shell()]);
  const caching = path === "/own.json" ? "no-store" : "no-cache";
  response.writeHead(isGone ? 404 : 200, { "Content-Type": type, "Cache-Control": caching }).end(body);
}

beforeAll(async () => {
  server = createServer(answer).listen(0);
  await once(server, "listening");
  const bound = server.address();
  address = `http://localhost:${typeof bound === "object" ? bound?.port : ""}`;
  browser = await openBrowser();
  page = await (await browser.newContext()).newPage();
  await page.goto(address);
  // Until the worker controls the page, requests go past it and none of their answers would be
  // kept.
  await page.waitForFunction(() => navigator.serviceWorker.controller !== null);
});

afterAll(async () => {
  await browser?.close();
  server.closeAllConnections();
  server.close();
});

/**
 * Asks from within the page, so that the worker gets the request. A failed one gives "nothing", to
 * tell it from an empty body.
 */
const read = (path: string, init: RequestInit = {}): Promise<string> =>
  page.evaluate(
    ([url, options]) =>
      fetch(url, options).then(
        (response) => response.text(),
        () => "nothing",
      ),
    [path, init] as const,
  );

/**
 * Paths keep their query, so `?hash=a` and `?hash=b` can be told apart. The worker does not hold
 * an answer back until it is stored, so waiting for an entry takes a poll.
 */
const keptPaths = (): Promise<string[]> =>
  page.evaluate(async () => {
    const requests = await Promise.all(
      (await caches.keys()).map(async (name) => (await caches.open(name)).keys()),
    );
    return requests.flat().map(({ url }) => url.slice(location.origin.length));
  });

test("without a connection every address shows the page, and files with a hash only under the same one", async () => {
  await page.goto(`${address}/agenda`);
  expect(await read("/style.css?hash=a")).toBe("/* 1 */");
  expect(await read("/picture.svg")).toContain("1");
  expect(await read("/own.json")).toBe("1");
  expect(await read("/plugin.js")).toBe("// 1");
  await expect.poll(keptPaths).toEqual(expect.arrayContaining(["/style.css?hash=a", "/plugin.js"]));
  // This page lacks the app's element, so it must not take the place of the kept one, which is
  // what shows at the next address.
  await page.goto(`${address}/ended.html`);
  isAway = true;
  await page.goto(`${address}/people/somebody`);
  await page.getByText("build 1").waitFor();
  expect(await read("/style.css?hash=a")).toBe("/* 1 */");
  expect(await read("/style.css?hash=b")).toBe("nothing");
  expect(await read("/plugin.js")).toBe("// 1");
  expect(await read("/own.json")).toBe("nothing");
  isAway = false;
});

test("a network that neither answers nor refuses keeps nobody from the page, which stands for no file", async () => {
  isSilent = true;
  const tab = await page.context().newPage();
  // Not awaited here, for it cannot end before the server answers: the worker offers no kept page
  // for an upload, however long it takes.
  const file = tab.goto(`${address}/uploads/talk.html`, { timeout: 60_000 });
  await page.goto(`${address}/people/somebody`, { timeout: 60_000 });
  await page.getByText("build 1").waitFor();
  // Comes before the loop: a held request goes through `answer` again, and would otherwise be put
  // back into the list that is being walked.
  isSilent = false;
  for (const goOn of unanswered) goOn();
  await file;
  await tab.getByText("A talk").waitFor();
  await tab.close();
});

test("a new build takes over with the next page, and leaves room for the last one only", async () => {
  const visit = async (build: number): Promise<void> => {
    version = build;
    await page.goto(address);
    await page.getByText(`build ${build}`).waitFor();
    await expect.poll(keptPaths).toContain(`/assets/main-${build}.js`);
    await expect.poll(() => asked.filter((one) => one === "GET /files.json").length).toBe(build);
  };
  await visit(2);
  expect(await keptPaths()).toContain("/assets/main-1.js");
  expect(await read("/style.css?hash=b")).toBe("/* 2 */");
  await expect.poll(keptPaths).not.toContain("/style.css?hash=a");
  // A kept picture is good whatever the server has, while a script outside `/assets/` is asked for
  // anew.
  expect(await read("/picture.svg")).toContain("1");
  expect(await read("/plugin.js")).toBe("// 2");
  // Completes build 2, so that build 3 finds it whole and puts it in the place of build 1, whose
  // files then go.
  await read("/assets/screen-2.js");
  await expect.poll(keptPaths).toContain("/assets/screen-2.js");
  await visit(3);
  await expect.poll(keptPaths).not.toContain("/assets/main-1.js");
  expect(await keptPaths()).toContain("/assets/main-2.js");
});

test("without a connection the build before goes on until all files of the new one have come", async () => {
  const shown = async (): Promise<string | null> => {
    isAway = true;
    await page.goto(`${address}/agenda`);
    isAway = false;
    return page.locator("p").textContent();
  };
  expect(await shown()).toBe("build 2");
  expect(await read("/assets/screen-2.js")).toBe("");
  await read("/assets/screen-3.js");
  await expect.poll(keptPaths).toContain("/assets/screen-3.js");
  expect(await shown()).toBe("build 3");
});

test("a script for which the network was gone for a moment comes after all", async () => {
  isAway = true;
  // The query makes an address that is not kept. Tries at about 0 and 0.5 seconds fail, and the
  // one at about 1.5 comes after the network is back.
  const script = page.evaluate("import('/assets/screen-3.js?again').then(() => 'there')");
  await page.waitForTimeout(1000);
  isAway = false;
  expect(await script).toBe("there");
});

test("what changes something, and parts of files, are none of its business", async () => {
  // The picture is kept, so a plain GET would end in the cache; that both requests reach the
  // server shows that the worker let them pass.
  const before = asked.length;
  await read("/picture.svg", { method: "POST" });
  await read("/picture.svg", { headers: { range: "bytes=0-1" } });
  // The browser asks for a newer worker when it likes.
  const others = asked.slice(before).filter((one) => one !== "GET /sw.js");
  expect(others).toEqual(["POST /picture.svg", "GET /picture.svg"]);
});

test("an installation can take the worker back", async () => {
  // Has to come last: afterwards no worker and no cache are left for another test.
  worker = () => LAST_WORKER;
  await page.goto(address);
  await page.waitForFunction(async () => (await caches.keys()).length === 0);
  await page.waitForFunction(async () => (await navigator.serviceWorker.getRegistrations()).length === 0);
});
