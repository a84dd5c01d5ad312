import { execFileSync } from "node:child_process";
import { mkdirSync, mkdtempSync, rmSync } from "node:fs";
import { join } from "node:path";
import { openEvent } from "imports/startup/client/testing/first-visit";
import { measureWork } from "imports/startup/client/testing/page-work";
import { openBrowser } from "korvessa-platform/web/testing";

/** Seconds of a phone's work, which needs four times as long as this machine. */
const PHONE = 4;
/** A busy machine makes the same work longer, never shorter: the best of a few visits counts. */
const VISITS = 5;

const PAGES = [
  { path: "/", brings: "communities", shows: "Organizations" },
  { path: "/meetings", brings: "meetings", shows: "Premiere: the floating garden" },
];

export const benches = PAGES.map((page) => ({
  name: `seconds of a phone's work until ${page.path} shows live data`,
  goal: 2,
  atMost: true,
  async measure(): Promise<number> {
    mkdirSync("dist", { recursive: true });
    const folder = mkdtempSync(join("dist", "first-page-"));
    const env = { ...process.env, NODE_ENV: "production" };
    execFileSync(process.execPath, ["scripts/build-halves.mjs", folder], { env, stdio: "ignore" });
    const data = join(folder, "data");
    mkdirSync(data);
    const [browser, site] = await Promise.all([openBrowser(), openEvent(data, folder)]);
    try {
      let least = Infinity;
      for (let count = 0; count < VISITS; count++)
        least = Math.min(least, await measureWork(browser, site.address, page));
      return PHONE * least;
    } finally {
      await browser.close();
      await site.stop();
      rmSync(folder, { recursive: true });
    }
  },
}));
