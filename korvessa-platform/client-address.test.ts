/*
 * Checks by which address `addressOf` counts a client, on requests built by hand without a server.
 * The tests share the settings, which the first finds with one proxy and the second changes, and
 * the module's note that its warning was given.
 */
import { IncomingMessage } from "node:http";
import { Socket } from "node:net";
import { expect, test, vi } from "vitest";
import { addressOf } from "korvessa-platform/client-address";
import { settings } from "korvessa-platform/settings";

// Vitest moves this above the imports, so the settings are there before the modules that use them
// load.
vi.hoisted(() => (globalThis.korvessaSettings = { trustedProxies: 1, public: {} }));

test.each([
  ["203.0.113.7", "203.0.113.7"],
  ["203.0.113.7:51234", "203.0.113.7"],
  ["::ffff:203.0.113.7", "::ffff:203.0.113.7"],
  ["0:0:0:0:0:ffff:cb00:7107", "0:0:0:0:0:ffff:cb00:7107"],
  ["64:ff9b::cb00:7107", "64:ff9b::cb00:7107"],
  ["::1", "::1"],
  ["2001:db8:5:7:a:b:c:d", "2001:db8:5::"],
  ["2001:db8:5:8::1", "2001:db8:5::"],
  ["2001:db8:5::1", "2001:db8:5::"],
  ["[2001:db8:5:7::1]:51234", "2001:db8:5::"],
  ["2001:db8:0:7:a:b:c:d", "2001:db8::"],
  ["2001:db8::1", "2001:db8::"],
])("%s is counted as %s: nobody has a network's addresses or ports to guess from", (address, counted) => {
  const request = new IncomingMessage(new Socket());
  // With one trusted proxy `at(-1)` takes the last entry, never the first, which a client could
  // have written itself. Of 2001:db8:0:7:a:b:c:d three groups stay, and the trailing zero goes:
  // 2001:db8::.
  request.headers["x-forwarded-for"] = `198.51.100.1, ${address}`;
  expect(addressOf(request)).toBe(counted);
});

test("a proxy of which the settings do not know is told once", () => {
  const told = vi.spyOn(console, "warn").mockReturnValue(undefined);
  const request = new IncomingMessage(new Socket());
  const ask = (header: string | undefined, trustedProxies: number | undefined) => {
    Object.assign(request.headers, { "x-forwarded-for": header });
    Object.assign(settings, { trustedProxies });
    addressOf(request);
    return told.mock.calls.length;
  };
  // The quiet cases come first, because once told, the warning stays silent for good and the count
  // could prove nothing.
  expect([ask(undefined, undefined), ask("203.0.113.7", 0), ask("203.0.113.7", 1)]).toEqual([0, 0, 0]);
  expect([ask("203.0.113.7", undefined), ask("203.0.113.7", undefined)]).toEqual([1, 1]);
});

test("without a proxy's word it is the address that the connection comes from", () => {
  const socket = Object.defineProperty(new Socket(), "remoteAddress", { value: "2001:db8:5:7::1" });
  expect(addressOf(new IncomingMessage(socket))).toBe("2001:db8:5::");
});
