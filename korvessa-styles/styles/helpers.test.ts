/*
 * Checks the small functions that sheets build their values with. Contexts come from
 * styleContextFor, given a theme, the community's settings, what stands around a widget, or the
 * widget's own settings. Other helpers get plain text instead, and the results are compared with
 * CSS values. The case on sums replaces console.warn while it runs.
 */
import { child, boxShadow, overrideStyleSettings } from "korvessa-styles/styles/mixins";
import { margin, padding, width } from "korvessa-styles/styles/style-settings-helpers";
import { styleContextFor } from "korvessa-styles/styles/testing";
import type { Surroundings } from "korvessa-styles/styles/testing";
import { calc, color, url } from "korvessa-styles/styles/utils";
import {
  darkenLighten,
  rgbaToHex,
  shouldDarken,
  smartColor,
  whenOpaqueDarkenOrOpacify,
} from "korvessa-styles/styles/utils/helpers";
import gameInstructions from "korvessa-styles/styles/widgets/game-instructions";
import { isDark } from "korvessa-utilities/common/color";
import { expect, test, vi } from "vitest";

// A background counts by what is seen through it: black at 0.1 over white comes to about 229 of
// 255 in each channel, still light, so the text is #444. In the row with "?", a chosen colour has
// to come back although its background cannot be parsed.
test.each<[what: string, given: Surroundings, seen: string]>([
  ["dark on white", {}, "#444"],
  ["light on a dark theme", { theme: "BLUE_ROCK" }, "#ffffff"],
  ["light on the dark group around it", { around: { backgroundColor: "#000000" } }, "#ffffff"],
  [
    "what people have chosen, on whatever it stands",
    { own: { fontColor: "#eee", backgroundColor: "#fff" } },
    "#eee",
  ],
  [
    "what people have chosen, though nobody can read the background",
    { own: { fontColor: "#123", backgroundColor: "?" } },
    "#123",
  ],
  ["what they have chosen for the community", { community: { fontColor: "#abc" } }, "#abc"],
  [
    "a dark shade of the community's light colour on white",
    { themeChanges: { colors: { fontColor: "#ffffff" } } },
    "#404040",
  ],
  ["dark where white shines through", { own: { backgroundColor: "rgba(0,0,0,0.1)" } }, "#444"],
  [
    "dark where all up to the white page is transparent",
    { own: { backgroundColor: "transparent" }, around: { backgroundColor: "transparent" } },
    "#444",
  ],
])("a text is %s", (_what, given, seen) => {
  expect(smartColor(styleContextFor(undefined, given))).toBe(seen);
});

test("a light colour for all texts gives way where a widget's type brings a light ground along", () => {
  const community = { fontColor: "#eef1f5" };
  const seen = (given: Surroundings) =>
    smartColor(styleContextFor(gameInstructions, { community, ...given }));
  // Any dark shade passes here. Once the widget has a dark ground of its own, the community's
  // colour has to come back unchanged.
  expect(isDark(seen({}))).toBe(true);
  expect(seen({ own: { backgroundColor: "#14181f" } })).toBe("#eef1f5");
  expect(seen({ own: { fontColor: "#dddddd" } })).toBe("#dddddd");
});

test("settings are written by sides, sheets get their values by these helpers", () => {
  expect(margin("0", "auto")).toEqual({
    marginTop: "0",
    marginRight: "auto",
    marginBottom: "0",
    marginLeft: "auto",
  });
  expect(padding("1px", "2px", "3px", "4px")).toMatchObject({ paddingBottom: "3px", paddingLeft: "4px" });
  expect(width("none")).toEqual({ contentMaxWidth: "none", contentWidth: "100%", widgetWidth: "100%" });
  expect(child(".header .headerCta > a", {})).toEqual({ '& [data-m="header"] [data-m="headerCta"] > a': {} });
  expect(boxShadow("#000", "0", "0", "0", "1")).toEqual({ boxShadow: "#000 0px 0px 0px 1px inset" });
  // The space after \22 ends the escape; without it CSS would read the b of b.png as one more hex
  // digit.
  expect([url(""), url('a"b.png')]).toEqual(["", 'url("a\\22 b.png")']);
  // Half of 255 is 127.5, rounded up to 128, which is 80 in hex.
  expect(rgbaToHex("rgba(255, 0, 0, 0.5)")).toBe("#ff000080");
  // The limit lies between the grays 155 and 156.
  expect(["#9b9b9b", "#9c9c9c"].map(shouldDarken)).toEqual([false, true]);
  expect(darkenLighten("#ffffff")).toBe("#f2f2f2");
  expect(() => color(undefined)).toThrow("no value and no inherited value");
});

test("a sum over a setting counts in pixels, also where the setting does not", () => {
  const warn = vi.spyOn(console, "warn").mockReturnValue();
  // Pixels add up at once, 14 + 2 = 16, but em and pixels can only be summed by the browser, so
  // calc() stays. Factors keep the unit: 54px / 1.5 = 36px. The arrow function keeps map's index
  // out of calc's second parameter, the fallback.
  expect(["14px + 2", "1.5em - 2", "2em * 0.5", "54px / 1.5"].map((text) => calc(text))).toEqual([
    "16px",
    "calc(1.5em - 2px)",
    "1em",
    "36px",
  ]);
  // Has to come before the next sums, since the spy counts calls from its creation on.
  expect(warn).not.toHaveBeenCalled();
  expect([calc(`${undefined} + 2`, "10px"), calc(`${undefined} + 2`)]).toEqual([
    "12px",
    "calc(undefined + 2)",
  ]);
  expect(warn).toHaveBeenCalledOnce();
  warn.mockRestore();
});

test("a colour is set off from the nearest background; other values take the place of settings where these are", () => {
  const context = styleContextFor(undefined, { around: { backgroundColor: "#fff", buttonColor: "#ffffff" } });
  // White darkened by 0.2 leaves 255 × 0.8 = 204, which is cc.
  expect(whenOpaqueDarkenOrOpacify(context, "buttonColor", 0.2, 0.2)).toBe("#ccc");
  const translucent = styleContextFor(undefined, { own: { backgroundColor: "rgba(0,0,0,0.5)" } });
  expect(whenOpaqueDarkenOrOpacify(translucent, "buttonColor", 0.2, 0.2)).toBe("#ccc");
  const { settings, userSettings, theme } = overrideStyleSettings(context, {
    fontSize: "9px",
    maxWidth: "1px",
  });
  // Overrides reach settings alone: they do not pass for a choice of people's, and the theme keeps
  // its 14px.
  expect([settings.fontSize, settings.maxWidth, userSettings, theme.fontSize]).toEqual([
    "9px",
    "1px",
    {},
    "14px",
  ]);
});
