/*
 * Two servers on this machine take part: one plays a site elsewhere on the web, the other is the
 * application under test. The stored campaigns decide which pictures may be seen. The helper "see"
 * turns a picture's address into the one a page would show, follows the first redirect by hand and
 * reports how the second request was answered.
 */
import { once } from "node:events";
import { createServer } from "node:http";
import { TestEvent } from "korvessa-api/utils/testing/event";
import "korvessa-communication/server/campaign-images";
import type * as publicAddress from "korvessa-platform/web/public-address";
import { startTestWebServer } from "korvessa-platform/web/testing-server";
import { proxyExternalImage } from "korvessa-utilities/lib/communications";
import { afterAll, beforeEach, expect, test, vi } from "vitest";

/** Lets this machine pass for a public one. */
const network = vi.hoisted(() => ({ isOpen: true }));
vi.mock("korvessa-platform/web/public-address", async (original) => {
  const { isPublicAddress } = await original<typeof publicAddress>();
  return { isPublicAddress: (address: string) => network.isOpen || isPublicAddress(address) };
});

/**
 * The keys are whole request addresses with their query, so a plain "/logo.png" is not among them
 * and would get a 404. The circle leads back to itself and never ends in a picture.
 */
const ANSWERS: Readonly<Record<string, readonly [status: number, headers: Record<string, string>]>> = {
  "/moved.png": [302, { Location: "/logo.png?size=2&v=1" }],
  "/logo.png?size=2&v=1": [200, { "Content-Type": "image/png" }],
  "/page.png": [200, { "Content-Type": "text/html" }],
  "/circle.png": [302, { Location: "/circle.png" }],
};

const outside = createServer(({ url = "" }, response) => {
  const [status, headers] = ANSWERS[url] ?? [404, {}];
  response.writeHead(status, headers).end("picture");
}).listen(0, "127.0.0.1");
// Port 0 lets the system choose a free port, which is known only once the server listens.
await once(outside, "listening");
const address = outside.address();
const elsewhere = `http://localhost:${typeof address === "object" ? address?.port : ""}`;

const event = await TestEvent.start();
const host = await startTestWebServer();
afterAll(async () => {
  outside.close();
  await event.stop();
});

/**
 * Writes "&" as "&amp;", as HTML does, so "?size=2&v=1" can be matched only after the text has
 * been decoded.
 */
const imagesOf = (...sources: readonly string[]): string =>
  sources.map((source) => `<img alt="" src="${source.replaceAll("&", "&amp;")}">`).join("");

// Every address of the outside server is shown here, and the ftp one too. When the page, the
// circle or the ftp file is refused below, it is therefore not for want of a campaign.
event.store("communication-campaigns", {
  communityId: event.communityId,
  isSystem: false,
  longFormContent: {
    content: imagesOf(
      ...Object.keys(ANSWERS).map((path) => elsewhere + path),
      "/uploads/quay.png",
      "ftp://files.example/a.png",
    ),
  },
});
// The plain "/logo.png" is shown by another community alone, so asking for it on this host must
// fail.
event.store("communication-campaigns", {
  communityId: event.elsewhere.communityId,
  isSystem: false,
  longFormContent: { content: imagesOf(`${elsewhere}/logo.png`) },
});

/** Fetches a picture by the address that a page shows in its place. */
async function see(source: string): Promise<readonly [status: number, what: string | null]> {
  // Lends the rewriting a page's origin, and is taken away again before anything is fetched.
  vi.stubGlobal("window", { location: { origin: host } });
  const [, shown = ""] = /src="([^"]*)"/.exec(proxyExternalImage(`<img src="${source}">`) ?? "") ?? [];
  vi.unstubAllGlobals();
  const first = await fetch(shown, { redirect: "manual" });
  // The first answer may give a path without a host, so it is resolved against the server under
  // test. This redirect isn't followed either, so that a 302 can be seen as such.
  const { status, headers } = await fetch(new URL(first.headers.get("location") ?? "", host), {
    redirect: "manual",
  });
  return [status, headers.get("location") ?? headers.get("content-type")];
}

beforeEach(() => {
  network.isOpen = true;
  vi.spyOn(console, "warn").mockReturnValue(undefined);
});

test("the pictures of a campaign come through this server, whatever their address holds", async () => {
  expect(await see(`${elsewhere}/logo.png?size=2&v=1`)).toEqual([200, "image/png"]);
  expect(await see(`${elsewhere}/moved.png`)).toEqual([200, "image/png"]);
  // An upload on the site's own host is answered with a redirect to it and is not fetched by the
  // server.
  expect(await see("/uploads/quay.png")).toEqual([302, "/uploads/quay.png"]);
});

test("nothing else does: no other address, no other kind of file, nobody's own network", async () => {
  const missing = [404, expect.any(String)];
  for (const path of ["/logo.png", "/page.png", "/circle.png"])
    expect([path, await see(elsewhere + path)]).toEqual([path, missing]);
  expect(await see("ftp://files.example/a.png")).toEqual(missing);
  expect(await see("nonsense:")).toEqual(missing);
  // The same picture came through in the test before; now localhost counts as what it is.
  network.isOpen = false;
  expect(await see(`${elsewhere}/moved.png`)).toEqual(missing);
});
