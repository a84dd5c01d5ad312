import { writeFileSync } from "node:fs";
import { join } from "node:path";
import type { Browser } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { testFolder } from "korvessa-platform/store/testing";
import { freePort, openBrowser, startSite } from "korvessa-platform/web/testing";

const KB = 1024;

let browser: Browser;
let site: Awaited<ReturnType<typeof startSite>>;
beforeAll(async () => {
  const dataFolder = testFolder();
  const settings = join(dataFolder, "settings.json");
  // The tools that measure the page read its console: what is written there would cost more than the page itself.
  writeFileSync(settings, JSON.stringify({ public: { packages: { logs: { channels: [] } } } }));
  [browser, site] = await Promise.all([
    openBrowser(),
    freePort().then((port) => startSite({ port, dataFolder, settings })),
  ]);
});
afterAll(() => Promise.all([browser?.close(), site?.stop()]));

/**
 * The time is that of the page's own thread, so that it holds on a busy machine too. Four times as much is what a phone
 * needs.
 */
test.each([
  { path: "/", live: "See the agenda" },
  { path: "/meetings", live: "Parks that may flood" },
])(
  "$path: at most 300 KB of scripts and two seconds of a phone's work before live data",
  async ({ path, live }) => {
    const context = await browser.newContext({ serviceWorkers: "block" });
    const page = await context.newPage();
    const tools = await context.newCDPSession(page);
    await tools.send("Network.enable");
    await tools.send("Performance.enable", { timeDomain: "threadTicks" });
    const scripts = new Set<string>();
    let size = 0;
    tools.on("Network.responseReceived", ({ requestId, type }) => {
      if (type === "Script") scripts.add(requestId);
    });
    tools.on("Network.loadingFinished", ({ requestId, encodedDataLength }) => {
      if (scripts.has(requestId)) size += encodedDataLength;
    });
    const isLive = new Promise<void>((resolve) => {
      tools.on("Network.webSocketFrameReceived", ({ response }) => {
        if (response.payloadData.includes('"added"')) resolve();
      });
    });
    await page.goto(`${site.address}${path}`, { waitUntil: "commit" });
    // The event can be read before any script has run.
    await page.getByText("Harbour City Forum").first().waitFor();
    await Promise.all([isLive, page.getByText(live).first().waitFor()]);

    const { metrics } = await tools.send("Performance.getMetrics");
    const work = metrics.find(({ name }) => name === "TaskDuration")?.value ?? Infinity;
    expect(size / KB).toBeGreaterThan(100);
    expect(size / KB).toBeLessThanOrEqual(300);
    expect(4 * work).toBeLessThanOrEqual(2);
    await context.close();
  },
);
