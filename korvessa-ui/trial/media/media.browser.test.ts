/*
 * Tries the players and the place map in a real browser without reaching outside services.
 * Requests to other hosts are answered here, with small scripts for two services and empty pages
 * for the rest. The tests share one page, opened once, and check what it shows or what the scripts
 * were told.
 */
import { openBrowser } from "korvessa-platform/web/testing";
import { servePage } from "korvessa-ui/trial/serve-page";
import type { Browser, Page } from "playwright-core";
import { afterAll, beforeAll, expect, test, vi } from "vitest";

let site: Awaited<ReturnType<typeof servePage>>;
let browser: Browser;
let page: Page;

/** Stand for the scripts of the outside services, and note what they are told. */
const SCRIPTS: readonly [address: RegExp, script: string][] = [
  [
    /ustream-embedapi/,
    `told = []; UstreamEmbed = (frame) => ({
      callMethod: (...command) => told.push(command),
      addListener: (name) => told.push(["listens", name, frame.src]),
    })`,
  ],
  [
    /js\.boxcast\.com/,
    `boxcast = (selector) => ({
      loadChannel: (id) => { document.querySelector(selector).textContent = "Channel " + id },
      unload() {},
    })`,
  ],
];

beforeAll(async () => {
  // Set before servePage runs, so the page is served under this value and not under that of the
  // test run.
  vi.stubEnv("NODE_ENV", "production");
  site = await servePage("korvessa-ui/trial/media/page.tsx");
  browser = await openBrowser();
  page = await browser.newPage();
  await page.route(/^https?:\/\/(?!127\.0\.0\.1)/, (route) => {
    const script = SCRIPTS.find(([address]) => address.test(route.request().url()))?.[1];
    return route.fulfill({ contentType: script ? "text/javascript" : "text/html", body: script ?? "" });
  });
  await page.goto(site.address);
  // The page records its videos before it renders, so a slide with a video shows that it is ready.
  await page.waitForSelector(".slick-slide video");
});

afterAll(async () => {
  await browser?.close();
  site.close();
});

// The tone lasts 180 seconds, so its middle is 01:30. The click lands in the centre of the bar,
// and 01:29 is accepted because the time is shown in whole seconds.
test("a click in the middle of a sound's bar goes to its middle", async () => {
  const time = () => page.textContent(".g-audio-player_duration");
  await vi.waitFor(async () => expect(await time()).toBe("00:00/03:00"));
  await page.click(".g-audio-player_bar");
  await vi.waitFor(async () => expect(await time()).toMatch(/^01:(29|30)\/03:00$/));
});

test("a sound that cannot be fetched says so, and plays when it is there again", async () => {
  const player = page.locator("#lost");
  await player.getByText("This sound can’t be played here.").waitFor();
  // From here on the missing address answers with a file from disk. Pressing Play then has to
  // fetch the sound anew, which shows in its length of seven seconds.
  await page.route("**/lost.wav", (route) => route.fulfill({ path: "public/example-event/bells.wav" }));
  await player.getByRole("button", { name: "Play" }).click();
  await player.getByText("/00:07").waitFor();
});

test("whoever goes on to the next video pauses the one that is left", async () => {
  const isPaused = () => page.$eval(".slick-slide video", (video: HTMLVideoElement) => video.paused);
  expect(await page.isDisabled(".slick-prev")).toBe(true);
  await page.$eval(".slick-slide video", (video: HTMLVideoElement) => {
    // The recording lasts about a second, and a video that reaches its end counts as paused.
    // Looping it makes sure that the pause seen later comes from moving on. Muted videos may start
    // without a user's gesture.
    Object.assign(video, { loop: true, muted: true });
    return video.play();
  });
  await vi.waitFor(async () => expect(await isPaused()).toBe(false));
  await page.click(".slick-next");
  // There are two videos, so one step reaches the last and disables the button. The pause is then
  // checked on the first slide.
  await vi.waitFor(async () => expect(await page.isDisabled(".slick-next")).toBe(true));
  await vi.waitFor(async () => expect(await isPaused()).toBe(true));
});

test("each service's videos are played by its own player", async () => {
  const source = (id: string) => page.getAttribute(`#${id} iframe`, "src");
  expect([await source("ibm"), await source("castr"), await source("other")]).toEqual([
    "https://video.ibm.com/embed/123",
    "https://player.castr.com/live_abc",
    "https://iframe.dacast.com/live/abc",
  ]);
  // The id is the last part of the path in the page's address, without its query "?a=1".
  await vi.waitFor(async () => expect(await page.textContent("#boxcast")).toBe("Channel harbour-abc"));
  await vi.waitFor(async () =>
    expect(await page.evaluate("globalThis.told")).toEqual(
      expect.arrayContaining([["listens", "playing", "https://video.ibm.com/embed/123"]]),
    ),
  );
});

test("without a key for the map service a place is told in words", async () => {
  expect(await page.textContent("#map")).toBe("Harbour House");
});
