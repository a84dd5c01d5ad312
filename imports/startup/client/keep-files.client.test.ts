/*
 * Runs keepFiles against a stubbed fetch that lists one file and fails on the second request. The
 * connection is then dropped and restored, which starts the fetching again, and a second call
 * shows what the tab remembers.
 */
import { keepFiles } from "imports/startup/client/keep-files";
import { defaultConnection } from "korvessa-platform/client/default";
import { visitSite } from "korvessa-ui/hooks/testing/event-site";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";
import { afterAll, expect, test, vi } from "vitest";

const site = await visitSite();
afterAll(site.leave);

test("the code of all screens is asked for again when the connection is back", async () => {
  globalThis.ENABLED_FEATURES = [COMMUNITY_FEATURES.OFFLINE.value];
  const asked: string[] = [];
  vi.stubGlobal("fetch", async (path: string) => {
    asked.push(path);
    if (asked.length === 2) throw new TypeError("Failed to fetch");
    return path.startsWith("/files.json") ? Response.json(["assets/agenda.js"]) : new Response("code");
  });
  const keeping = keepFiles();
  await vi.waitFor(() => expect(asked).toHaveLength(2));
  defaultConnection().disconnect();
  defaultConnection().reconnect();
  await keeping;
  const files = ["/files.json?hash=", "/assets/agenda.js"];
  expect(asked).toEqual([...files, ...files]);
  // The tab's next page has them already.
  await keepFiles();
  // One file is noted as fetched, so the loop starts at 1, which is not below the list's length of
  // 1, and only the list is asked for.
  expect(asked.slice(4)).toEqual(files.slice(0, 1));
  vi.unstubAllGlobals();
});
