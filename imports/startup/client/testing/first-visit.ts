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

const bringsDocuments = (payload: string, collection: string): boolean =>
  payload.includes(`"added","collection":"${collection}"`);

/** Opens a page as somebody does who has never been there, and counts the KB of scripts that it has asked for when its data arrive. */
export async function measureScripts(
  browser: Browser,
  address: string,
  { path, brings, shows }: Visit,
): Promise<number> {
  const context = await browser.newContext({ serviceWorkers: "block" });
  const page = await context.newPage();
  const tools = await context.newCDPSession(page);
  await tools.send("Network.enable");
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
      if (bringsDocuments(response.payloadData, brings)) resolve(timestamp);
    });
  });
  await page.goto(address + path, { waitUntil: "commit" });
  // The event can be read before any script has run.
  await page.getByText("Harbour City Forum").first().waitFor({ state: "attached" });
  const [arrivedAt] = await Promise.all([arrival, page.getByText(shows).first().waitFor()]);
  await context.close();
  const first = [...askedAt].filter(([, time]) => time <= arrivedAt);
  return first.reduce((sum, [id]) => sum + (sizes.get(id) ?? 0), 0) / KB;
}
