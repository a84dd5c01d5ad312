/*
 * Opens the styles page with various addresses and asks the browser for computed colours, sizes
 * and scroll positions, so the sheets are judged by their effect. All tests share one browser page
 * and load it afresh, but the size of its window stays as the last test left it. Thrown errors and
 * console errors are gathered in one list, which the theme test empties at its start and checks at
 * its end.
 */
import { openBrowser } from "korvessa-platform/web/testing";
import { servePage } from "korvessa-ui/trial/serve-page";
import type { ServedPage } from "korvessa-ui/trial/serve-page";
import type { Browser, Page } from "playwright-core";
import { afterAll, beforeAll, expect, test, vi } from "vitest";

const problems: string[] = [];
let served: ServedPage;
let browser: Browser;
let page: Page;

beforeAll(async () => {
  vi.stubEnv("NODE_ENV", "production");
  served = await servePage("korvessa-ui/trial/styles/page.tsx");
  browser = await openBrowser();
  page = await browser.newPage({ viewport: { width: 1100, height: 900 } });
  page.on("pageerror", ({ message }) => problems.push(message));
  page.on("console", (line) => line.type() === "error" && problems.push(line.text()));
});

afterAll(async () => {
  await browser?.close();
  served?.close();
});

/**
 * Waits for the first element that matches. The browser answers with resolved values, which is why
 * colours are expected as rgb() and sizes in pixels.
 */
const look = (selector: string, property: string): Promise<string> =>
  page
    .locator(selector)
    .first()
    .evaluate((element, name) => getComputedStyle(element).getPropertyValue(name), property);

// Where the accent is too light to be read on the ground, texts have a darker shade of it.
test.each([
  ["GREENCON", "rgb(255, 255, 255)", "rgb(68, 68, 68)", "rgb(228, 162, 19)", "rgb(134, 95, 11)"],
  ["BIG_BUSINESS", "rgb(255, 255, 255)", "rgb(68, 68, 68)", "rgb(228, 162, 19)", "rgb(134, 95, 11)"],
  ["BLUE_ROCK", "rgb(29, 40, 72)", "rgb(255, 255, 255)", "rgb(241, 216, 125)", "rgb(241, 216, 125)"],
  ["FUTURE_TECH", "rgb(45, 39, 45)", "rgb(255, 255, 255)", "rgb(105, 194, 0)", "rgb(105, 194, 0)"],
])("%s dresses widgets and the component kit", async (theme, ground, text, accent, readable) => {
  // The list outlives a single theme, and the errors of one must not fail the next.
  problems.length = 0;
  await page.goto(`${served.address}/?theme=${theme}`);
  // Notice and popover are drawn apart from the hero, so both have to be there before their looks
  // are compared.
  await page.waitForSelector(".ant-notification-notice");
  await page.waitForSelector(".ant-popover-container");
  const looks = {
    ".group-layout": { "background-color": ground, color: text },
    ".ant-notification-notice": { "background-color": ground },
    ".ant-notification-notice-title": { color: text },
    ".ant-popover-container": { "background-color": ground },
    ".ant-popover-content": { color: text },
    ".ant-tabs-tab-active .ant-tabs-tab-btn": { color: readable },
    ".ant-tabs-ink-bar": { "background-color": accent },
    "[data-m=action]": { "background-color": accent },
    ".m-outline": { color: text },
    ".flexcard": { color: text },
  };
  // Each look is tried again until it fits or time runs out, as a colour may still be changing.
  // The selector stands in the comparison only so that a failure names it.
  for (const [selector, properties] of Object.entries(looks))
    for (const [property, value] of Object.entries(properties))
      await vi.waitFor(async () =>
        expect([selector, await look(selector, property)]).toEqual([selector, value]),
      );
  expect(problems).toEqual([]);
});

test("a hero gives way when its page becomes narrower", async () => {
  await page.setViewportSize({ width: 1100, height: 900 });
  await page.goto(`${served.address}/?theme=BIG_BUSINESS`);
  const hero = async () => [
    await look("[data-m=title]", "font-size"),
    await look("[data-m=headline]", "font-size"),
  ];
  await vi.waitFor(async () => expect(await hero()).toEqual(["54px", "26px"]));
  await page.setViewportSize({ width: 900, height: 900 });
  // Both sizes shrink by the same share: 54 and 26 times 0.8 here, and times two thirds at a width
  // of 400.
  await vi.waitFor(async () => expect(await hero()).toEqual(["43.2px", "20.8px"]));
  await page.setViewportSize({ width: 400, height: 900 });
  await vi.waitFor(async () => expect(await hero()).toEqual(["36px", "17.3333px"]));
});

const showText = async (theme: string, text: string, ground = ""): Promise<void> => {
  // The parameters are encoded, so markup with quotes, "&" or "#" arrives whole.
  await page.goto(`${served.address}/?${new URLSearchParams({ theme, text, ground })}`);
  await page.waitForSelector(".stored-text", { timeout: 10_000 });
};

const LINK = 'href="https://elsewhere.example"';
/**
 * Reaches from -999 to 2001 in both directions, beyond each edge of the window wherever the small
 * drawing stands.
 */
const DRAWING = 'x="-999" y="-999" width="3000" height="3000"';

test.each([
  ["a place of its own", `<a ${LINK} style="position:fixed;inset:0;z-index:99">Hello</a>`],
  ["a name of the page's own", `<a ${LINK} class="ant-modal-wrap">Hello</a>`],
  ["a drawing", `<svg width="1" height="1" overflow="visible"><a ${LINK}><rect ${DRAWING}/></a></svg>`],
  ["an open dialog", `<dialog open><a ${LINK}><img width="1000" height="800" alt="Hello"></a></dialog>`],
])("nobody covers the page around their text with %s", async (_, text) => {
  await showText("BIG_BUSINESS", text);
  // The click waits until the button itself would receive it. If anything lies over the button,
  // the 5 seconds run out and the test fails.
  await page.getByRole("button", { name: "Beside the text" }).click({ timeout: 5000 });
});

test("what is wider than a phone can be scrolled to within its text", async () => {
  await page.setViewportSize({ width: 390, height: 800 });
  // 99 letters without a place to break, wider than the 390 pixels of the window.
  const wide = "unbreakable".repeat(9);
  await showText("GREENCON", `<table><tr><td>${wide}</td><td>5</td></tr></table><pre>${wide} 5</pre>`);
  const scrolls = await page
    .locator(".stored-text")
    .first()
    .evaluate((text) => {
      // As in a message, no widget's sheet is there.
      text.setAttribute("class", "stored-text");
      return [...text.children].map((part) => {
        // The browser cuts 9999 down to the farthest possible position, which is 0 for a part that
        // cannot scroll. The part must also be no wider than the text, or it would stick out
        // instead of scrolling within.
        part.scrollLeft = 9999;
        return part.scrollLeft > 0 && part.clientWidth <= text.clientWidth;
      });
    });
  expect(scrolls).toEqual([true, true]);
});

test("nobody pushes away what others have written with a message as high as a tower", async () => {
  await showText("BIG_BUSINESS", '<svg width="1" height="99999"></svg>');
  const height = await page
    .locator(".stored-text")
    .first()
    .evaluate((text) => {
      // Puts the text where a message would have it. Reading the height right after makes the
      // browser apply the new class first.
      text.parentElement?.classList.add("message_body");
      return text.clientHeight;
    });
  expect(height).toBeLessThan(2000);
});

const [BLACK, GREY, WHITE] = ["rgb(0, 0, 0)", "rgb(68, 68, 68)", "rgb(255, 255, 255)"];

// The expected colours are for the words Black, White and Marked, first on the theme's own ground
// and then on the given one. #1d2848 is the ground of BLUE_ROCK, so the second case has a dark and
// a light ground in reverse order. On the dark one black turns white, while the word on yellow is
// black.
test.each([
  ["GREENCON", "#1d2848", [BLACK, GREY, GREY], [WHITE, WHITE, BLACK]],
  ["BLUE_ROCK", "#ffffff", [WHITE, WHITE, BLACK], [BLACK, GREY, GREY]],
])("%s shows colours that a text brings along where they can be read", async (theme, ground, plain, own) => {
  const text =
    '<i style="color:#000">Black</i> <i style="color:white">White</i> <i style="background:yellow">Marked</i>';
  await showText(theme, text, ground);
  const colors = (): Promise<string[][]> =>
    page
      .locator(".stored-text")
      .evaluateAll((texts) =>
        texts.map((shown) => [...shown.querySelectorAll("i")].map((part) => getComputedStyle(part).color)),
      );
  expect(await colors()).toEqual([plain, own]);
});
