/*
 * Plays the phone app in a real browser against a running server, and checks each step in the
 * page, the store or the push service. The tests are one story told in order: they share a page, a
 * site and a data folder, and each goes on from the session that the one before has left. What the
 * page does reaches the server, which writes to the folder, and the tests read that same store
 * through `getCollection`. As this takes a moment, most expectations poll instead of looking once.
 */
import { writeFileSync } from "node:fs";
import { join } from "node:path";
import { startPhone } from "imports/startup/phone/testing/phone";
import { APP, startPushService } from "korvessa-communication/server/services/testing/push-service";
import "korvessa-collections/collections";
import { createLoginToken } from "korvessa-platform/accounts/login-tokens";
import { getCollection } from "korvessa-platform/collection/registry";
import { PlainClient } from "korvessa-platform/protocol/testing/plain-client";
import { randomId } from "korvessa-platform/random";
import { testFolder, testStore } from "korvessa-platform/store/testing";
import { freePort, openBrowser, type Site, startSite } from "korvessa-platform/web/testing";
import { formatAuthorizedUrl } from "korvessa-utilities/lib/accounts/authenticated-url";
import { ownFiles } from "korvessa-utilities/lib/files/own-files";
import { forcedScope } from "korvessa-utilities/lib/scope/client-scope";
import { encryptAes } from "korvessa-vendor/crypto";
import { jwtHelper as jwt } from "korvessa-vendor/jsonwebtoken";
import { type Browser, devices, type Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";

const { communityId } = forcedScope;
const SESSION = "Premiere: the floating garden";
const PLAYER = "the phone";
/**
 * The server gets this as `jwtSecret`, so a token that a test signs with it counts as one from the
 * organisers.
 */
const SHARED = "what the organisers' own site signs with";
const CODE_KEY = "only the server reads codes";

/** A black picture. */
const draw = async (size: Readonly<{ width: number; height: number }>): Promise<Buffer> => {
  // Needs the shared `page`, so it can be called only once the first test has opened it.
  const address = await page.evaluate(
    (given) => Object.assign(document.createElement("canvas"), given).toDataURL("image/png"),
    size,
  );
  // A data URL reads `data:image/png;base64,` and then the bytes, so the part after the comma is
  // the picture.
  return Buffer.from(address.split(",")[1] ?? "", "base64");
};

const dataFolder = testFolder();
const settings = join(dataFolder, "settings.json");
let push: Awaited<ReturnType<typeof startPushService>>;
let phone: Awaited<ReturnType<typeof startPhone>>;
let port: number;
let site: Site;
let browser: Browser;
let page: Page;

beforeAll(async () => {
  // The port is fixed before anything starts, because the settings, the written app and the later
  // restart of the server must all agree on addresses.
  [push, port, browser] = await Promise.all([startPushService(), freePort(), openBrowser()]);
  // As for real, no event answers at the address to which the app connects.
  const own = { domainStrategy: {}, addresses: { pushService: push.address } };
  const given = { jwtSecret: SHARED, loginQrCodeSecret: CODE_KEY, public: own };
  // Has to be written before the site and the phone start, since both are given this path.
  writeFileSync(settings, JSON.stringify(given));
  site = await startSite({ port, dataFolder, settings });
  testStore({ folder: dataFolder });
  phone = await startPhone({ event: "harbour", port, settings, dataFolder, push: APP, playerId: PLAYER });
});
// The question marks matter when `beforeAll` fails halfway: what did start is still stopped.
afterAll(async () => {
  await browser?.close();
  await site?.stop();
  phone?.stop();
  push?.stop();
});

const profileOf = (firstName: string) => getCollection("people-profiles").findOne({ firstName });
/**
 * Tokens and audiences go by user, not by profile: the profile's `personId` leads to the person,
 * who holds the `userId`.
 */
const userOf = (firstName: string): string =>
  getCollection("people").findOne(profileOf(firstName)?.personId)?.userId ?? "";
const session = () => getCollection("meetings").findOne({ name: SESSION });

/** An administrator has the members' phones tell them of something. */
async function announce(customUrl: string): Promise<void> {
  const campaignTemplateId = getCollection("communication-campaigns").insert({
    communityId,
    name: "Doors",
    status: "template",
    modalities: ["push"],
    contentLayoutId: randomId(),
    longFormContent: { subject: "Doors", content: "<mj-text>The doors are open</mj-text>" },
    shortFormContent: { content: "The doors are open" },
    notificationData: { type: "user-route", route: { type: "CUSTOM_URL", customUrl } },
  });
  const client = await PlainClient.open(site.address);
  // Grace signs in by a token made straight in the store, so no password or page is needed.
  await client.call("login", { resume: createLoginToken(userOf("Grace")).token });
  const audience = { campaignTemplateId, userIds: [userOf("Maya")], communityId };
  // A refusal comes back as an `error` within the answer, and would go unnoticed without this
  // check.
  expect(await client.call("communication/createCampaignFromTemplate", audience)).not.toHaveProperty("error");
  client.close();
}

test("the app starts on a phone, and a message leads its member to a page", async () => {
  // Later tests go on with this page and its session, so none of them can run without this one.
  page = await (await browser.newContext(devices["iPhone 14"])).newPage();
  await page.goto(`${phone.address}/login`);
  await page.getByLabel("E-mail").fill("maya@example.com");
  await page.getByLabel("Password").fill("harbour lights");
  await page.getByRole("button", { name: "Sign in" }).click();
  await page.waitForURL(`${phone.address}/`);
  await expect.poll(() => profileOf("Maya")?.playerIds).toEqual([PLAYER]);
  await expect
    .poll(() => getCollection("people-devices").findOne({ playerId: PLAYER }))
    .toMatchObject({ communityId, deviceType: "iOS" });
  await expect.poll(() => page.evaluate(() => globalThis.phone?.colors.length)).toBeGreaterThan(0);

  await announce(`/meetings/${session()?._id}`);
  // What others have written to her may come before it.
  const announced = () => push.messages.find(({ contents }) => contents.en === "The doors are open");
  await expect.poll(announced).toMatchObject({ include_player_ids: [PLAYER], data: { scope: forcedScope } });
  // The push service here only collects messages, so the test hands the data to the phone itself,
  // as if the member had tapped the message.
  await page.evaluate((data) => globalThis.phone?.openMessage(data), announced()?.data ?? {});
  await page.getByRole("heading", { name: SESSION }).last().waitFor();
  // The campaign names a bare path, and the app must open it at its own address, not at the
  // server's.
  expect(new URL(page.url()).origin).toBe(phone.address);
});

test("a stored session is registered too, and her picture goes to the server, no larger than it is shown", async () => {
  const profile = profileOf("Maya");
  // Without emptying the list, the value from the first test would satisfy the poll below at once.
  getCollection("people-profiles").table.update({ _id: profile?._id }, { $set: { playerIds: [] } });
  await page.goto(`${phone.address}/account-settings`);
  await expect.poll(() => profileOf("Maya")?.playerIds).toEqual([PLAYER]);
  const choose = async (buffer: Buffer): Promise<void> => {
    // The wait begins before the click and is awaited after it; otherwise the chooser could open
    // unheard.
    const chooser = page.waitForEvent("filechooser");
    await page.getByRole("button", { name: "Upload photo" }).click();
    await (await chooser).setFiles({ name: "me.png", mimeType: "image/png", buffer });
  };
  // Name and type claim a PNG, but the bytes are none, so the refusal must come from reading the
  // content.
  await choose(Buffer.from("no picture"));
  await page.getByText("me.png cannot be read as a picture").waitFor();
  await choose(await draw({ width: 2400, height: 1200 }));
  await expect.poll(() => ownFiles.findOne({})).toMatchObject({ filename: "me.png", mimetype: "image/png" });
  await page.getByRole("button", { name: "Replace" }).waitFor();
  // `naturalWidth` is the width of the file, not of its place on the page: 800 for a picture
  // chosen at 2400 shows that it was made smaller.
  const widthShown = () =>
    page.getByAltText("me.png").evaluate((image: HTMLImageElement) => image.naturalWidth);
  await expect.poll(widthShown).toBe(800);
});

test("what a member does without a connection outlives a new start of the app, and is done once", async () => {
  const isKept = () => page.evaluate(() => globalThis.configStore?.getItem("hasInitialData"));
  // The app must have stored its first data before the server goes, or it would have nothing to
  // start from below.
  await expect.poll(isKept).toBe(true);
  const before = session()?.membershipsCount ?? 0;
  // A locator looks anew at each use, so this one still works after the page has been loaded
  // again.
  const card = page.getByRole("listitem").filter({ hasText: SESSION }).last();

  await site.stop();
  // Still loads with the site stopped, because the phone's files come from a server of their own.
  await page.goto(`${phone.address}/meetings`);
  await card.getByRole("button", { name: /^Join/ }).click();
  await card.getByText("Joined").waitFor();
  // The page already says "Joined" while the store has the old number: the change waits on the
  // phone.
  expect(session()?.membershipsCount).toBe(before);

  site = await startSite({ port, dataFolder, settings });
  // The browser itself never lost its network, so it has to be told by hand that the connection is
  // back.
  await page.evaluate(() => dispatchEvent(new Event("online")));
  await expect.poll(() => session()?.membershipsCount).toBe(before + 1);
  await page.reload();
  await card.getByText("Joined").waitFor();
  // Had 5 joined before, this must be 6 after the reload as well; a change sent twice could make
  // it 7.
  expect(session()?.membershipsCount).toBe(before + 1);
});

test("a link of the organisers' own site opens in the app, and signs in whom it names", async () => {
  const token = jwt.sign({ email: "tomas@example.com" }, SHARED, { expiresIn: 600 });
  // The link names the server's address, yet the page must end on the same path at the phone's.
  const link = `http://harbour.localhost:${port}/speakers?jwt=${token}`;
  await page.evaluate((url) => globalThis.phone?.followLink(url), link);
  await page.getByRole("button", { name: "Go on" }).click();
  await page.waitForURL(`${phone.address}/speakers`);
  await expect.poll(() => profileOf("Tomás")?.playerIds).toEqual([PLAYER]);
});

test("an exhibitor's phone signs in by the code that their computer shows, and scans a badge", async () => {
  // A new context has its own storage, so this phone starts signed out and leaves the session of
  // `page` alone.
  const device = await (await browser.newContext(devices["iPhone 14"])).newPage();
  // Shows the code again until the call answers true, as the scanner may not be open yet.
  const scan = (text: string) =>
    expect.poll(() => device.evaluate((code) => globalThis.phone?.showCode(code), text)).toBe(true);
  const link = formatAuthorizedUrl(`http://harbour.localhost:${port}`, createLoginToken(userOf("Tomás")));
  await device.goto(`${phone.address}/login`);
  await device.getByText("Scan QR Code").click();
  await scan(encryptAes(link, CODE_KEY));
  const session = () => device.evaluate(() => localStorage.getItem("korvessa.session"));
  await expect.poll(session).toContain(userOf("Tomás"));
  await device.goto(`${phone.address}/leads`);
  await device.getByRole("link", { name: "Scan" }).click();
  // A badge holds the bare user id, whereas the code for signing in is an encrypted link.
  await scan(userOf("Maya"));
  await device.getByText("Scanned by Tomás Herrera").first().waitFor();
});

test("who goes to another event finds it in the app, and is signed in there", async () => {
  await page.goto(`${phone.address}/events`);
  await page.getByRole("link", { name: /Harbour Online Day/ }).click();
  await page.getByText("One year after: what the quay has taught us").first().waitFor();
  const other = getCollection("communities").findOne({ name: "Harbour Online Day" })?._id;
  const standing = () =>
    page.evaluate(() => {
      // The store may not exist yet while the page loads; the poll then sees undefined values and
      // tries again.
      const { auth } = globalThis.reduxStore?.getState() ?? {};
      return [auth?.get("communityId"), auth?.get("loggedIn")];
    });
  await expect.poll(standing).toEqual([other, true]);
  expect(page.url()).toBe(`${phone.address}/`);
});
