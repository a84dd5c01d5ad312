/*
 * Runs the popup hooks against a real site in a child process and reads which flashes reach the
 * store. The site reports its port, the page takes its address, and calls to the site then make,
 * read or snooze notifications. The second test counts on the first: it skips the four flashes
 * listed there.
 */
import { fork } from "node:child_process";
import { once } from "node:events";
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { openCache } from "imports/startup/client/open-cache";
import store from "imports/ui/store";
import type { JSDOM } from "jsdom";
import "korvessa-collections/collections/notifications/notifications";
import "korvessa-collections/collections/people/profiles";
import { callServerAsync, defaultConnection } from "korvessa-platform/client/default";
import { useFlashNotificationsPopups } from "korvessa-ui/hooks/use-flash-notifications-popups";
import { useSnoozedNotifications } from "korvessa-ui/hooks/use-snoozed-notifications";
import { openPage } from "korvessa-ui/testing";
import { afterAll, beforeAll, expect, test, vi } from "vitest";

declare const jsdom: JSDOM;

const folder = mkdtempSync(join(tmpdir(), "notifications-"));
const site = fork("scripts/run.mjs", ["korvessa-ui/notifications/testing-site.ts"], {
  env: { ...process.env, DATA_DIR: folder },
});

const Popups = () => {
  useFlashNotificationsPopups({ profile: { _id: "profile" }, community: { _id: "community" } });
  useSnoozedNotifications();
  return null;
};
const { draw, close } = openPage(store);
const flashed = (): string[] =>
  store
    .getState()
    .flashes.get("flashes")
    .toArray()
    .map(({ id }) => id);

const call = (name: string, ...params: unknown[]): Promise<unknown> => callServerAsync(name, params);
const wait = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));

beforeAll(async () => {
  const [{ port }] = await once(site, "message");
  // Has to come before the cache and the connection are opened, so that they are made for this
  // site.
  jsdom.reconfigure({ url: `http://127.0.0.1:${port}` });
  openCache();
  draw(<Popups />);
  const handle = defaultConnection().subscribe("profiles");
  await vi.waitFor(() => expect(handle.ready()).toBe(true));
});
afterAll(() => {
  close();
  defaultConnection().disconnect();
  site.kill();
  rmSync(folder, { recursive: true, force: true });
});

test("as many of the newest notifications pop up as have come, none for those that were there", async () => {
  // That nothing pops up cannot be waited for, so the test allows 700 ms in which something could.
  await wait(700);
  expect(flashed()).toEqual([]);
  await call("notify", "old", "newer", "newest");
  await vi.waitFor(() => expect(flashed()).toEqual(["newest", "newer", "old"]));
  await call("read");
  await wait(700);
  expect(flashed()).toEqual(["newest", "newer", "old"]);
  await call("notify", "last");
  await vi.waitFor(() => expect(flashed()).toEqual(["newest", "newer", "old", "last"]));
});

test("a snoozed notification shows when its time has come", async () => {
  const snooze = (_id: string, wakesIn: number) =>
    call("tellSnoozed", { e: "i", doc: { _id, snoozedUntil: new Date(Date.now() + wakesIn) } });
  await call("keep", "late", "soon", "due");
  await snooze("late", 3_600_000);
  // A time already past shows at once, while "late", an hour ahead, stays out of the whole test.
  await snooze("due", -1);
  await vi.waitFor(() => expect(flashed().slice(4)).toEqual(["due"]));
  // Taken before the call, so the real waking time is not earlier than this bound.
  const wakesAt = Date.now() + 1000;
  await snooze("soon", 1000);
  await vi.waitFor(() => expect(flashed().slice(4)).toEqual(["due", "soon"]));
  expect(Date.now()).toBeGreaterThanOrEqual(wakesAt);

  await call("tellSnoozed", { e: "r", doc: { _id: "due" } });
  // The flash is closed by hand, as an id that is still listed would not be listed anew; "due"
  // then returns behind "soon".
  store.dispatch({ type: "FLASH_CLOSE", payload: { id: "due" } });
  await snooze("due", -1);
  await vi.waitFor(() => expect(flashed().slice(4)).toEqual(["soon", "due"]));

  // The server no longer gives it, as a reminder of a session that was cancelled meanwhile.
  await call("keep", "gone", "there");
  // Would wake at 2500 ms, but is forgotten after 1500. The next one wakes 1500 after that, near
  // 3000, so once it shows, the time of "gone" has passed without a flash.
  await snooze("gone", 2500);
  await wait(1500);
  await call("forget", "gone");
  await snooze("there", 1500);
  await vi.waitFor(() => expect(flashed().slice(4)).toEqual(["soon", "due", "there"]));
});
