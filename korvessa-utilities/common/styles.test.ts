/*
 * Tests the steps from a widget's records to its look: class names, colors, the merging of style
 * layers and the lookup of stored documents. The layer cases need no store, and most of their
 * values name the layer they come from, so an expected result shows which layer has won. The last
 * test goes the whole way, with collections in a test store and a provided computation that shows
 * what it was given.
 */
import { DocumentCollection } from "korvessa-platform/collection/collection";
import { getCollection } from "korvessa-platform/collection/registry";
import { testStore } from "korvessa-platform/store/testing";
import { getPageClassnames, getWidgetClassnames } from "korvessa-utilities/common/classnames";
import { getCombiningColor, getContrast } from "korvessa-utilities/common/color";
import {
  computeStyleFromWidgetData,
  computeStyles,
  isEmptyStyleSetting,
  styleComputation,
  type StyleLayers,
  type StyleOptions,
  type StyleValues,
} from "korvessa-utilities/common/styles";
import { styleContext } from "korvessa-utilities/common/styles-testing";
import { expect, test, vi } from "vitest";

// The type gives the first class and the name a further one. A name that only repeats the type,
// such as "Logo", adds none, and "MiddleRightGroup" loses its ending because the prefix already
// says it.
test.each([
  [{ widgetType: "HtmlColumns", widgetName: "Our Sponsors" }, "widget-html-columns widget-our-sponsors"],
  [{ widgetType: "Logo", widgetName: "Logo" }, "widget-logo"],
  [{ widgetType: "Group", widgetName: "MiddleRightGroup" }, "group group-middle-right"],
  [{ widgetType: "GroupColumns", widgetName: "Group" }, "group-columns"],
  [{ widgetType: "GroupStickyFooter" }, "group-sticky-footer group-columns"],
  [{ widgetType: "PageLayout", widgetName: "Main" }, "group-page-layout group-layout group-main"],
])("the widget %o has the classes %s", (widget, classes) => {
  expect(getWidgetClassnames(widget)).toBe(classes);
});

// The name adds a class only if it differs from the system type: "My Agenda" does not, "Sign in"
// does. A name that starts with "Page" gets no second prefix, and a blank one gives no class.
test.each([
  [{ systemPageType: "MY_AGENDA", name: "My Agenda" }, "page-system-my-agenda"],
  [{ systemPageType: "LOGIN", name: "Sign in" }, "page-system-login page-system-sign-in"],
  [{ name: "Page Custom Travel" }, "page-custom-travel"],
  [{ name: " " }, ""],
])("the page %o has the classes %s", (page, classes) => {
  expect(getPageClassnames(page)).toBe(classes);
});

test("texts stand out from their background", () => {
  // The middle gray, 120 of 255 in each channel, still counts as light and gets black text.
  expect(["#fff", "#000", "rgb(120, 120, 120)"].map((color) => getContrast(color))).toEqual([
    "#000000",
    "#ffffff",
    "#000000",
  ]);
  // The option replaces white as the text color on dark backgrounds; the background itself is
  // still judged in the same way.
  expect(getContrast("#000", { lightColor: "#eee" })).toBe("#eee");
});

// Half-transparent black over white gives 255 × 0.5 = 127.5 in each channel, cut to 127, which is
// 7f. A foreground that is wholly transparent lets the background show, unless that is transparent
// too: then the foreground's text comes back unchanged.
test.each([
  ["#123456", "#ffffff", "#123456"],
  ["rgba(0, 0, 0, 0.5)", "#ffffff", "#7f7f7f"],
  ["transparent", "#abcdef", "#abcdef"],
  ["rgba(1, 2, 3, 0)", "transparent", "rgba(1, 2, 3, 0)"],
])("%s over %s is seen as %s", (foreground, background, seen) => {
  expect(getCombiningColor(foreground, background)).toBe(seen);
});

/**
 * Several layers set the same property on purpose: fontColor is "far", "all" or "theme" depending
 * on the layer that wins. Others, such as paddingTop and widgetWidth, are set only where their
 * rule does not let them reach the widget, so they are missing from the first result.
 */
const layers: StyleLayers = {
  userStyles: { fontSize: "own" },
  defaultStyles: { fontSize: "type", backgroundColor: "type", buttonColor: "type", borderWidth: "type" },
  userHierarchyStyles: [
    { alignment: "left", backgroundColor: "near" },
    { alignment: "right", fontColor: "far" },
  ],
  defaultHierarchyStyles: [{ buttonColor: "group", menuLineHeight: "group", backgroundSize: "group" }],
  userGlobalStyles: { fontSize: "all", fontColor: "all", buttonFontSize: "all", paddingTop: "all" },
  defaultGlobalStyles: { fontColor: "theme", lineHeight: "theme", widgetWidth: "theme" },
};

// In the first case backgroundColor is "type", because its rule keeps out the parent's "near". The
// second takes every outside property but no own styles and no defaults, so "near" appears, and
// fontColor is "far" because the widgets around come before the community. In the third, all
// layers but the community's are empty; these are then merged without rules, so even widgetWidth
// gets through. In the last, marginLeft is dropped because only the second widget outwards sets
// it, and the parent rule reads the first.
test.each<[string, StyleLayers, StyleOptions, StyleValues]>([
  [
    "all layers by their rules",
    layers,
    {},
    {
      fontSize: "own",
      alignment: "left",
      fontColor: "all",
      buttonFontSize: "all",
      buttonColor: "type",
      menuLineHeight: "group",
      backgroundColor: "type",
      borderWidth: "type",
      lineHeight: "theme",
    },
  ],
  [
    "what lies behind the widget",
    layers,
    { onlyInherited: true, allInheritAndGlobalRules: true, onlyUser: true },
    {
      alignment: "left",
      backgroundColor: "near",
      fontColor: "far",
      fontSize: "all",
      buttonFontSize: "all",
      paddingTop: "all",
    },
  ],
  [
    "the community's style alone",
    {
      userGlobalStyles: { widgetWidth: "user" },
      defaultGlobalStyles: { widgetWidth: "theme", marginTop: "theme" },
      userStyles: {},
      userHierarchyStyles: [{}],
    },
    {},
    { widgetWidth: "user", marginTop: "theme" },
  ],
  [
    "only the parent's value of a property with that rule",
    { userHierarchyStyles: [{ marginTop: "near" }, { marginTop: "far", marginLeft: "far" }] },
    { inheritanceConfig: { marginTop: "parent", marginLeft: "parent" } },
    { marginTop: "near" },
  ],
])("computed styles have %s", (_what, given, options, expected) => {
  expect(computeStyles(given, options)).toEqual(expected);
});

test("a style setting is empty until somebody sets something", () => {
  // Empty colors count as nothing set, although the theme object itself is there.
  expect(isEmptyStyleSetting({ styles: {}, theme: { colors: {} } })).toBe(true);
  // One value for mobile is enough, even with no styles for the desktop.
  expect(isEmptyStyleSetting({ styles: {}, mobileStyles: { fontSize: "1em" } })).toBe(false);
});

test("a widget's view gets its style, and its type's when it has none of its own", () => {
  testStore();
  const at = (time: number) => new Date(time);
  // Its time, 5, comes back in the scope of each sheet, so a change of the community's style gives
  // all of them a new scope.
  const global = { _id: "global", type: "Global", communityId: "event", updatedAt: at(5) };
  const community = {
    _id: "event",
    theme: "GREENCON",
    createdAt: at(1),
    getGlobalStyleSetting: () => global,
  };
  // The transform gives the found record its operation; the bare document with an id would not be
  // recognized as a community.
  new DocumentCollection("communities", { transform: () => community }).insert({ _id: "event" });
  new DocumentCollection("styleSettings").insert({ _id: "style", type: "HeroWidget", updatedAt: at(9) });
  // Creating the collection makes it known under its name, which the lookup on the next line
  // needs.
  new DocumentCollection("widgetConfigs");
  const widgets = getCollection("widgetConfigs");
  widgets.insert({ _id: "hero", widgetType: "Hero", styleSettingId: "style" });
  // Has no style setting, so its own time must stand in for that of the setting.
  widgets.insert({ _id: "text", widgetType: "Text", updatedAt: at(7) });
  widgets.insert({ _id: "root", widgetType: "Layouts" });
  // The sheet is named after the setting's type and holds the mobile flag, so the expectations can
  // tell what reached the computation.
  styleComputation.provide({
    getStyleSettingsByTypes: () => styleContext,
    computeJssStyles: ({ styleSetting: { type }, isMobile }) => ({ [type]: { isMobile } }),
  });

  const drawn = (widgetConfigId: string, isMobile = false) =>
    computeStyleFromWidgetData({ communityId: "event", widgetConfigId, isMobile });
  // The version is the setting's time, 9. The scope joins the theme, the time of the community's
  // style and "M" for mobile, so the two kinds of sheet stay apart.
  expect(drawn("hero", true)).toMatchObject({
    styleSetting: { _id: "style" },
    jssStyles: { HeroWidget: { isMobile: true } },
    stylesVersion: 9,
    stylesScope: "GREENCON-5-M",
  });
  // The built setting has the widget's id, a type derived from "Text", and the widget's time, 7,
  // as its version.
  expect(drawn("text")).toMatchObject({
    styleSetting: { _id: "text", type: "TextWidget", communityId: "event", styles: {} },
    stylesVersion: 7,
    stylesScope: "GREENCON-5",
  });
  // The root of the layouts gets the community's own setting, the very same object and not a copy.
  expect(drawn("root").styleSetting).toBe(global);

  const warn = vi.spyOn(console, "warn").mockReturnValue();
  // An unknown widget gives an empty result and a single warning instead of an error, so a view
  // can go on without a style.
  expect(drawn("gone")).toEqual({});
  expect(warn).toHaveBeenCalledOnce();
  // The widget exists here, but neither a given community nor a stored one does, and without it
  // there is no style.
  expect(
    computeStyleFromWidgetData({ communityId: "other", widgetConfigId: "hero", community: null }),
  ).toEqual({});
  warn.mockRestore();
});
