import { writeFileSync } from "node:fs";
import { join } from "node:path";
import type { Browser } from "playwright-core";
import { freePort, startSite, type Site } from "korvessa-platform/web/testing";

const KB = 1024;

/** Starts the built app on the example event, as it runs for visitors. */
export async function openEvent(dataFolder: string, build?: string): Promise<Site> {
  const settings = join(dataFolder, "settings.json");
  // The tools that measure the page read its console: what is written there would cost more than the page itself.
  writeFileSync(settings, JSON.stringify({ public: { packages: { logs: { channels: [] } } } }));
  return startSite({ port: await freePort(), dataFolder, settings, ...(build && { build }) });
}

export type Visit = Readonly<{
  path: string;
  /** The collection whose documents the page waits for. */
  brings: string;
  /** A text that is made of them. */
  shows: string;
}>;

/**
 * Opens a page as somebody does who has never been there. Counts the KB of scripts that it has asked for when its data
 * arrive, and the work of its own thread until they are shown, in seconds.
 */
export async function visit(
  browser: Browser,
  address: string,
  { path, brings, shows }: Visit,
): Promise<Readonly<{ size: number; work: number }>> {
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
  await page.goto(address + path, { waitUntil: "commit" });
  // The event can be read before any script has run.
  await page.getByText("Harbour City Forum").first().waitFor({ state: "attached" });
  const [arrivedAt] = await Promise.all([arrival, page.getByText(shows).first().waitFor()]);
  const { metrics } = await tools.send("Performance.getMetrics");
  await context.close();
  const first = [...askedAt].filter(([, time]) => time <= arrivedAt);
  return {
    size: first.reduce((sum, [id]) => sum + (sizes.get(id) ?? 0), 0) / KB,
    work: metrics.find(({ name }) => name === "TaskDuration")?.value ?? Infinity,
  };
}
