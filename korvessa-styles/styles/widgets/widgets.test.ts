/*
 * Checks the widget styles as a whole, from the list of modules down to single declarations.
 * `styleContextFor` gives the defaults of a type, while `sheetOf` and `rulesOf` turn a module and
 * its surroundings into declaration texts by selector. Surroundings can name the theme, a phone,
 * and the values set for the widget (`own`), the group (`around`) or the community. Broad tests go
 * through all types and compare them with the schemas; tables of rows then fix particular looks. A
 * new widget type needs both a schema and an entry in the widgets' index, or the first test fails.
 */
import type { Schema } from "korvessa-platform/schema/schema";
import * as styleSettings from "korvessa-schema/models/style-settings";
import type { StyleModule, StyleValues } from "korvessa-styles/styles/style-module";
import { rulesOf, sheetOf, styleContextFor } from "korvessa-styles/styles/testing";
import type { Surroundings } from "korvessa-styles/styles/testing";
import * as widgets from "korvessa-styles/styles/widgets";
import { getBannerMaxDimensions } from "korvessa-styles/styles/widgets/banner-ad/styles";
import { THEMES } from "korvessa-utilities/constants/themes";
import { isEqual } from "korvessa-vendor/lodash";
import { expect, test, vi } from "vitest";

/**
 * The names come from the index's exports, so a misspelt type in a row below does not compile.
 */
type Type = keyof typeof widgets;
/**
 * The annotation makes the compiler check that each export is a style module, and lets the tests
 * treat them all alike.
 */
const types: Readonly<Record<Type, StyleModule>> = widgets;
/**
 * Keyed by plain strings, since Global is among them and is no widget type.
 */
const schemas: Readonly<Record<string, Schema<object>>> = styleSettings;

test("the server knows the styles of every widget type: `index.ts` lists them, the browser finds their folders", () => {
  // Global has a schema but no widget, so it must not be expected in the index.
  const styled = Object.keys(schemas).filter((type) => type !== "Global");
  // Both lists are sorted, so only the names count and not the order of exports. A type missing on
  // either side fails.
  expect(Object.keys(types).toSorted()).toEqual(styled.toSorted());
});

// Each type is a test of its own, named after its export. It passes only if all combinations of
// theme and screen give clean text and no warning.
test.each(Object.entries(types))("%s has a sheet in each theme, here and on phones", (_name, type) => {
  // Warnings are collected instead of printed, so that they can be counted after the loops.
  const warn = vi.spyOn(console, "warn").mockReturnValue();
  for (const theme of Object.values(THEMES))
    for (const isMobile of [false, true]) {
      // Nothing is set by people here, so this sheet rests on the defaults alone.
      const sheet = sheetOf(type, { theme, isMobile });
      // Values that are missing or wrongly joined show up as words in the written rules: an
      // undefined number before px gives "undefinedpx", a failed sum "NaNpx", and an object within
      // a string "[object Object]".
      expect(JSON.stringify(rulesOf(sheet))).not.toMatch(/undefined|NaN|\[object/);
    }
  // Comparing the calls with an empty list, rather than counting them, shows the text of a warning
  // when the test fails.
  expect(warn.mock.calls).toEqual([]);
  // Gives the console its own `warn` back for the tests that follow.
  warn.mockRestore();
});

// Each row names a type, its surroundings and some of the defaults they must lead to. Rows with
// `themeChanges` show that defaults follow the theme's colours: a secondary colour of #123456
// becomes the activeFontColor of GameInstructionsWidget. Rows with `isMobile` hold the smaller
// spacing and type of phones.
test.each<[Type, Surroundings, StyleValues]>([
  ["ButtonWidget", { theme: "FUTURE_TECH" }, { buttonColor: "#000000", buttonBackgroundColor: "#69c200" }],
  ["ButtonWidget", { theme: "BIG_BUSINESS" }, { buttonFontSize: "16px" }],
  ["CtaBarWidget", { theme: "BLUE_ROCK" }, { backgroundColor: "#f1d87d", headingFontColor: "#0e1528" }],
  ["CtaBarWidget", {}, { buttonBackgroundColor: "#ffffff", buttonColor: "#69c200" }],
  ["BannerAdWidget", { isMobile: true }, { paddingTop: "4px", paddingBottom: "4px", paddingLeft: "0" }],
  ["AttendeesListWidget", { isMobile: true }, { fontSize: "13px", headingFontSize: "16px" }],
  [
    "CampaignsGalleryWidget",
    { theme: "BLUE_ROCK", isMobile: true },
    { borderColor: "rgba(255,255,255,0.1)", contentMaxWidth: "90%", paddingTop: "20px" },
  ],
  [
    "GameInstructionsWidget",
    { themeChanges: { colors: { secondary: "#123456" } } },
    { backgroundColor: "#f9f9f9", activeFontColor: "#123456" },
  ],
  [
    "PageHeaderWidget",
    { isMobile: true },
    { paddingTop: "15px", paddingBottom: "20px", marginBottom: "20px" },
  ],
  ["PreviewMapWidget", { isMobile: true }, { marginTop: "0", marginBottom: "10px", marginLeft: "0" }],
  ["PromptWidget", {}, { backgroundColor: "#f9f9f9", borderColor: "#e0e0e0" }],
  ["PromptWidget", { theme: "BLUE_ROCK" }, { backgroundColor: "#2b3348", fontColor: "#ffffff" }],
  [
    "PromptWidget",
    { theme: "BIG_BUSINESS", themeChanges: { colors: { fontColor: "#123456" } } },
    { backgroundColor: "#deecf3", fontColor: "#123456" },
  ],
])("the defaults of %s with %o", (type, surroundings, values) => {
  // Only the values listed in the row are compared, so a type may have further defaults.
  expect(styleContextFor(types[type], surroundings).defaultSettings).toMatchObject(values);
});

/**
 * Stands in a row where a text must not occur in a rule. Being a negated matcher, it also accepts
 * a selector without a rule.
 */
const without = (text: string): unknown => expect.not.stringContaining(text);

// Each row gives a type, a sentence for the test's name, the surroundings, and what selectors must
// declare. A string has to occur in the selector's rule, a matcher has to match it, and undefined
// means that there is no such rule. Shades can be worked out by hand: AboutAppWidget on #ffffff is
// darker by 0.05, and 255 × 0.95 is about 242, hence #f2f2f2; the frame of GameActivitiesWidget is
// darker by 0.15, hence #d9d9d9. That row also sets a black community, which shows that the nearer
// group decides.
test.each<[Type, what: string, Surroundings, Readonly<Record<string, unknown>>]>([
  [
    "ButtonBarNavWidget",
    "blends into a coloured group, and its texts can be read there",
    { around: { backgroundColor: "#101010", backgroundImage: "group.png" } },
    { ".container .nav-button": "background-color:#101010;", ".section": without("group.png") },
  ],
  [
    "ButtonBarNavWidget",
    "has the text colour that people have set",
    { own: { buttonColor: "#123456", backgroundImage: "own.png" } },
    { ".container .nav-button": "color:#123456;", ".section": 'url("own.png")' },
  ],
  [
    "CtaBarWidget",
    "puts its button below the text on narrow pages",
    {},
    { '.group-layout[max-width~="1000px"] .widget-cta-bar.m-left [data-m="cta"]': "margin-top:28px;" },
  ],
  [
    "AboutAppWidget",
    "is a little darker than what lies around",
    { around: { backgroundColor: "#ffffff" } },
    { ".section": "background-color:#f2f2f2;" },
  ],
  [
    "AboutAppWidget",
    "stays transparent in a transparent group",
    { around: { backgroundColor: "transparent" } },
    { ".section": "background-color:transparent;" },
  ],
  ["BannerAdWidget", "has dots darker than white", {}, { ".container .slick-dots li button": "#8c8c8c" }],
  [
    "BannerAdWidget",
    "has dots that are seen on the page behind a transparent group",
    { around: { backgroundColor: "transparent" } },
    { ".container .slick-dots li button": "#8c8c8c" },
  ],
  [
    "BannerAdWidget",
    "limits its pictures by size and shape",
    {},
    {
      ".slideContent.m-x-small.m-tall": "height:90px;",
      ".slideContent.m-x-small.m-tall img": "max-width:100px;max-height:90px;",
      ".slideContent.m-full": "padding:0;",
    },
  ],
  [
    "ContactWidget",
    "stacks picture and map when it is narrow",
    { own: { minHeight: "350px" } },
    {
      '.group-layout .widget-contact[max-width~="768px"]': "height:auto;",
      '.group-layout .widget-contact[max-width~="768px"] [data-m="map"]': "flex-basis:350px;",
    },
  ],
  [
    "FeatureWidget",
    "has its picture on the side that its layout says, or above the text",
    {},
    {
      '.section.m-right [data-m="image"]': "order:1;",
      '.section.m-left [data-m="image"]': "order:2;",
      '.group-layout[max-width~="768px"] .widget-feature.m-left [data-m="image"]': "order:1;",
    },
  ],
  [
    "DesktopHeaderWidget",
    "has texts that can be read on a medium colour, and a lighter strip above them",
    { own: { backgroundColor: "#808080" } },
    { ".section": "color:#020202;", ".topStrip": "background-color:#8f8f8f;" },
  ],
  [
    "DesktopHeaderWidget",
    "has the text colour that people have set",
    { own: { backgroundColor: "#808080", fontColor: "#444444" } },
    { ".section": "color:#444444;" },
  ],
  [
    "MobileHeaderWidget",
    "has texts that can be read on a medium colour",
    { own: { backgroundColor: "#808080" } },
    { ".title": "color:#030303;" },
  ],
  [
    "EmbedVideoWidget",
    "has larger texts where it is wide",
    {},
    { '.section[min-width~="1920px"]': "font-size:18px;" },
  ],
  [
    "FullMapWidget",
    "colours shapes as people have set for it",
    { own: { secondaryBackgroundColor: "#123456" } },
    { ".section .leaflet-map .leaflet-map_shape.m-rectangle": "fill:#123456;stroke:#123456;" },
  ],
  [
    "FullMapWidget",
    "leaves shapes their own colours otherwise",
    { around: { secondaryBackgroundColor: "#123456" }, community: { secondaryBackgroundColor: "#123456" } },
    { ".section .leaflet-map .leaflet-map_shape.m-rectangle": undefined },
  ],
  [
    "AttendeesListWidget",
    "raises its items from 501 pixels on",
    {},
    { '.section.flexlist.widget-attendees-list[min-width~="501px"] .flex-item': "z-index:100;" },
  ],
  [
    "GameActivitiesWidget",
    "has a frame darker than the group around it",
    { around: { backgroundColor: "#ffffff" }, community: { backgroundColor: "#000000" } },
    { ".content": "border-color:#d9d9d9;", ".item.earned .points span": "background-color:#888;" },
  ],
  [
    "GameLeaderboardWidget",
    "has texts that can be read on its ground",
    { own: { backgroundColor: "#101010" } },
    { ".content": "color:#ffffff;" },
  ],
  [
    "TextHeadingWidget",
    "has headings in the colour for its ground",
    { own: { backgroundColor: "#101010", headingFontSize: "50px" } },
    { ".value": "color:#", ".value h2": "font-size:50px;" },
  ],
  [
    "GameActivitiesWidget",
    "has the frame that people have set",
    { own: { borderColor: "#123456", backgroundColor: "#ffffff" } },
    { ".content": "border-color:#123456;" },
  ],
  [
    "GameLeaderboardWidget",
    "has the first in the middle, and transparent rows in a transparent group",
    { around: { backgroundColor: "transparent" } },
    {
      ".topThreeItem:nth-child(1)": "order:2;",
      ".topThreeItem:nth-child(2)": "order:1;",
      ".item:nth-child(odd)": "background-color:transparent;",
    },
  ],
  [
    "PhotoWidget",
    "has fewer photos in a row where it is narrower",
    {},
    {
      ".listItem": "flex-basis:16.666%;",
      '.section[max-width~="1440px"] [data-m="listItem"]': "flex-basis:25%;",
      '.section[max-width~="1000px"] [data-m="listItem"]': "flex-basis:33.333%;",
      '.section[max-width~="650px"] [data-m="listItem"]': "flex-basis:50%;",
    },
  ],
  [
    "PreviewMapWidget",
    "has a name that can be read on a dark page, though its own colour is light",
    { theme: "BLUE_ROCK" },
    { ".section h4": "color:#ffffff;", ".section.m-empty": "background-color:#eee;" },
  ],
  [
    "PreviewMapWidget",
    "leaves its marker's colour to the map unless people have set one for it",
    { around: { secondaryBackgroundColor: "#123456" } },
    { ".wrapper .leaflet-map_shape.m-point:after": undefined },
  ],
  [
    "SeparatorWidget",
    "is a line in the colour that people have set",
    { theme: "BLUE_ROCK", own: { backgroundColor: "#123456" } },
    { ".separator": "height:5px;", ".section": without("#123456") },
  ],
  [
    "TabsWidget",
    "has its border around the tabs",
    { own: { borderWidth: "7px", borderStyle: "solid", borderColor: "#123456" } },
    { ".container": "border-width:7px;", ".section": without("7px") },
  ],
  [
    "PromptWidget",
    "has a line at its lower edge, and less text on narrow screens",
    { own: { borderWidth: "2px" } },
    {
      ".section": "border-width:0 0 2px 0;",
      '.group-layout .widget-prompt [data-m="text"]': "display:none;",
    },
  ],
  ["CustomHtmlWidget", "leaves it to its own markup where it stands", {}, { ".container": without("auto") }],
  [
    "MyQrCodeWidget",
    "is white as wide as its place, on dark pages too",
    { community: { backgroundColor: "#101010" } },
    { ".section": expect.stringMatching(/width:100%;.*background-color:#ffffff;/) },
  ],
  [
    "SignInWidget",
    "has a form in a faint shade of its text, whatever lies around",
    { around: { backgroundColor: "#ffffff" }, community: { fontColor: "#000000" } },
    {
      ".container .sign-in-form": "background-color:rgba(0,0,0,0.05);",
      ".container .sign-in-callout": "border-color:rgba(0,0,0,0.15);",
      ".container .sign-in-title": "border:none;",
    },
  ],
  [
    "SignInWidget",
    "has the colour that people have set for it",
    { own: { backgroundColor: "#123456", alignment: "right" } },
    { ".container .sign-in-form": expect.stringMatching(/background-color:#123456;.*text-align:center;/) },
  ],
  [
    "RecoverPasswordWidget",
    "has its texts at the side that people have set, in the frame that they have set",
    { own: { alignment: "right", borderWidth: "7px" } },
    { ".container .sign-in-form": expect.stringMatching(/border-width:7px;.*text-align:right;/) },
  ],
  [
    "ScoreActivitiesWidget",
    "has a frame darker than the group around it",
    { around: { backgroundColor: "#ffffff" }, community: { backgroundColor: "#000000" } },
    { ".content": "border-color:#d9d9d9;" },
  ],
  [
    "TableWidget",
    "is lighter than a dark group",
    { theme: "BLUE_ROCK", around: { backgroundColor: "#1d2848" } },
    {
      ".section": "background-color:#24325a;",
      ".value .table-cell-node": expect.stringMatching(/#3a5091;$/),
    },
  ],
  [
    "TableWidget",
    "has its own colour, and lines that are seen in a light group",
    { own: { backgroundColor: "#123456" }, around: { backgroundColor: "#ffffff" } },
    { ".section": "background-color:#123456;", ".value .table-cell-node": expect.stringMatching(/#ccc;$/) },
  ],
  [
    "TextWidget",
    "has the font and headings that people have set, and can be read on its ground",
    { own: { fontFamily: "Georgia", headingFontColor: "#123456", backgroundColor: "#101010" } },
    {
      ".section": expect.stringMatching(/font-family:Georgia;color:#ffffff;/),
      ".value .heading1-paragraph-node": "color:#123456;",
      ".value h1:where(:not([class]))": "color:#123456;",
    },
  ],
  [
    "OrganizationsGalleryWidget",
    "has names that can be read on its ground",
    { own: { backgroundColor: "#101010" } },
    { ".container": "color:#ffffff;", ".itemName": "color:inherit;" },
  ],
  [
    "AttendeesListWidget",
    "has cards with the pictures, titles and borders that people have set",
    { own: { portraitShape: "5px", subheadingFontFamily: "Georgia", borderColor: "#123456" } },
    {
      ".container": "--portrait:5px;",
      ".container .flexcard": "border-color:#123456;",
      ".container .flexcard .flexcard_title": "font-family:Georgia;",
    },
  ],
  [
    "GroupWidget",
    "has the whole community's border in the colour that was chosen with it",
    { community: { borderWidth: "2px", borderStyle: "solid", borderColor: "#123456" } },
    { ".section": "border-color:#123456;" },
  ],
  [
    "MobileHeaderWidget",
    "has a title that fits into its bar, however large headings are",
    { community: { headingFontSize: "40px" } },
    { ".title": "font-size:14px;" },
  ],
  [
    "WallIoWidget",
    "is as high as it may be",
    { own: { maxHeight: "600px" } },
    { ".container": "min-height:600px;max-height:600px;" },
  ],
])("%s %s", (type, _what, surroundings, declared) => {
  // The sheet is built once for a row, and all its selectors are looked up in the same rules.
  const rules = rulesOf(sheetOf(types[type], surroundings));
  // The selector goes along as the message, so a failure tells which one it was. Declarations
  // joined in one string must stand next to each other in that order, as in
  // "min-height:600px;max-height:600px;"; rows use a regular expression where others may stand
  // between them.
  for (const [selector, expected] of Object.entries(declared))
    expect(rules[selector], selector).toEqual(
      typeof expected === "string" ? expect.stringContaining(expected) : expected,
    );
});

// Guards against a setting that people are offered but that changes nothing. A new widget type is
// covered without a row of its own.
test.each<StyleValues>([{ fontFamily: "Georgia" }, { fontColor: "#123456" }])(
  "%o is seen in each widget for which people can set it",
  (own) => {
    // Collects the types that fail, so that one run reports them all.
    const unchanged = Object.entries(types).filter(([type, module]) => {
      // The schema decides whether a type has the setting: if `clean` gives the value back
      // unchanged, people can set it. A type without a schema yields undefined, which is not equal
      // to it, and is left out.
      const canBeSet = isEqual(schemas[type]?.clean({ styles: own }).styles, own);
      // The setting counts as unseen when the rules with it equal those without it, both in
      // otherwise default surroundings.
      return canBeSet && isEqual(rulesOf(sheetOf(module, { own })), rulesOf(sheetOf(module)));
    });
    // Comparing names with an empty list puts the types concerned into the failure message.
    expect(unchanged.map(([type]) => type)).toEqual([]);
  },
);

// Ties schema and sheet together for settings that only some widgets have. Each row must pass both
// halves: the schema keeps the values, and the sheet changes with them.
test.each<[Type, StyleValues]>([
  ["ButtonWidget", { buttonPaddingTop: "3px", buttonPaddingLeft: "9px" }],
  ["SignInWidget", { buttonPaddingTop: "3px" }],
  ["MeetingSettingsWidget", { alignment: "right" }],
  ["ZemloWebinarWidget", { alignment: "right", maxHeight: "400px" }],
  ["DocumentsGalleryWidget", { imageWidth: "90px" }],
  ["CampaignsGalleryWidget", { portraitShape: "0" }],
  ["DesktopHeaderWidget", { portraitShape: "0" }],
])("people can set for a %s what its sheet reads: %o", (type, own) => {
  // A value that the schema drops or rewrites would make this differ from the row.
  expect(schemas[type]?.clean({ styles: own }).styles).toEqual(own);
  // Asks only that the rules change in some way, so a row stays valid when the look itself is
  // reworked.
  expect(rulesOf(sheetOf(types[type], { own }))).not.toEqual(rulesOf(sheetOf(types[type])));
});

test("the editor's preview shows the colours in which navigation buttons are drawn", () => {
  // The same dark group as in the first row for this type above, so preview and drawn button are
  // tested on equal terms.
  const sheet = sheetOf(widgets.ButtonBarNavWidget, { around: { backgroundColor: "#101010" } });
  // The buttons take on the group's #101010, and their text turns white to be read on it.
  expect(sheet["@preview"]).toMatchObject({ buttonBackgroundColor: "#101010", buttonColor: "#ffffff" });
});

// The size sets the width and the shape sets the height in proportion to it.
test("banners have the form of their size", () => {
  // A wide banner is 0.4 times as high as it is wide: 550 × 0.4 = 220.
  expect(getBannerMaxDimensions("x-large", "wide")).toEqual({ maxWidth: 550, maxHeight: 220 });
  // A tall one is 0.9 times as high: 550 × 0.9 = 495. The x-small tall pictures above, 100 by 90,
  // have the same proportion.
  expect(getBannerMaxDimensions("x-large", "tall")).toEqual({ maxWidth: 550, maxHeight: 495 });
});
