/*
 * Builds the trial page, serves it from a temporary folder and opens it in a real browser. Both
 * tests share that one page and the list of problems, into which uncaught errors and console
 * errors flow; the second test goes on from the page that the first one waited for.
 */
import { mkdtempSync, readFileSync, rmSync } from "node:fs";
import { createServer } from "node:http";
import { tmpdir } from "node:os";
import { extname, join } from "node:path";
import type { Browser, Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { openBrowser } from "korvessa-platform/web/testing";
import { buildForBrowser } from "./build";

const folder = mkdtempSync(join(tmpdir(), "trial-"));
const types: Record<string, string> = { ".js": "text/javascript", ".css": "text/css", ".html": "text/html" };
const problems: string[] = [];

/**
 * The root path gets a generated page, other paths a file of the build. A file that cannot be read
 * throws and is answered with 404.
 */
const server = createServer(({ url = "/" }, response) => {
  const path = url === "/" ? "/index.html" : url;
  try {
    const body = path === "/index.html" ? shell() : readFileSync(join(folder, path));
    response.writeHead(200, { "content-type": types[extname(path)] ?? "application/octet-stream" }).end(body);
  } catch {
    response.writeHead(404).end();
  }
});

/**
 * Build files carry generated names, so the script's address is looked up in the manifest.
 */
function shell(): string {
  const manifest: Record<string, { file: string; isEntry?: boolean; css?: string[] }> = JSON.parse(
    readFileSync(join(folder, ".vite/manifest.json"), "utf8"),
  );
  const entry = Object.values(manifest).find(({ isEntry }) => isEntry);
  // The inline icon spares a request for a favicon, whose 404 could turn up among the problems.
  return `<!doctype html><link rel="icon" href="data:,"><body><script type="module" src="/${entry?.file}"></script>`;
}

let browser: Browser;
let page: Page;

// The order counts: the build must exist before it is served, and the listeners must be in place
// before the page opens, or early errors would be missed.
beforeAll(async () => {
  await buildForBrowser(join(import.meta.dirname, "page.tsx"), folder);
  browser = await openBrowser();
  page = await browser.newPage();
  page.on("pageerror", (error) => problems.push(error.message));
  page.on("console", (line) => line.type() === "error" && problems.push(line.text()));
  // Port 0 lets the system choose a free one, which is known only once the server listens.
  await new Promise<void>((resolve) => server.listen(0, "127.0.0.1", resolve));
  const address = server.address();
  await page.goto(`http://127.0.0.1:${typeof address === "object" ? address?.port : ""}/`);
});

afterAll(async () => {
  // The browser is missing when the setup failed before opening it.
  await browser?.close();
  server.close();
  rmSync(folder, { recursive: true });
});

test("all libraries that draw live together on one page", async () => {
  // A section is empty while its sample is loading, so this waits for all of them.
  await page.waitForFunction(() => document.querySelectorAll("section:empty").length === 0);
  await page.waitForSelector("#react-big-calendar .rbc-event");
  await page.waitForSelector("#leaflet path.hall");
  await page.waitForSelector("#leaflet .leaflet-pm-toolbar");
  await page.waitForSelector("#echarts canvas");
  await page.waitForSelector("#slate [contenteditable=true]");
  await page.waitForSelector("#react-player audio");
  expect(await page.title()).toBe("All libraries on one page");
  expect(await page.locator("#antd .ant-picker input").first().inputValue()).toBe("03/04/2026");
  expect(problems).toEqual([]);
});

// Each step acts on one sample and reads the result from the page.
test("they answer to the user: the store, a named form, a moved portal, a dialog", async () => {
  await page.click("#clicks");
  expect(await page.textContent("#clicks")).toBe("1 click so far");

  await page.click("#react-final-form button");
  // The button only dispatches an action, so the value proves the way from the store back into the
  // field.
  expect(await page.inputValue("#react-final-form input")).toBe("Ada");
  expect(await page.textContent("#react-final-form output")).toBe("changed");

  await page.fill("#react-reverse-portal input", "typed");
  await page.click("#react-reverse-portal button");
  // The input is found under the right side only after the move, and it still holds the typed
  // text.
  expect(await page.inputValue("#react-reverse-portal .right input")).toBe("typed");

  // Forced, so Playwright skips its checks of whether the shape can take the click.
  await page.click("#leaflet path.hall", { force: true });
  expect(await page.textContent(".leaflet-popup-content")).toBe("Hall 1");

  await page.click("#antd button >> text=Open");
  await page.waitForSelector(".ant-modal-title >> text=Dialog");
  expect(problems).toEqual([]);
});
