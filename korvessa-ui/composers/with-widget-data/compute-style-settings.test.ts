/*
 * Follows the style settings of one widget from the layers they come from, through the sheets made
 * of them, to the text that the server sends and the browser reads back. The fixtures stack a
 * community's global setting on its theme and a widget's own setting on both, and `sources` hands
 * them over together. Most values occur in one layer only, so a result shows which layer it was
 * taken from. The last test puts the same setting into collections, because there the styles are
 * looked up by the widget's id.
 */
import { DocumentCollection } from "korvessa-platform/collection/collection";
import { testStore } from "korvessa-platform/store/testing";
import {
  computeJssStyles,
  computePreviewSettingsWithJss,
  computeStylesSettings,
  getStyleSettingsByTypes,
} from "korvessa-ui/composers/with-widget-data/compute-style-settings";
import { buildCssStylesForSSR } from "korvessa-ui/composers/with-widget-data/get-css-styles-builder";
import {
  getSSRClassNames,
  getSSRJssStyles,
  getSSRStyleSettingByType,
} from "korvessa-ui/composers/with-widget-data/helpers";
import { computeStyleFromWidgetData } from "korvessa-utilities/common/styles";
import type { StyleSetting } from "korvessa-utilities/common/styles";
import { expect, test, vi } from "vitest";

const setting = (_id: string, type: string, more: Partial<StyleSetting> = {}): StyleSetting => ({
  _id,
  type,
  communityId: "event",
  updatedAt: new Date(1),
  ...more,
});
/**
 * Sets two colours and changes one colour of the theme. `linkFontColor` is not set anywhere here,
 * yet comes out as "#0000aa", since it follows the theme's secondary colour.
 */
const globalStyleSetting = setting("all", "Global", {
  styles: { fontColor: "#123456", buttonColor: "#654321" },
  mobileStyles: {},
  theme: { colors: { secondary: "#0000aa" } },
});
const community = { _id: "event", theme: "GREENCON", getGlobalStyleSetting: () => globalStyleSetting };
const widgetConfig = { _id: "hero", widgetType: "Hero" };
/**
 * The heading has one size for phones and another for elsewhere, while the background is set only
 * elsewhere; this shows whether the two sets are kept apart.
 */
const styleSetting = setting("own", "HeroWidget", {
  styles: { headingFontSize: "50px", backgroundColor: "transparent" },
  mobileStyles: { headingFontSize: "40px" },
});
const sources = { styleSetting, widgetConfig, community };

test("a widget's context holds what people have set over the changed theme; phones have values of their own", () => {
  // For `headingFontSize` the widget's "40px" for phones wins over the inherited "27px" and the
  // default "48px"; its "50px" plays no part.
  const context = getStyleSettingsByTypes({ ...sources, isMobile: true });
  expect(context).toMatchObject({
    theme: { colors: { secondary: "#0000aa", primary: "#69c200" } },
    // A community that has set nothing for phones looks there as it does elsewhere.
    settings: { headingFontSize: "40px", fontColor: "#123456", paddingTop: "60px", linkFontColor: "#0000aa" },
    userSettings: { headingFontSize: "40px" },
    inheritedSettings: { backgroundColor: "#ffffff", headingFontSize: "27px" },
    userInheritedSettings: { fontColor: "#123456", buttonColor: "#654321" },
    defaultSettings: { headingFontSize: "48px" },
  });
  expect(context.userSettings).not.toHaveProperty("backgroundColor");
  // With `onlyUser` neither the theme nor the defaults may fill anything in, so exactly the two
  // colours that were set come back.
  expect(computeStylesSettings({ styleSetting: globalStyleSetting, community }, { onlyUser: true })).toEqual(
    globalStyleSetting.styles,
  );
});

test.each([
  ["is dark where people have made its pages dark", "#14181f", "#14181f"],
  ["is the theme's own on pages of another light shade", "#f6f4ef", "#ffffff"],
])("what widgets take for the page's ground %s", (_what, backgroundColor, ground) => {
  // The first colour is dark and becomes the ground itself; the second is light, and the ground
  // stays "#ffffff".
  const pages = setting("all", "Global", { styles: { backgroundColor } });
  const event = { ...community, getGlobalStyleSetting: () => pages };
  const context = getStyleSettingsByTypes({ ...sources, community: event });
  expect(context.theme.colors["backgroundColor"]).toBe(ground);
  // Menus take their settings straight from the global setting, without a widget, and still have
  // to come to the same ground.
  const menus = computeStylesSettings({ styleSetting: pages, community: event });
  expect(menus.dropdownBackgroundColor).toBe(ground);
});

test("the editor shows what a sheet says of a setting, then its section, the defaults and what is inherited", () => {
  const error = vi.spyOn(console, "error").mockReturnValue();
  const broken = () => {
    throw new Error("no colour");
  };
  expect(computeJssStyles(sources, { stylesToUse: broken })).toEqual({});
  // Joining all calls into one text finds the message whichever argument it was logged in.
  expect(String(error.mock.calls)).toContain("Error on build the styles for HeroWidget.");
  // Nor does a page fail whose widget has no styles at all, or none for the theme.
  const styleSettingsByType = getStyleSettingsByTypes(sources);
  expect(computeJssStyles({ ...sources, styleSettingsByType, theme: "NONE" })).toEqual({});
  expect(String(error.mock.calls)).toContain("No styles found for theme: NONE, type: HeroWidget");
  error.mockRestore();

  const preview = () => ({ "@preview": { borderWidth: "1px" }, section: {} });
  expect(computeJssStyles(sources, { stylesToUse: preview })).toEqual({ section: {} });
  expect(computeJssStyles(sources, { stylesToUse: preview, omitPreview: false })).toEqual(preview());
  expect(computePreviewSettingsWithJss(sources)).toMatchObject({
    backgroundColor: "transparent",
    headingFontSize: "48px",
    buttonFontSize: "14px",
  });
});

test("the server sends each sheet once, in a form that the browser reads and that cannot end its element", () => {
  testStore();
  // A font's name is free text. Written out as it is, this one would end the element around it,
  // and the rest would be read as markup.
  const styles = { fontFamily: "</style></script>" };
  new DocumentCollection("styleSettings").insert({ ...styleSetting, styles });
  new DocumentCollection("widgetConfigs").insert({ ...widgetConfig, styleSettingId: "own" });
  const drawn = computeStyleFromWidgetData({ widgetConfigId: "hero", community });
  const { jssStyles, stylesScope, stylesVersion, styleSettingsByType } = drawn;
  if (!jssStyles || !styleSettingsByType || !stylesScope || !stylesVersion)
    throw new Error("There is no style");
  // Brings a closing tag in through the sheet as well, beside the one in the settings, since the
  // two travel in different tables.
  const image = { backgroundImage: 'url("</style>")' };
  const sheet = { ...jssStyles, background: image };
  const widget = { styleSetting, jssStyles: sheet, stylesScope, stylesVersion, styleSettingsByType };
  // The same widget is given twice, as on a page that shows it in two places; its rule may be
  // counted once only.
  const { style, script } = buildCssStylesForSSR([widget, widget]);
  expect(style.match(/\.s-section-0\{/g)).toHaveLength(1);
  expect(style + script).not.toMatch(/<\/(style|script)/);

  // Each line reads as a name, " = ", JSON and one closing character, which is cut off. The parts
  // after the first " = " are joined again because the JSON may hold that sequence too.
  const tables = script.split("\n").map((line) => line.slice(0, -1).split(" = "));
  vi.stubGlobal(
    "window",
    Object.fromEntries(tables.map(([name, ...json]) => [name, JSON.parse(json.join(" = "))])),
  );
  const key = "s-own_GREENCON-1_1";
  expect(getSSRClassNames(key)).toMatchObject({ title: "s-title-0" });
  // Reading the JSON gives back the very text that went in, so the escaping changes only how it is
  // sent.
  expect(getSSRJssStyles(key)).toMatchObject({ background: image });
  expect(getSSRStyleSettingByType(key)).toMatchObject({ currentTheme: "GREENCON", userSettings: styles });
  // A key that was not sent answers false rather than an empty sheet, so a caller can tell the two
  // apart.
  expect(getSSRJssStyles("s-other")).toBe(false);
  vi.unstubAllGlobals();
});
