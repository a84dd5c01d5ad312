/*
 * Starts a real web server over a store with a handful of events and asks it for pages as
 * browsers, crawlers and messengers do. Importing event-page registers what it adds to each page,
 * so no test calls it directly. The documents are inserted once and shared by all tests. The last
 * test changes the logo and adds a banner, so it has to stay behind those that expect the first
 * picture.
 */
import { mkdirSync, writeFileSync } from "node:fs";
import { type IncomingMessage, request } from "node:http";
import { join } from "node:path";
import { text } from "node:stream/consumers";
import "korvessa-collections/collections";
import { answerNotFound } from "imports/startup/server/error-pages";
import "imports/startup/server/event-page";
import "imports/startup/server/link-preview";
import { HOME_BUTTONS } from "korvessa-collections/templates/defaults/pages/home";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { testFolder, testStore } from "korvessa-platform/store/testing";
import { startWebServer } from "korvessa-platform/web/server";
import { afterAll, expect, test, vi } from "vitest";

// Hoisted above the imports, because modules read the settings while they load.
vi.hoisted(() => {
  const appHost = "https://events.example";
  globalThis.korvessaSettings = { public: { environment: "production", isApp: true, isTest: true, appHost } };
});

testStore();
const clientFolder = testFolder();
// The client folder holds just enough for the server to start: a manifest with one entry, and an
// empty script for the error pages.
for (const folder of [".vite", "error-pages"]) mkdirSync(join(clientFolder, folder));
writeFileSync(join(clientFolder, ".vite/manifest.json"), '{"a.ts":{"file":"assets/a.js","isEntry":true}}');
writeFileSync(join(clientFolder, "error-pages/error-page.js"), "");
// Reads error-page.js at once to render its page, so that file must have been written before.
answerNotFound(clientFolder);
/**
 * Port 0 lets the system choose a free port, which ask then reads from web.port.
 */
const web = await startWebServer({ port: 0, clientFolder });
afterAll(() => web.stop());

const startsAt = new Date("2027-05-04T09:00:00Z");
/**
 * Each event stands for one case, and its slug is also its _id and part of its name: "fair" is
 * called "The fair". The event "closed" is switched off with an address for administrators only,
 * so visitors are treated as if there were no such event.
 */
const events = [
  { slug: "dated", type: "EVENT", startsAt, description: 'Tides & "quays"', logoImageId: "logo" },
  { slug: "all", type: "ACCOUNT_CONTAINER", startsAt },
  { slug: "fair", tokenEncryptionKey: "a secret", features: ["SURVEYS"] },
  { slug: "own", domain: "www.own.example", theme: "BLUE_ROCK" },
  { slug: "moved", disabledAt: new Date(5), rerouteUrl: "https://new.example/fair" },
  { slug: "bare", disabledAt: new Date(5), rerouteUrl: "new.example" },
  { slug: "closed", disabledAt: new Date(5), rerouteAdminUrl: "https://admin.example" },
];
for (const event of events)
  getCollection("communities").table.insert({
    ...{ _id: event.slug, accountId: "account", name: `The ${event.slug}` },
    ...event,
  });
// The _id names the type of site, so a test can read from the siteId in the page which of the two
// was chosen.
for (const type of ["WEBSITE", "EVENT_APP"])
  getCollection("sites").table.insert({ _id: `fair ${type}`, communityId: "fair", type });
getCollection("images").table.insert({ _id: "logo", communityId: "dated", url: "/logo.png" });
getCollection("styleSettings").table.insert({
  ...{ _id: "style", communityId: "own", type: "Global" },
  styles: { backgroundColor: "#101c28", fontColor: "#e6edf3" },
});
getCollection("pageRoutes").table.insert({
  _id: "route",
  communityId: "fair",
  pageId: "p",
  route: "/about-us",
});

type Reply = Readonly<{ status: number | undefined; location: string | undefined; body: string }>;

/** As a proxy passes requests on. */
async function ask(host: string, path = "/", userAgent = "Mozilla/5.0 Firefox/140.0"): Promise<Reply> {
  // The first scheme in the list is the visitor's, so expected addresses begin with https although
  // this request itself goes over plain http.
  const headers = { host, "user-agent": userAgent, "x-forwarded-proto": "https,http" };
  // The connection goes to this machine while the host header names the event, so the invented
  // hosts need no name service. Redirects are not followed, which lets the tests see the 302
  // itself.
  const answer = await new Promise<IncomingMessage>((resolve, reject) => {
    request({ port: web.port, path, headers }, resolve).on("error", reject).end();
  });
  return { status: answer.statusCode, location: answer.headers.location, body: await text(answer) };
}

// The event "own" has no site, so no siteId may be found in its page.
test.each([
  ["fair.events.example", "The fair", "fair EVENT_APP"],
  ["fair-website.events.example", "The fair", "fair WEBSITE"],
  ["www.own.example", "The own", undefined],
])("the page at %s is that of its event", async (host, name, siteId) => {
  const { status, body } = await ask(host, "/people?x=1");
  expect(status).toBe(200);
  expect(body).toContain(`<title data-first>${name}</title>`);
  expect(body).toContain("window.isTest = true");
  // The event's document holds this tokenEncryptionKey; only what any visitor may read belongs in
  // the page.
  expect(body).not.toContain("a secret");
  expect(/"siteId":"([^"]+)"/.exec(body)?.[1]).toBe(siteId);
});

// For "own" the wide header is the set background #101c28 darkened by 0.1, which gives #010204,
// with a white name on it. The phone header comes from the theme alone and ignores that
// background.
test.each([
  ["fair.events.example", "--event-header:#ffffff;--event-name:#444;--event-phone-header:#444444"],
  ["www.own.example", "--event-header:#010204;--event-name:#ffffff;--event-phone-header:#0e1528"],
])("the page at %s begins with the header's own colours", async (host, colors) => {
  expect((await ask(host)).body).toContain(colors);
});

test("the page begins on the ground that people have set for their event", async () => {
  const { body } = await ask("www.own.example");
  expect(body).toContain("--event-background:#101c28;--event-text:#e6edf3;");
});

test("the first text says when an event is; the list of all events is on no day", async () => {
  expect((await ask("dated.events.example")).body).toContain("<p>May 4, 2027</p>");
  const { body } = await ask("all.events.example");
  // The heading is followed directly by the end of main, which proves that no day is written,
  // although this event has a startsAt.
  expect(body).toContain("<h1>The all</h1></main>");
});

test("who comes through a host that no event has is told so, and the operator is warned", async () => {
  const warn = vi.spyOn(console, "warn").mockReturnValue();
  for (const host of ["nobody.events.example", "closed.events.example"])
    expect(await ask(host)).toMatchObject({ status: 302, location: "/404.html" });
  expect(warn.mock.calls.join()).toContain("baseUrl is 'https://nobody.events.example'");
  // The page must answer through the same unknown host, or the browser would be redirected without
  // end.
  const { status, body } = await ask("nobody.events.example", "/404.html");
  expect([status, body.includes("does not exist")]).toEqual([404, true]);
});

// The path asked for is dropped. An address without a scheme gets two slashes in front, so that
// the browser takes it for a host and not for a path below the old one.
test.each([
  ["moved", "https://new.example/fair"],
  ["bare", "//new.example"],
])("an event that was switched off and has %s leads on", async (slug, location) => {
  expect(await ask(`${slug}.events.example`, "/people")).toMatchObject({ status: 302, location });
});

// The slash at the end of "/about-us/" does not matter, as it is removed before the path is looked
// up. An unknown path changes the status only: the page still carries its event.
test.each([
  ["/", 200],
  ["/People/nobody", 200],
  ["/organization-polls", 200],
  ["/about-us/", 200],
  ["/about-them", 404],
])("the page at %s comes with status %i", async (path, status) => {
  const answer = await ask("fair.events.example", path);
  expect([answer.status, answer.body.includes("<title data-first>The fair</title>")]).toEqual([status, true]);
});

// Where the title is absent the event was not added to the page, yet the status stays 200.
test.each([
  ["googlebot", "/", true],
  ["bingbot", "/", false],
  ["Firefox", "/cordova/x", false],
])("for %s at %s the page names its event: %s", async (browser, path, isNamed) => {
  const { status, body } = await ask("fair.events.example", path, `Mozilla/5.0 (compatible; ${browser}/2.0)`);
  expect([status, body.includes("<title data-first>")]).toEqual([200, isNamed]);
});

test.each(["WhatsApp/2.23", "TelegramBot (like TwitterBot)"])(
  "%s can show what a link to an event is about",
  async (messenger) => {
    const { body } = await ask("dated.events.example", "/meetings/one", messenger);
    // Collects all og tags in their order, so one too many fails as well as one missing. The
    // stored "/logo.png" must come out as a full address on the event's own host.
    expect(body.match(/(?<=<meta property="og:)[^>]+/g)).toEqual([
      'title" content="The dated"',
      'description" content="Tides &amp; &quot;quays&quot;"',
      'image" content="https://dated.events.example/logo.png"',
    ]);
  },
);

test("a link to an event is shown with the picture of its banner, else with a logo that every service draws", async () => {
  const communityId = "dated";
  const store = (collection: string, _id: string, fields: Fields) =>
    getCollection(collection).table.insert({ _id, communityId, ...fields });
  // Asks for the page anew each time, so the changes to the store between the calls must show at
  // once.
  const pictureNow = async () =>
    /og:image" content="([^"]*)"/.exec((await ask("dated.events.example")).body)?.[1];
  getCollection("images").table.update({ _id: "logo" }, { $set: { url: "/logo.svg" } });
  // An SVG logo is left out, and without a banner no picture remains.
  expect(await pictureNow()).toBeUndefined();
  store("images", "harbour", { url: "/harbour.jpg" });
  store("widgetConfigs", "buttons", { widgetName: HOME_BUTTONS });
  store("widgetConfigs", "banner", { widgetType: "Hero", backgroundImageId: "harbour" });
  // The banner shares a group with the home buttons; once that is stored, its background picture
  // takes the place of the logo.
  store("widgetConfigs", "group", { childrenIds: ["banner", "buttons"] });
  expect(await pictureNow()).toBe("https://dated.events.example/harbour.jpg");
});
