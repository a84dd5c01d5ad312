import { expect, test } from "vitest";
import { ACCOUNT_MENU, visitExampleEvent } from "imports/startup/client/testing/example-event";

const { address, browser } = await visitExampleEvent();

const page = await (await browser.newContext({ viewport: { width: 390, height: 800 } })).newPage();

const box = page.getByRole("searchbox", { name: "Search messages" });
const text = page.getByRole("textbox", { name: "Write a message" });
const back = page.getByRole("link", { name: "Back to all conversations" });
const goBack = page.getByRole("button", { name: "Go back" });
const conversation = page.getByRole("link", { name: /before lunch/ });
const answered = page.getByRole("link", { name: /See you at noon/ });

async function enterInbox(email: string): Promise<void> {
  await page.getByLabel("E-mail").fill(email);
  await page.getByLabel("Password").fill("harbour lights");
  await page.getByRole("button", { name: "Sign in" }).click();
  await page.getByRole("link", { name: "Inbox" }).first().click();
}

test("on a phone one goes from conversation to conversation, and finds the search and what was typed again", async () => {
  await page.goto(`${address}/login`);
  await enterInbox("maya@example.com");
  await page.getByRole("button", { name: "New message" }).click();
  await page.getByRole("heading", { name: "New message" }).waitFor();
  await back.click();
  await box.fill("no such words");
  await box.press("Enter");
  await page.getByText("Nothing found.").waitFor();
  await box.fill("drains");
  await box.press("Enter");
  await conversation.click();
  await text.fill("For Tomás alone");
  await goBack.click();
  await expect.poll(() => box.inputValue()).toBe("drains");
  await conversation.click();
  await expect.poll(() => text.inputValue()).toBe("For Tomás alone");
});

test("whoever signs in next in the same window finds the last answer, and nothing of what was typed", async () => {
  await text.fill("See you at noon");
  await text.press("Enter");
  await page.getByRole("log").getByText("See you at noon").waitFor();
  await text.fill("Not sent");
  // There the way out is beside the page.
  await page.setViewportSize({ width: 1200, height: 800 });
  await page.locator(ACCOUNT_MENU).click();
  await page.getByText("Sign Out").click();
  await page.getByText("Yes, log me out").click();
  await enterInbox("tomas@example.com");
  await answered.click();
  expect(await box.inputValue()).toBe("");
  expect(await text.inputValue()).toBe("");

  // With his first message the conversation goes.
  await page.getByRole("log").getByRole("button", { name: "More" }).first().click();
  await page.getByRole("log").getByRole("button", { name: "Delete" }).first().click();
  await page.getByRole("dialog").getByRole("button", { name: "Delete" }).click();
  await page.getByText("Choose a conversation").waitFor();
  expect(await answered.count()).toBe(0);
});

test("on a phone one way leads back from a discussion, and one from a new one", async () => {
  const toAll = page.getByRole("button", { name: "All discussions" });
  const begin = page.getByRole("button", { name: "New discussion" });
  await page.setViewportSize({ width: 390, height: 800 });
  await page.goto(`${address}/discussions`);
  await page.locator(".index_item").first().click();
  await goBack.waitFor();
  expect(await begin.count()).toBe(0);
  expect(await toAll.count()).toBe(0);
  await goBack.click();
  await begin.click();
  await toAll.click();
  await begin.waitFor();
  expect(await goBack.count()).toBe(0);
});

test("whoever comes back from a discussion on a phone stands where they were among the others", async () => {
  await page.setViewportSize({ width: 390, height: 300 });
  await page.goto(`${address}/discussions`);
  const last = page.locator(".index_item").last();
  await last.waitFor();
  const place = () => page.evaluate(() => window.scrollY);
  await page.evaluate(() => window.scrollTo(0, 150));
  await expect.poll(place).toBe(150);
  await last.evaluate((item: HTMLElement) => item.click());
  await goBack.waitFor();
  expect(await place()).toBe(0);
  await goBack.click();
  await expect.poll(place).toBe(150);
});
