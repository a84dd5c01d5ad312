/*
 * Fills in the trial form as somebody with a keyboard or a mouse would, and compares the form's
 * values, which the page prints as JSON. All tests share one browser page, which is loaded again
 * before each of them. Because lists open and filter with a delay, `press` waits after every key
 * until the page has come to rest.
 */
import { servePage } from "korvessa-ui/trial/serve-page";
import { openBrowser } from "korvessa-platform/web/testing";
import type { Browser, Page } from "playwright-core";
import { afterAll, beforeAll, beforeEach, expect, test, vi } from "vitest";

let site: Awaited<ReturnType<typeof servePage>>;
let browser: Browser;
let page: Page;
/**
 * Never emptied between tests: the last test expects it to be empty and so answers for errors in
 * the earlier ones as well.
 */
const problems: string[] = [];

beforeAll(async () => {
  site = await servePage("korvessa-ui/trial/forms/page.tsx");
  browser = await openBrowser();
  page = await browser.newPage({ viewport: { width: 700, height: 900 } });
  page.on("pageerror", ({ message }) => problems.push(message));
});

beforeEach(async () => {
  await page.goto(site.address);
  // The last of what the component kit brings.
  await page.waitForSelector("[aria-label='More actions']");
});

afterAll(async () => {
  await browser?.close();
  site.close();
});

/**
 * Fields without a value are missing from the JSON. If nothing is printed at all, parsing throws,
 * which inside `vi.waitFor` leads to another attempt.
 */
const values = async (): Promise<unknown> => JSON.parse((await page.textContent("#values")) ?? "");

/**
 * Waits until the page has been drawn some times without a change: lists open and filter as fast as the machine lets
 * them.
 */
const settle = (): Promise<void> =>
  page.evaluate(
    () =>
      new Promise<void>((resolve) => {
        // Counts frames in a row without a change. Any change sets it back to 0, so a list that
        // still moves after seven quiet frames costs ten more.
        let calm = 0;
        const observer = new MutationObserver(() => (calm = 0));
        observer.observe(document, { subtree: true, childList: true, attributes: true });
        const look = (): void => {
          if (++calm < 10) return void requestAnimationFrame(look);
          // An observer that stayed would go on counting for every earlier call, as this runs
          // after each key.
          observer.disconnect();
          resolve();
        };
        requestAnimationFrame(look);
      }),
  );

/** Presses keys by their names, and types what is none. */
async function press(...keys: readonly string[]): Promise<void> {
  for (const key of keys) {
    // Everything that begins with a capital counts as a key, so text has to begin otherwise: "
    // Hello" is typed because of its blanks.
    if (/^[A-Z]/.test(key)) await page.keyboard.press(key);
    else await page.keyboard.type(key);
    await settle();
  }
}

/** Sends the form with its first field alone: that takes the writer to the next one. */
async function sendUnfinished(): Promise<void> {
  // Changing a field also makes the form dirty, on which its Save button depends.
  await page.fill("[name='all.text']", "Ada");
  await page.click("text=Save");
  await page.waitForSelector("[name='all.area']:focus");
}

test("a refused form takes the writer to the first field that is wrong, and keeps what they have typed", async () => {
  await sendUnfinished();
  expect(await page.getByLabel("Longer text").getAttribute("aria-invalid")).toBe("true");
  // Four fields are required. The text has been filled in, so the longer text, the colour and "Yes
  // or no" are left.
  expect(await page.locator(".field.error .input-message").allTextContents()).toEqual(
    Array(3).fill("Required"),
  );
  expect(await values()).toMatchObject({ text: "Ada" });
});

test("every field can be filled in with the keyboard", async () => {
  await sendUnfinished();
  // The second Tab passes the password and reaches the number, where Control+a lets 45 replace the
  // initial 12.
  await press("more", "Tab", "Tab", "Control+a", "45");
  await press("Tab", "gre", "Enter");
  await press("Tab", "ArrowDown", "Enter");
  await press("Tab", "open", "ArrowDown", "Enter");
  await press("Tab", "Tab", "https://a.example/b");
  // Space ticks the checkbox but turns the switch off, since that one starts switched on.
  await press("Tab", "Space", "Tab", "Space");
  await press("Tab", "Space", "Tab", "Space");
  await press("Tab", "ArrowRight", "Tab", "ArrowRight", "ArrowRight");
  await page.getByLabel("Icon").focus();
  // The length is typed without a unit and expected as "12px". In the code, "you" is typed without
  // blanks and expected with two, because a new line takes over the indentation of the one before.
  await press("home", "Enter", "Tab", "12", "Tab", "Tab", "<b>", "Enter", "  Hello", "Enter", "you");
  await press("Tab", "Space", "Tab", "Space", "Tab", "Tab", "Tab", "Enter");
  // The menu moves the focus to its first entry, and Enter only counts once it is there.
  await page.waitForSelector(".popover-actions_list a:focus");
  await press("Enter");
  // The list is exhaustive: a field that was passed without input, like the password, must not
  // turn up with a value.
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
    code: "<b>\n  Hello\n  you",
    answers: ["walk", "ride"],
    action: "Do it twice",
  });
});

test("a list leaves the field in sight in which one types, also beside a phone's keyboard", async () => {
  // About as much room as a phone leaves when its keyboard is open.
  await page.setViewportSize({ width: 320, height: 300 });
  const field = page.getByLabel("Icon", { exact: true });
  await field.evaluate((input) => input.scrollIntoView({ block: "center" }));
  await field.click();
  await settle();
  const [typed, list] = [await field.boundingBox(), await page.locator(".ant-select-dropdown").boundingBox()];
  // Put back before the checks, so that a failing one does not leave the small window to the tests
  // that follow.
  await page.setViewportSize({ width: 700, height: 900 });
  if (!typed || !list) throw new Error("One of them is not to be seen.");
  expect(list.height).toBeGreaterThan(64);
  // The list has to lie wholly below the field or wholly above it. For a field from 130 to 170, it
  // must start at 170 or later, or end by 130.
  expect(list.y >= typed.y + typed.height || list.y + list.height <= typed.y).toBe(true);
});

test("what cannot be undone is done after asking", async () => {
  await page.click("[aria-label='More actions']");
  await page.click("text=Delete");
  await page.waitForSelector("text=Are you sure you want to delete this?");
  // Until the question is answered, the action must not have reached the form.
  expect(await values()).not.toHaveProperty("action");
  await page.getByRole("button", { name: "OK" }).click();
  await vi.waitFor(async () => expect(await values()).toMatchObject({ action: "Delete" }));
});

test("a select that finds nothing offers to make it, and one that only starts something keeps no choice", async () => {
  await page.getByRole("combobox", { name: "Room" }).fill("Attic");
  await settle();
  await page.getByText('Click here to create "Attic"').click();
  await vi.waitFor(async () => expect(await values()).toMatchObject({ room: "Attic" }));
  await page.getByRole("combobox", { name: "Message" }).click();
  await settle();
  await page.getByTitle("Thank you for coming").click();
  await vi.waitFor(async () =>
    expect(await values()).toMatchObject({ template: "thanks: Thank you for coming" }),
  );
  // The placeholder is back although a template was picked: the choice went into the form, and the
  // select kept none.
  await page.getByText("Begin with a template").waitFor();
  expect(problems).toEqual([]);
});
