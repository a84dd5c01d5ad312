import { mkdtempSync, readFileSync, rmSync } from "node:fs";
import { createServer } from "node:http";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { gzipSync } from "node:zlib";
import { openBrowser } from "korvessa-platform/web/testing";
import { loadVite } from "korvessa-vendor/vite";
import type { Browser, Page } from "playwright-core";
import { afterAll, beforeAll, expect, test, vi } from "vitest";

const folder = mkdtempSync(join(tmpdir(), "screens-"));
const problems: string[] = [];
let loaded = 0;

/** Every address is the application's; only scripts are files. */
const server = createServer(({ url = "/" }, response) => {
  const isScript = url.startsWith("/assets/");
  const manifest = readFileSync(join(folder, ".vite/manifest.json"), "utf8");
  const [, entry] = /"file": "([^"]*page[^"]*)",[^}]*"isEntry": true/.exec(manifest) ?? [];
  const shell = `<!doctype html><link rel="icon" href="data:,"><body><script type="module" src="/${entry}"></script>`;
  const body = gzipSync(isScript ? readFileSync(join(folder, url)) : shell);
  if (isScript) loaded += body.length;
  response.writeHead(200, {
    "content-type": isScript ? "text/javascript" : "text/html",
    "content-encoding": "gzip",
  });
  response.end(body);
});

let browser: Browser;
let page: Page;
let address = "";

beforeAll(async () => {
  vi.stubEnv("NODE_ENV", "production");
  const { build } = await loadVite();
  await build({
    logLevel: "error",
    build: { outDir: folder, emptyOutDir: true, rollupOptions: { input: "korvessa-ui/trial/page.tsx" } },
  });
  await new Promise<void>((resolve) => server.listen(0, "127.0.0.1", resolve));
  const at = server.address();
  address = `http://127.0.0.1:${typeof at === "object" ? at?.port : ""}`;
  browser = await openBrowser();
  page = await browser.newPage();
  page.setDefaultTimeout(5000);
  page.on("pageerror", (error) => problems.push(error.message));
  await page.goto(address);
  await page.waitForSelector("h1");
});

afterAll(async () => {
  await browser?.close();
  server.close();
  rmSync(folder, { recursive: true });
});

const notices = () => page.locator(".notice").allTextContents();

test("the first page is small, and speaks the community's words in its window's form", async () => {
  expect(loaded / 1024).toBeLessThan(300);
  expect(await page.textContent("h1")).toBe("Guests at a desk");
  await page.setViewportSize({ width: 700, height: 900 });
  await vi.waitFor(async () => expect(await page.textContent("h1")).toBe("Guests on a phone"));
});

test("an address opens its page, whose code comes with the first visit; back and forth work", async () => {
  const before = loaded;
  await page.evaluate(() => scrollTo(0, 500));
  await page.click("#person");
  await page.waitForSelector("#layout >> text=Ada Lovelace");
  expect(loaded).toBeGreaterThan(before);
  expect(new URL(page.url()).pathname).toBe("/people/triedPerson234567");
  await page.goBack();
  await page.waitForSelector("#person");
  await page.goForward();
  await page.waitForSelector("text=Ada Lovelace");
  await page.goto(`${address}/no/such/page`);
  await page.waitForSelector("#layout >> text=Unknown");
  await page.goto(address);
});

test("the code of a collection comes when a container first asks for it", async () => {
  const before = loaded;
  await page.click("#meeting");
  await page.waitForSelector("text=Opening");
  expect(loaded - before).toBeGreaterThan(15 * 1024);
  await page.goto(address);
});

test("flashes of one id share a notice", async () => {
  await page.click("#save");
  await vi.waitFor(async () => expect(await notices()).toEqual([" Saved"]), 5000);
  await page.click("#fail");
  await vi.waitFor(async () => expect(await notices()).toEqual([" An error has occurred."]), 5000);
  await page.click("#close");
  await vi.waitFor(async () => expect(await notices()).toEqual([]), 5000);
});

test("a target scrolls into view, and a card knows its own width", async () => {
  const color = () =>
    page.evaluate(() => getComputedStyle(document.querySelector(".card") ?? document.body).color);
  await vi.waitFor(async () => expect(await color()).toBe("rgb(1, 2, 3)"));
  await page.setViewportSize({ width: 250, height: 600 });
  await vi.waitFor(async () => expect(await color()).toBe("rgb(0, 0, 0)"));
  await page.click("#scroll");
  await vi.waitFor(async () => expect(await page.evaluate(() => scrollY)).toBeGreaterThan(1000));
  expect(problems).toEqual([]);
});
