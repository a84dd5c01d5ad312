/*
 * Checks that on a phone upload and code paths get the server's address on arrival, and an upload
 * path loses it when sent back.
 */
import { fromServer, serverAddress, toServer } from "korvessa-platform/client/server-address";
import { expect, test, vi } from "vitest";

// Runs before the imports, so modules that read these globals while loading find them.
vi.hoisted(() => {
  globalThis.korvessaSettings = { public: { appHost: "https://app.example:8443/" } };
  Object.assign(globalThis, { cordova: {} });
});

test("a phone finds the server's files at the server, and stores them as everybody does", () => {
  const stored = JSON.stringify({
    url: "/uploads/a",
    code: "/qr-codes/b",
    text: `<img src="/uploads/a"> <a href="/agenda">/uploads/a</a>`,
  });
  const server = "https://app.example:8443";
  expect(serverAddress()).toBe(server);
  // The last /uploads/a stays: only paths right after a quotation mark are rewritten.
  expect(JSON.parse(fromServer(stored))).toEqual({
    url: `${server}/uploads/a`,
    code: `${server}/qr-codes/b`,
    text: `<img src="${server}/uploads/a"> <a href="/agenda">/uploads/a</a>`,
  });
  const chosen = JSON.stringify([{ picture: { url: "/uploads/a" } }]);
  expect(toServer(fromServer(chosen))).toBe(chosen);
});
