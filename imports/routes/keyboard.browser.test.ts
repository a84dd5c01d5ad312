/*
 * Drives a browser through the example event and checks where the focus stands after each step.
 * Most tests share one signed-in page and begin with a goto of their own, so none of them depends
 * on where the one before stopped; the sign-up test opens a context for a new visitor. Many checks
 * are waits: focused.and(x).waitFor() ends as soon as the element with the focus is x, and fails
 * by running out of time.
 */
import { expect, test } from "vitest";
import { signIn, visitExampleEvent } from "imports/startup/client/testing/example-event";

const { address, browser } = await visitExampleEvent();
/**
 * Reduced motion asks the pages to do without animations, which could otherwise delay what the
 * tests wait for.
 */
const context = await browser.newContext({ viewport: { width: 1280, height: 800 }, reducedMotion: "reduce" });
const page = await context.newPage();
await signIn(page, address, "maya@example.com");

/**
 * Playwright resolves a locator anew with each use, so this one follows the focus wherever it
 * goes.
 */
const focused = page.locator(":focus");

// Each row names a case, its path, the button to press, and the role and name of what must then
// have the focus.
test.each([
  ["filters", "/people", "Filter and sort", "group", "Filter and sort"],
  ["a card's menu", "/people", "More options", "link", "View profile"],
  ["a form", "/discussions", "New discussion", "textbox", "Subject"],
  ["a place on the map", "/maps", "Great Hall", "dialog", "Great Hall"],
] as const)("Enter leads into %s, and Escape back to the button", async (_what, path, opener, role, name) => {
  await page.goto(address + path);
  const button = page.getByRole("button", { name: opener }).first();
  await button.press("Enter");
  await focused.and(page.getByRole(role, { name })).waitFor();
  await page.keyboard.press("Escape");
  await focused.and(button).waitFor();
});

test("a dialog that was opened from a menu gives the focus back to the menu's button", async () => {
  await page.goto(`${address}/discussions`);
  await page.getByRole("link", { name: /Does anybody want to share/ }).press("Enter");
  const more = page.getByRole("button", { name: "More", exact: true });
  await more.press("Enter");
  await page.getByRole("button", { name: "Delete" }).press("Enter");
  await focused.and(page.getByRole("dialog").getByRole("button")).waitFor();
  // Escape must not delete anything, since a later test opens the same discussion. The focus
  // belongs on the menu's button, not on "Delete", which opened the dialog.
  await page.keyboard.press("Escape");
  await focused.and(more).waitFor();
});

test("the button for a link leads from the toolbar into its address, and Enter back into the text", async () => {
  await page.goto(`${address}/account-settings`);
  await page.getByRole("button", { name: "Link", exact: true }).first().press("Enter");
  // Tied to the focus, so filling it succeeds only if the panel has put the focus into the address
  // field by itself.
  const field = focused.and(page.getByRole("textbox", { name: "Address" }));
  await field.fill("example.org");
  await field.press("Enter");
  await focused.and(page.locator("[contenteditable=true]")).waitFor();
  expect(await page.getByRole("link", { name: "example.org" }).first().getAttribute("href")).toBe(
    "https://example.org",
  );
});

test("Tab passes through a rich text both ways, and indents it only for those who write there", async () => {
  await page.goto(`${address}/account-settings`);
  const text = page.getByRole("textbox", { name: "About me" });
  const links = page.getByRole("combobox", { name: "Links" });
  const stored = await text.innerText();
  await page.getByRole("button", { name: "Horizontal line" }).first().press("Tab");
  // Each key goes to the element that must have the focus by then, so a wrong stop runs out of
  // time. The way leads from the line button through the text to the links, and back again.
  await focused.and(text).press("Tab");
  await focused.and(links).press("Shift+Tab");
  await focused.and(text).press("Shift+Tab");
  await focused.and(page.getByRole("button", { name: "Horizontal line" }).first()).press("Tab");
  expect(await text.innerText()).toBe(stored);
  // So far only Tab has reached the text, and it has stayed as it was. After Home the same key
  // indents: "abc" would become "abc" with two spaces before it.
  await text.press("Home");
  await text.press("Tab");
  await expect.poll(() => text.innerText()).toBe(`  ${stored}`);
  await text.press("Shift+Tab");
});

test("whoever follows a card goes on in the page to which it leads", async () => {
  await page.goto(`${address}/people`);
  await page.getByRole("link", { name: /Samuel Adeyemi/ }).press("Enter");
  await page.getByRole("heading", { name: "Samuel Adeyemi", level: 1 }).waitFor();
  // The focus must not stay behind with the card's link; the main part of the new page has to take
  // it.
  await focused.and(page.getByRole("main")).waitFor();
});

test("whoever opens a discussion goes on in it, and reaches its author", async () => {
  await page.goto(`${address}/discussions`);
  await page.getByRole("link", { name: /Does anybody want to share/ }).press("Enter");
  await focused.and(page.getByRole("region", { name: "Open discussion" })).waitFor();
  // A single Tab has to reach the author, so no other stop may come before that link in the
  // region.
  await page.keyboard.press("Tab");
  await focused.and(page.getByRole("link", { name: "Maya Lindqvist" })).press("Enter");
  await page.waitForURL(/people/);
});

test("whoever turns to the agenda's calendar goes on there, and back among the days", async () => {
  await page.goto(`${address}/meetings`);
  const agenda = focused.and(page.getByRole("group", { name: "Agenda" }));
  await page.getByRole("button", { name: "Change to calendar view" }).press("Enter");
  // By default waitFor asks for a visible element, which for Playwright needs a box with some
  // size. Here it is enough that the focused group is in the document.
  await agenda.waitFor({ state: "attached" });
  const back = page.getByRole("button", { name: "Tile View" });
  await back.waitFor();
  await page.keyboard.press("Tab");
  await focused.and(back).press("Enter");
  await agenda.waitFor({ state: "attached" });
});

test("the steps of a private meeting hand the focus on, and back", async () => {
  await page.goto(`${address}/meetings/private`);
  const people = page.getByRole("combobox", { name: "Select Recipients" });
  await people.fill("Samuel");
  await page.locator(".ant-select-item-option", { hasText: "Samuel" }).click();
  const add = page.getByRole("button", { name: "Add Recipients" });
  await add.press("Enter");
  await focused.filter({ hasText: "Available time slots" }).waitFor();
  await page.getByRole("button", { name: "Back", exact: true }).press("Enter");
  // Going back has to leave the focus on the button that led away, so that Enter goes forward a
  // second time.
  await focused.and(add).press("Enter");
  const time = page.getByRole("button", { name: /^\d\d:\d\d / }).first();
  await time.press("Enter");
  await page.getByRole("button", { name: "Continue" }).press("Enter");
  await focused.and(page.getByRole("form", { name: "Details" })).waitFor();
});

/** Safari gives a pressed button no focus: the nearest element around it that can have it does, or the whole page. */
function pressAsSafari(): void {
  // evaluate runs this inside the page, so it can use nothing from outside its own body. The
  // listener is gone with the next goto and must be added again after it.
  addEventListener("mousedown", (event) => {
    const button = event.target instanceof Element && event.target.closest("button:not([tabindex])");
    if (!button || event.defaultPrevented) return;
    // Keeps the browser from focusing the button, while the click still follows. The listener sits
    // on the window, so handlers further in come first, and a press they have prevented is left
    // alone.
    event.preventDefault();
    button.closest<HTMLElement>("[tabindex]")?.focus({ preventScroll: true });
  });
}

test("in Safari, too, the button that opens the filters closes them", async () => {
  await page.goto(`${address}/people`);
  await page.evaluate(pressAsSafari);
  const button = page.getByRole("button", { name: "Filter and sort" });
  const filters = page.getByRole("group", { name: "Filter and sort" });
  await button.click();
  await filters.waitFor();
  // A group that closed as soon as the press took the focus away would be opened again by the
  // click that follows.
  await button.click();
  await filters.waitFor({ state: "hidden" });
});

test("in Safari, too, the button in a link's panel puts the link into the text", async () => {
  await page.goto(`${address}/account-settings`);
  await page.evaluate(pressAsSafari);
  await page.getByRole("button", { name: "Link", exact: true }).first().click();
  await page.getByRole("textbox", { name: "Address" }).fill("example.net");
  // The press takes the focus out of the address field, and the panel has to stay until the click
  // has arrived.
  await page.getByRole("button", { name: "Apply" }).click();
  await page.getByRole("link", { name: "example.net" }).waitFor();
});

test("a new member signs up and registers by keyboard, and goes on in the event's home page", async () => {
  // A new context shares no session with the member who is signed in above.
  const visitor = await (await browser.newContext({ reducedMotion: "reduce" })).newPage();
  const at = visitor.locator(":focus");
  await visitor.goto(`${address}/sign-up`);
  await visitor.getByLabel("First name").fill("Kay");
  // An earlier try may have signed her up.
  for (const text of ["Board", `kay${Date.now()}@example.com`, "harbour lights"]) {
    // Types without looking for the fields, so the three texts must stand in the order in which
    // Tab reaches them after the first name.
    await visitor.keyboard.press("Tab");
    await visitor.keyboard.type(text);
  }
  await visitor.keyboard.press("Enter");
  await visitor.getByRole("textbox", { name: "About me" }).focus();
  await visitor.keyboard.type("I write.");
  // Ends the writing, so that the next Tab leaves the text instead of indenting it.
  await visitor.keyboard.press("Escape");
  await visitor.keyboard.press("Tab");
  await at.and(visitor.getByRole("combobox", { name: "Links" })).waitFor();
  await visitor.getByRole("button", { name: "Go on" }).press("Enter");
  await at.and(visitor.getByRole("main", { name: "Home" })).waitFor();
});
