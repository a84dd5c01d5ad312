import type { Browser, Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import "korvessa-collections/collections";
import { getCollection } from "korvessa-platform/collection/registry";
import { testFolder, testStore } from "korvessa-platform/store/testing";
import { freePort, openBrowser, startSite, type Site } from "korvessa-platform/web/testing";

let site: Site;
let browser: Browser;
let member: Page;
let speaker: Page;

const idOf = (name: RegExp): string => getCollection("meetings").findOne({ name })?._id ?? "";

async function signIn(email: string): Promise<Page> {
  const context = await browser.newContext({ viewport: { width: 1200, height: 800 } });
  const page = await context.newPage();
  await page.goto(`${site.address}/login`);
  await page.locator("input[type=email], input[name=email]").fill(email);
  await page.locator("input[type=password]").fill("harbour lights");
  await page.keyboard.press("Enter");
  await page.waitForURL(/\/$/);
  return page;
}

beforeAll(async () => {
  const dataFolder = testFolder();
  [site, browser] = await Promise.all([
    freePort().then((port) => startSite({ port, dataFolder })),
    openBrowser(),
  ]);
  testStore({ folder: dataFolder });
  [member, speaker] = await Promise.all([signIn("maya@example.com"), signIn("tomas@example.com")]);
});

afterAll(async () => {
  await browser?.close();
  await site?.stop();
});

test("at its start a session shows its film in the place of the countdown, and in the theatre if one likes", async () => {
  const _id = idOf(/^Premiere/);
  await member.goto(`${site.address}/meetings/${_id}`);
  await member.getByRole("timer").waitFor();
  getCollection("meetings").table.update({ _id }, { $set: { startsAt: new Date(Date.now() + 3000) } });
  const film = member.locator("video");
  await film.waitFor();
  expect(await member.getByRole("timer").count()).toBe(0);
  const width = async () => (await film.boundingBox())?.width;
  const usual = await width();
  await member.getByRole("button", { name: "Theatre mode" }).click();
  await member.getByRole("button", { name: "Leave theatre mode" }).waitFor();
  expect(await width()).toBe(1200);
  await member.keyboard.press("Escape");
  await member.getByRole("button", { name: "Theatre mode", exact: true }).waitFor();
  expect(await width()).toBe(usual);
});

test("a member finds at once what a speaker adds to the session", async () => {
  const path = `${site.address}/meetings/${idOf(/^Film/)}`;
  await Promise.all([member.goto(path), speaker.goto(path)]);
  await speaker.getByText("Manage", { exact: true }).click();
  await speaker.getByRole("button", { name: "Add a file" }).click();
  await speaker.getByLabel(/address of a file/).fill("https://example.com/slides.pdf");
  await speaker.getByRole("textbox", { name: "Name" }).fill("Slides");
  await speaker.getByRole("button", { name: "Save" }).click();
  await speaker.getByText("File saved").waitFor();
  await member.getByText("Slides", { exact: true }).waitFor();
});
