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

type Visit = Readonly<{ path: string; brings: string; shows: string }>;

/**
 * Opens a page as somebody does who has never been there. Counts the scripts that it has asked for when its data
 * arrive, and the work of its own thread until they are shown, in seconds.
 */
async function visit({ path, brings, shows }: Visit): Promise<Readonly<{ size: number; work: number }>> {
  const context = await browser.newContext({ serviceWorkers: "block" });
  const page = await context.newPage();
  const tools = await context.newCDPSession(page);
  await tools.send("Network.enable");
  await tools.send("Performance.enable", { timeDomain: "threadTicks" });
  const askedAt = new Map<string, number>();
  const sizes = new Map<string, number>();
  tools.on("Network.requestWillBeSent", ({ requestId, timestamp, request }) => {
    if (request.url.endsWith(".js")) askedAt.set(requestId, timestamp);
  });
  tools.on("Network.loadingFinished", ({ requestId, encodedDataLength }) =>
    sizes.set(requestId, encodedDataLength),
  );
  const arrival = new Promise<number>((resolve) => {
    tools.on("Network.webSocketFrameReceived", ({ timestamp, response }) => {
      if (response.payloadData.includes(`"added","collection":"${brings}"`)) resolve(timestamp);
    });
  });
  await page.goto(site.address + path, { waitUntil: "commit" });
  // The event can be read before any script has run.
  await page.getByText("Harbour City Forum").first().waitFor();
  const [arrivedAt] = await Promise.all([arrival, page.getByText(shows).first().waitFor()]);
  const { metrics } = await tools.send("Performance.getMetrics");
  await context.close();
  const first = [...askedAt].filter(([, time]) => time <= arrivedAt);
  return {
    size: first.reduce((sum, [id]) => sum + (sizes.get(id) ?? 0), 0) / KB,
    work: metrics.find(({ name }) => name === "TaskDuration")?.value ?? Infinity,
  };
}

/** A busy machine makes the same work longer, never shorter: the best of a few visits counts. */
const VISITS = 3;

/** A phone needs four times as long. */
const PHONE = 4;

test.each([
  { path: "/", brings: "communities", shows: "See the agenda", most: 225 },
  { path: "/meetings", brings: "meetings", shows: "Parks that may flood", most: 290 },
])(
  "$path: at most $most KB of scripts and two seconds of a phone's work before live data",
  async ({ most, ...page }) => {
    const visits: Awaited<ReturnType<typeof visit>>[] = [];
    while (visits.length < VISITS) visits.push(await visit(page));
    const size = Math.max(...visits.map((each) => each.size));
    const seconds = PHONE * Math.min(...visits.map(({ work }) => work));
    const figures = `${page.path} takes ${size.toFixed(1)} KB and ${seconds.toFixed(2)} s`;
    expect(size, figures).toBeGreaterThan(100);
    expect(size, figures).toBeLessThanOrEqual(most);
    expect(seconds, figures).toBeLessThanOrEqual(2);
  },
);
