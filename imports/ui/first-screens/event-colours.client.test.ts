/*
 * Checks which text colours toStyle gives for bright and dark primary colours and for font colours
 * that do or do not stand out from their ground.
 */
import { expect, test } from "vitest";
import { toStyle } from "imports/ui/first-screens/event-colours";

const DARK = "#1c2530";
const LIGHT = "#ffffff";

// Each row holds a title, the primary, background and font colours in that order, and then the
// expected --on-primary and --ink.
test.each([
  ["a usual choice stays", ["#0b5a6b", "#f6f4ef", "#224433"], [LIGHT, "#224433"]],
  ["a bright colour gets dark text", ["#ffe600", "#ffffff", "#222222"], [DARK, "#222222"]],
  ["light text on a light ground is replaced", ["#0b5a6b", "#ffffff", "#eeeeee"], [LIGHT, DARK]],
  ["dark text on a dark ground is replaced", ["#0b5a6b", "#101820", "#222222"], [LIGHT, LIGHT]],
])("%s", (_case, [primary = "", backgroundColor = "", fontColor = ""], [onPrimary, ink]) => {
  expect(toStyle({ primary, backgroundColor, fontColor })).toMatchObject({
    "--on-primary": onPrimary,
    "--ink": ink,
  });
});
