/*
 * Checks how a connection status becomes the online flag, first in the pure decision and then
 * through the running detection. The online record and the last seen flag belong to the module and
 * outlive a test, so the order of the tests matters.
 */
import { expect, test } from "vitest";
import { defaultConnection } from "korvessa-platform/client/default";
import { flush } from "korvessa-platform/reactivity/computation";
import { noteNoDatabase } from "korvessa-utilities/lib/offline/enabled-features";
import { decideIsOnline } from "korvessa-utilities/lib/offline/helpers";
import { isOnline, onlineRecord } from "korvessa-utilities/lib/offline/offline";
import { initializeOfflineDetection } from "korvessa-utilities/lib/offline/offline-detection";

// Three retries are the limit: after "connected", waiting with a count of 2 is still online and
// with 3 is offline.
test.each([
  { status: "connecting", prevStatus: undefined, retryCount: 0, flag: "online" },
  { status: "waiting", prevStatus: "connected", retryCount: 2, flag: "online" },
  { status: "waiting", prevStatus: "connected", retryCount: 3, flag: "offline" },
  { status: "waiting", prevStatus: "connecting", retryCount: 0, flag: "offline" },
  { status: "connecting", prevStatus: "waiting", retryCount: 3, flag: "offline" },
  { status: "connecting", prevStatus: "connected", retryCount: 1, flag: "online" },
  { status: "connected", prevStatus: "waiting", retryCount: 0, flag: "online" },
  { status: "failed", prevStatus: "connected", retryCount: 0, flag: "offline" },
  { status: "offline", prevStatus: "connected", retryCount: 0, flag: "offline" },
] as const)("$status after $prevStatus, attempt $retryCount: $flag", ({ status, flag, ...rest }) => {
  expect(decideIsOnline(status, rest, rest)).toBe(flag);
});

test("where nothing works offline the client is online, as soon as somebody looks", () => {
  // Holds only while no reactive reader has run before this test.
  expect(isOnline()).toBe(false);
  const detection = initializeOfflineDetection();
  flush();
  expect(onlineRecord.get()).toMatchObject({ status: "connected", isOnline: "online" });
  // The record says online by now, but the plain form answers from the last reactive read, and
  // there was none yet.
  expect(isOnline()).toBe(false);
  expect(isOnline({ reactive: true })).toBe(true);
  expect(isOnline()).toBe(true);
  detection.stop();
});

test("where the browser opens no database, the page that has lost its connection goes on with what it has", () => {
  // Set before the detection starts, because a bare assignment notifies no computation.
  globalThis.ENABLED_FEATURES = ["OFFLINE"];
  const detection = initializeOfflineDetection();
  defaultConnection().disconnect();
  flush();
  expect(isOnline({ reactive: true })).toBe(false);
  // Offline mode now counts as off, so the detection records online although the connection is
  // still closed. Nothing sets this back for tests added below.
  noteNoDatabase();
  flush();
  expect(isOnline({ reactive: true })).toBe(true);
  detection.stop();
});
