/*
 * Drives the map page in a real browser: it draws one shape for each of three places, drags a
 * corner, then reloads in a smaller window and compares positions. The page prints its stored
 * shapes as JSON, and the helpers read that text to learn when a step has taken effect. The steps
 * form one long test, because each builds on the shapes left by the one before.
 */
import { openBrowser } from "korvessa-platform/web/testing";
import { servePage } from "korvessa-ui/trial/serve-page";
import type { Browser, Page } from "playwright-core";
import { afterAll, beforeAll, expect, test, vi } from "vitest";

let site: Awaited<ReturnType<typeof servePage>>;
let browser: Browser;
let page: Page;
/**
 * Gathers uncaught errors of the page through the whole run; the test ends by expecting none.
 */
const problems: string[] = [];

beforeAll(async () => {
  site = await servePage("korvessa-ui/trial/maps/page.tsx");
  browser = await openBrowser();
  page = await browser.newPage({ viewport: { width: 1100, height: 900 } });
  // Attached before the page is opened, so that errors during loading are gathered too.
  page.on("pageerror", ({ message }) => problems.push(message));
  await page.goto(site.address);
  await page.waitForSelector(".leaflet-pm-icon-rectangle");
});

afterAll(async () => {
  // The browser is still undefined if serving the page or starting the browser failed, hence the
  // optional call.
  await browser?.close();
  site.close();
});

type Shape = Readonly<{ type: string; locationId: string; coordinates: readonly (readonly number[])[] }>;

/**
 * Reads what the page has rendered, not its storage. An element without text gives "", on which
 * JSON.parse throws.
 */
const shapes = async (): Promise<Shape[]> => JSON.parse((await page.textContent("#features")) ?? "");

/** Where something lies on the picture of the map, as parts of its width and height. */
const placeOnPicture = (selector: string): Promise<number[]> =>
  page.evaluate((shape) => {
    const [picture, drawn] = [".leaflet-image-layer", shape].map((one) =>
      document.querySelector(one)?.getBoundingClientRect(),
    );
    if (!picture || !drawn) throw new Error(`There is no ${shape}`);
    // Fractions stay the same when the map is scaled. With a picture at x 50 and 1000 wide, a
    // shape at x 250 and 200 wide gives 0.2 for its left edge and 0.2 for its width.
    return [
      (drawn.x - picture.x) / picture.width,
      (drawn.y - picture.y) / picture.height,
      drawn.width / picture.width,
    ];
  }, selector);

/** Draws with clicks at these places of the map, until the shape is stored. */
async function draw(place: string, tool: string, ...points: readonly (readonly [number, number])[]) {
  // Counted before drawing, since the end waits for one more. The place must not have a shape yet:
  // the page replaces a place's old shape, so the count would stay the same and the wait would
  // fail.
  const { length } = await shapes();
  await page.click(`text=${place}`);
  await page.click(`.leaflet-pm-icon-${tool}`);
  const map = await page.locator(".leaflet-map").boundingBox();
  for (const [x, y] of points) {
    // Points count from the map's top left corner, while the mouse needs window coordinates. The
    // pointer travels in four steps, so the map receives moves as well as clicks.
    await page.mouse.move((map?.x ?? 0) + x, (map?.y ?? 0) + y, { steps: 4 });
    await page.mouse.down();
    await page.mouse.up();
  }
  await vi.waitFor(async () => expect(await shapes()).toHaveLength(length + 1));
}

test("places are drawn, reshaped, and lie on the same rooms in a window of another size", async () => {
  await draw("Hall", "rectangle", [300, 150], [450, 260]);
  await draw("Desk", "marker", [600, 300]);
  // The fourth click repeats the first point to close the polygon, which is why three coordinates
  // are expected below.
  await draw("Garden", "polygon", [500, 350], [620, 350], [560, 450], [500, 350]);
  expect((await shapes()).map(({ type, coordinates }) => [type, coordinates.length])).toEqual([
    ["Rectangle", 4],
    ["Point", 1],
    ["Polygon", 3],
  ]);
  expect(await page.locator(".leaflet-pm-icon-rectangle").count()).toBe(0);

  await page.click("text=Hall");
  const before = await shapes();
  const corner = await page.locator(".marker-icon").first().boundingBox();
  if (!corner) throw new Error("No corner to drag");
  // Grips the handle at its centre. The drag then ends 60 pixels left of and 40 below the handle's
  // old top left corner.
  await page.mouse.move(corner.x + corner.width / 2, corner.y + corner.height / 2);
  await page.mouse.down();
  await page.mouse.move(corner.x - 60, corner.y + 40, { steps: 5 });
  await page.mouse.up();
  await vi.waitFor(async () => expect(await shapes()).not.toEqual(before));

  const drawn = await placeOnPicture(".m-rectangle");
  await page.setViewportSize({ width: 420, height: 700 });
  await page.reload();
  await page.waitForSelector(".m-polygon");
  // The map may still fit itself into the window.
  await vi.waitFor(async () => {
    const found = await placeOnPicture(".m-rectangle");
    // One digit of precision allows a difference below 0.05, enough for rounding in the small
    // window. A missing number becomes NaN, which is close to nothing and fails.
    for (const [index, part] of found.entries()) expect(part).toBeCloseTo(drawn[index] ?? NaN, 1);
  });
  // Names are shown as they are written, not read as HTML.
  await page.goto(`${site.address}/?view`);
  await page.hover(".m-polygon");
  await vi.waitFor(async () =>
    expect(await page.textContent(".leaflet-map_tooltip", { timeout: 1000 })).toBe("Garden <b>2</b>"),
  );
  // Black lines without a ground are seen on a dark page too, and stay black.
  const paper = await page.locator(".leaflet-image-layer").evaluate((picture) => {
    const { backgroundColor, colorScheme } = getComputedStyle(picture);
    return [backgroundColor, colorScheme];
  });
  expect(paper).toEqual(["rgb(255, 255, 255)", "light"]);
  expect(problems).toEqual([]);
});
