/*
 * Feeds tiny hand-made pictures of two or four pixels to `needsDarkGround`.
 */
import { needsDarkGround } from "korvessa-ui/util/light-picture";
import { expect, test } from "vitest";

/**
 * Red, green, blue and opacity. `NOTHING` is black but fully transparent, so it adds nothing to
 * the dark share; `ORANGE` counts as neither light nor dark.
 */
const [NOTHING, WHITE, NAVY, ORANGE] = [
  [0, 0, 0, 0],
  [255, 255, 255, 255],
  [20, 30, 70, 255],
  [240, 130, 60, 255],
];

test.each([
  ["white letters", [NOTHING, WHITE, NOTHING, WHITE], true],
  ["white letters beside a sign in colour", [NOTHING, WHITE, WHITE, ORANGE], true],
  ["dark letters", [NOTHING, NAVY, NOTHING, NAVY], false],
  ["dark letters with white in them", [NOTHING, NAVY, WHITE, WHITE], false],
  ["a sign in colour", [NOTHING, ORANGE, ORANGE, NOTHING], false],
  ["white on a ground of its own", [ORANGE, WHITE, WHITE, ORANGE], false],
  ["nothing", [NOTHING, NOTHING], false],
])("a logo of %s", (_, pixels, expected) => {
  expect(needsDarkGround(pixels.flat())).toBe(expected);
});
