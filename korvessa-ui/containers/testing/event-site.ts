import { fork } from "node:child_process";
import { once } from "node:events";
import { openCache } from "imports/startup/client/open-cache";
import "korvessa-collections/collections/first";
import type { JSDOM } from "jsdom";
import { bringCollection } from "korvessa-collections/collections/on-demand";
import { loadCollectionsBy } from "korvessa-platform/collection/registry";
import { callServerAsync, defaultConnection } from "korvessa-platform/client/default";
import { setOnline } from "korvessa-utilities/lib/offline/offline";

declare const jsdom: JSDOM;

/** Starts the event of `site.ts`, and makes this test's page one of its visitors. */
export async function visitEvent() {
  const site = fork("scripts/run.mjs", ["korvessa-ui/containers/testing/site.ts"]);
  const [{ port, communityId }] = await once(site, "message");
  jsdom.reconfigure({ url: `http://127.0.0.1:${port}` });
  openCache();
  loadCollectionsBy(bringCollection);
  setOnline(true);
  return {
    communityId: String(communityId),
    call: (name: string, ...params: unknown[]): Promise<unknown> => callServerAsync(name, params),
    leave: (): void => {
      defaultConnection().disconnect();
      site.kill();
    },
  };
}
