/*
 * Checks the colours that lookOf derives for the whole page and colorsOn for a widget with a
 * ground of its own, mostly by measuring contrast instead of naming shades. The last test follows
 * these colours through onOwnGround into a sheet.
 */
import { buttonTextColor, linkColor, lookOf, onOwnGround, colorsOn } from "korvessa-styles/styles/look";
import type { Rule } from "korvessa-styles/styles/style-module";
import { rulesOf, sheetOf, styleContextFor } from "korvessa-styles/styles/testing";
import gameActivities from "korvessa-styles/styles/widgets/game-activities";
import { THEMES } from "korvessa-utilities/constants/themes";
import { getContrast } from "korvessa-vendor/polished";
import { expect, test } from "vitest";

// 4.5 is the contrast that WCAG AA asks of normal text.
test.each(Object.values(THEMES))("in %s every text can be read on its ground", (theme) => {
  const { ground, raised, field, accent, onAccent, ...texts } = lookOf(styleContextFor(undefined, { theme }));
  for (const name of ["ink", "link", "danger", "success", "warning"] as const)
    expect(getContrast(texts[name], ground), name).toBeGreaterThanOrEqual(4.5);
  expect(getContrast(onAccent, accent)).toBeGreaterThanOrEqual(4.5);
  for (const around of [raised, field]) expect(getContrast(texts.ink, around)).toBeGreaterThanOrEqual(4.5);
  // The placeholder is ink mixed at 78% into the page's ground, but it is read on the lighter
  // field, so it is measured there.
  expect(getContrast(texts.placeholder, field)).toBeGreaterThanOrEqual(4.5);
});

test.each(Object.values(THEMES))("in %s the game's points can be seen on their badge", (theme) => {
  const badge = rulesOf(sheetOf(gameActivities, { theme }))[".item .points span"] ?? "";
  // The name must follow the start or a semicolon, or "color" would also match the end of
  // "background-color".
  const colorOf = (name: string) => new RegExp(`(?:^|;)${name}:([^;]+)`).exec(badge)?.[1] ?? "";
  expect(getContrast(colorOf("color"), colorOf("background-color"))).toBeGreaterThan(2);
});

test("the theme's black on its yellow buttons can be read, and stays", () => {
  // #000000, not the #1d1f23 of ON_ACCENT, shows that the theme's colour was returned as it is.
  expect(buttonTextColor(styleContextFor(undefined, { theme: THEMES.BLUE_ROCK }))).toBe("#000000");
});

test("what people have chosen stays, and a translucent page lies on the theme's", () => {
  const community = {
    buttonColor: "#eeeeee",
    linkFontColor: "#ffdd00",
    backgroundColor: "rgba(0, 0, 0, 0.5)",
    portraitShape: "0",
  };
  // lookOf takes a chosen link colour from userSettings only, while buttonTextColor and linkColor
  // also look at the inherited ones.
  const context = styleContextFor(undefined, { community });
  // The page's own sheet is made of what the community has set.
  const look = lookOf({ ...context, userSettings: community });
  // Half black over white leaves 127 in each channel, which is 7f.
  expect([look.onAccent, look.link, look.ground]).toEqual(["#eeeeee", "#ffdd00", "#7f7f7f"]);
  expect(look.portrait).toBe("0");
  expect([buttonTextColor(context), linkColor(context)]).toEqual(["#eeeeee", "#ffdd00"]);
});

test.each(["#1d2848", "#ffffff", "#7b1f3a"])(
  "on a ground of its own, %s, a widget's links and signals can be read",
  (ground) => {
    const context = styleContextFor(undefined, { own: { backgroundColor: ground } });
    // The ring is taken out because its value is a whole outline, not a colour that can be
    // measured.
    const {
      "--ground": _,
      "--focus": _ring,
      "--raised": raised,
      "--field": field,
      ...texts
    } = colorsOn(context);
    expect(Object.keys(texts)).toEqual(["--ink", "--link", "--success", "--warning", "--danger"]);
    // A missing colour is compared as the ground itself, contrast 1, and so fails.
    for (const color of Object.values(texts))
      expect(getContrast(color ?? ground, ground)).toBeGreaterThanOrEqual(4.5);
    for (const around of [raised, field])
      expect(getContrast(texts["--ink"] ?? ground, around ?? "")).toBeGreaterThanOrEqual(4.5);
    expect(colorsOn(styleContextFor(undefined))).toEqual({});
  },
);

test("a widget takes its colours from a ground that people have set for it, where that is seen", () => {
  const context = styleContextFor(undefined, { own: { backgroundColor: "#14213d" } });
  const ground = { backgroundColor: "#14213d" };
  const colorsOf = (section: Rule) =>
    JSON.stringify(onOwnGround({ section }, context)).includes('"--ground":"#14213d"');
  // The ground is found directly, in a single extended rule, and in lists at any depth.
  expect([ground, { extend: ground }, { extend: [{ extend: ground }] }].map(colorsOf)).toEqual([
    true,
    true,
    true,
  ]);
  // No colours are added without a ground, under a background that covers the extended one, or
  // when only an inner box has it.
  expect([{}, { extend: ground, background: "#fff" }, { "& .box": ground }].map(colorsOf)).toEqual([
    false,
    false,
    false,
  ]);
});
