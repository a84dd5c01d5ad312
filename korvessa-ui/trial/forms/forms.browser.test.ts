import { servePage } from "korvessa-ui/trial/serve-page";
import { openBrowser } from "korvessa-platform/web/testing";
import type { Browser, Page } from "playwright-core";
import { afterAll, beforeAll, expect, test, vi } from "vitest";

let site: Awaited<ReturnType<typeof servePage>>;
let browser: Browser;
let page: Page;
const problems: string[] = [];

beforeAll(async () => {
  site = await servePage("korvessa-ui/trial/forms/page.tsx");
  browser = await openBrowser();
  page = await browser.newPage({ viewport: { width: 700, height: 900 } });
  page.on("pageerror", ({ message }) => problems.push(message));
  await page.goto(site.address);
  // The last of what the component kit brings.
  await page.waitForSelector("[aria-label='More actions']");
});

afterAll(async () => {
  await browser?.close();
  site.close();
});

const values = async (): Promise<unknown> => JSON.parse((await page.textContent("#values")) ?? "");

/** Presses keys by their names, and types what is none. Lists that open or filter need a moment. */
async function press(...keys: readonly string[]): Promise<void> {
  for (const key of keys) {
    if (/^[A-Z]/.test(key)) await page.keyboard.press(key);
    else await page.keyboard.type(key);
    await page.waitForTimeout(100);
  }
}

test("a refused form takes the writer to the first field that is wrong, and keeps what he has typed", async () => {
  await page.fill("[name='all.text']", "Ada");
  await page.click("text=Save");
  await page.waitForSelector("[name='all.area']:focus");
  expect(await page.getByLabel("Longer text").getAttribute("aria-invalid")).toBe("true");
  expect(await page.locator(".field.error .input-message").allTextContents()).toEqual(
    Array(3).fill("Required"),
  );
  expect(await values()).toMatchObject({ text: "Ada" });
});

test("every field can be filled in with the keyboard", async () => {
  await press("more", "Tab", "Tab", "Control+a", "45");
  await press("Tab", "gre", "Enter");
  await press("Tab", "ArrowDown", "Enter", "Escape");
  await press("Tab", "open", "ArrowDown", "Enter");
  await press("Tab", "Tab", "https://a.example/b");
  await press("Tab", "Space", "Tab", "Space");
  await press("Tab", "Space", "Tab", "Space");
  await press("Tab", "ArrowRight", "Tab", "ArrowRight", "ArrowRight");
  await page.getByLabel("Icon").focus();
  await press("home", "Enter", "Tab", "12", "Tab", "Tab", "<b>Hello</b>");
  await press("Tab", "Space", "Tab", "Space", "Tab", "Tab", "Tab", "Enter");
  await page.waitForSelector(".popover-actions_list a:focus");
  await press("Enter");
  expect(await values()).toEqual({
    text: "Ada",
    area: "more",
    number: 45,
    select: "green",
    many: ["red"],
    font: '"Open Sans"',
    url: "https://a.example/b",
    checked: true,
    switched: false,
    boolean: true,
    other: true,
    radio: 2,
    rating: 2,
    icon: "fa-home",
    size: "12px",
    code: "<b>Hello</b>",
    answers: ["walk", "ride"],
    action: "Do it twice",
  });
});

test("what cannot be undone is done after asking", async () => {
  await page.click("[aria-label='More actions']");
  await page.click("text=Delete");
  await page.waitForSelector("text=Are you sure you want to delete this?");
  expect(await values()).toMatchObject({ action: "Do it twice" });
  await page.getByRole("button", { name: "OK" }).click();
  await vi.waitFor(async () => expect(await values()).toMatchObject({ action: "Delete" }));
  expect(problems).toEqual([]);
});
