/*
 * Runs the event's server as a child process and turns the test's own page into a client of it.
 * The child's first message brings the port and the ids, and the steps after it depend on both.
 * What is returned shares that one child and one connection, so `leave` ends it for every user of
 * the result.
 */
import { fork } from "node:child_process";
import { once } from "node:events";
import { openCache } from "imports/startup/client/open-cache";
import type { JSDOM } from "jsdom";
import "korvessa-collections/collections/first";
import { bringCollection } from "korvessa-collections/collections/on-demand";
import { loginWithToken } from "korvessa-platform/accounts/client";
import { callServerAsync, defaultConnection } from "korvessa-platform/client/default";
import { loadCollectionsBy } from "korvessa-platform/collection/registry";
import { setOnline } from "korvessa-utilities/lib/offline/offline";

declare const jsdom: JSDOM;

/** Starts the event of `site.ts`, and makes this test's page one of its visitors. */
export async function visitEvent() {
  const site = fork("scripts/run.mjs", ["korvessa-ui/containers/testing/site.ts"]);
  // The site sends this message as its last step, so its documents and methods are there once it
  // arrives.
  const [{ port, ids }] = await once(site, "message");
  const byName = new Map(Object.entries<string>(ids));
  // Set before the cache and the connection are used, so that they find the site's port in the
  // location.
  jsdom.reconfigure({ url: `http://127.0.0.1:${port}` });
  openCache();
  loadCollectionsBy(bringCollection);
  setOnline(true);
  const call = (name: string, ...params: unknown[]): Promise<unknown> => callServerAsync(name, params);
  return {
    /** The id of what the event calls by this name. */
    id: (name: string): string => {
      const id = byName.get(name);
      if (!id) throw new Error(`The event has no "${name}"`);
      return id;
    },
    /** The other way round. */
    nameOf: (id: unknown): string | undefined => [...byName].find(([, known]) => known === id)?.[0],
    // Runs the method `change` that the site registers, so the document changes on the server.
    change: (collection: string, id: string, field: string, value: unknown) =>
      call("change", collection, id, field, value),
    signInAs: async (letter: string) => loginWithToken(String(await call("token", letter))),
    leave: (): void => {
      // The page lets go first, and so does not see its server vanish.
      defaultConnection().disconnect();
      site.kill();
    },
  };
}
