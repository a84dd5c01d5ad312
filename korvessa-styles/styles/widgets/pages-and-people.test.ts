/*
 * Checks the default settings and the finished CSS of many widgets under different themes, devices
 * and settings of people. Two tables carry most cases: the first compares the defaults in the
 * context made by styleContextFor, the second builds a sheet with sheetOf, turns it into text by
 * selector with rulesOf and looks for declarations in it. Two single tests cover what the tables
 * can't say: that a setting is absent, and that a gallery takes over a sheet from its caller.
 */
import type { StyleModule, StyleValues } from "korvessa-styles/styles/style-module";
import { rulesOf, sheetOf, styleContextFor } from "korvessa-styles/styles/testing";
import type { Surroundings } from "korvessa-styles/styles/testing";
import * as widgets from "korvessa-styles/styles/widgets";
import { peopleGallery } from "korvessa-styles/styles/widgets/people-gallery/styles";
import { expect, test } from "vitest";

/**
 * Ties the first column of both tables to the exported names, so that a renamed widget shows up as
 * a type error in its rows.
 */
type Type = keyof typeof widgets;
/**
 * Seen as plain StyleModules, the widgets can be looked up by a row's name and passed on alike,
 * whatever else their own types hold.
 */
const types: Readonly<Record<Type, StyleModule>> = widgets;

/**
 * A colour that is easy to recognise: a row with it expects #123456 where the same widget's plain
 * row expects #ffffff or #444444, which shows that the default follows the theme's primary colour.
 */
const ownPrimary = { colors: { primary: "#123456" } };

// Each row names a widget, what surrounds it and some of the defaults expected there. Pairs of
// rows show what one change does: ZemloWebinarWidget goes from 80px at its left to 0 on phones,
// and keeps only the lower line of its border.
test.each<[Type, Surroundings, StyleValues]>([
  ["GroupWidget", {}, { contentMaxWidth: "none", marginLeft: "auto", marginTop: "0", minHeight: "0" }],
  ["GroupHeaderWidget", {}, { backgroundColor: "#ffffff" }],
  ["GroupHeaderWidget", { themeChanges: ownPrimary }, { backgroundColor: "#123456" }],
  ["GroupHeaderWidget", { theme: "BLUE_ROCK" }, { backgroundColor: "#0e1528", fontColor: "#ffffff" }],
  ["GroupStickyFooterWidget", { theme: "FUTURE_TECH" }, { backgroundColor: "#000000" }],
  ["LogoWidget", { theme: "BLUE_ROCK" }, { backgroundColor: "#f1d87d", contentWidth: "auto" }],
  ["ZemloWebinarWidget", {}, { borderWidth: "1px", paddingTop: "60px", paddingLeft: "80px" }],
  [
    "ZemloWebinarWidget",
    { isMobile: true },
    { borderWidth: "0 0 1px 0", paddingTop: "0", paddingBottom: "30px", paddingLeft: "0" },
  ],
  ["MeetingDetailsWidget", {}, { contentWidth: "1170px", contentMaxWidth: "100%" }],
  ["MeetingsListWidget", { isMobile: true }, { headingFontSize: "16px", subheadingFontSize: "14px" }],
  ["MobileHeaderWidget", {}, { backgroundColor: "#444444", menuBackgroundColor: "#444444" }],
  ["MobileHeaderWidget", { themeChanges: ownPrimary }, { menuBackgroundColor: "#123456" }],
  [
    "MobileHeaderWidget",
    { theme: "BLUE_ROCK", isMobile: true },
    { backgroundColor: "#0e1528", menuBackgroundColor: "#1d2848", buttonHeight: "36px" },
  ],
  ["NotificationsWidget", {}, { contentMaxWidth: "600px", borderColor: "rgba(0,0,0,0.1)" }],
  [
    "NotificationsWidget",
    { theme: "FUTURE_TECH", isMobile: true },
    { contentMaxWidth: "100%", borderWidth: "0", notificationHighlight: "rgba(255,255,255,0.1)" },
  ],
  ["OrganizationHeaderBannerWidget", { isMobile: true }, { paddingTop: "0", paddingRight: "0" }],
  ["OrganizationsGalleryWidget", { theme: "BLUE_ROCK" }, { itemBgColor: "rgba(255,255,255,0.04)" }],
  ["OrganizationsListWidget", { isMobile: true }, { fontSize: "13px", headingFontSize: "16px" }],
  ["PeopleWidget", { isMobile: true }, { paddingTop: "10px", paddingBottom: "0" }],
])("the defaults of %s with %o", (type, surroundings, values) => {
  // Only the settings named in a row are compared, so a new default breaks nothing here, while a
  // changed one that is listed does.
  expect(styleContextFor(types[type], surroundings).defaultSettings).toMatchObject(values);
});

/**
 * These grounds are used as the widget's own, as what is around it, or as the event's. Derived
 * colours keep a fixed distance from them: a tenth from white is #e6e6e6 (230 of 255), a tenth
 * from black is #1a1a1a (26).
 */
const white = { backgroundColor: "#ffffff" };
const black = { backgroundColor: "#000000" };

// Stands outside the table because it is the missing key that counts: even a white backgroundColor
// among the defaults would fail here.
test("the white bar of a light theme gives no dark ground to what stands in it", () => {
  const { defaultSettings } = styleContextFor(types.GroupStickyFooterWidget, { theme: "GREENCON" });
  expect(defaultSettings).not.toHaveProperty("backgroundColor");
});

// The second column completes the widget's name to a sentence for the test's title; the last maps
// selectors to a piece of their declarations. For MeetingDetailsWidget, a left margin of 15px is
// taken off the edge: were --edge 40px, the padding would be 25px and the content would still
// begin at 40px. A margin wider than the edge leaves a padding of 0, never less.
test.each<[Type, what: string, Surroundings, Readonly<Record<string, string>>]>([
  [
    "GroupWidget",
    "has the theme's weight of text",
    { own: { fontWeight: "700" } },
    { ".section": "font-weight:400;" },
  ],
  [
    "MeetingDetailsWidget",
    "begins where the page's title does, whatever margins it has",
    { own: { marginLeft: "15px" } },
    {
      ".section":
        "padding-left:max(0px, calc(var(--edge) - 15px));padding-right:max(0px, calc(var(--edge) - 0px));",
    },
  ],
  [
    "PageHeaderWidget",
    "keeps the side that people have chosen",
    { own: { paddingLeft: "7px" } },
    { ".section": "padding-left:7px;" },
  ],
  [
    "GroupHeaderWidget",
    "is darker than what people have set around it",
    { around: white },
    { ".section": "background-color:#e6e6e6;" },
  ],
  [
    "GroupHeaderWidget",
    "has its own background",
    { own: black, around: white },
    { ".section": "background-color:#000000;" },
  ],
  [
    "GroupFooterWidget",
    "has a line at its upper edge only",
    { own: { borderWidth: "2px", borderColor: "#000000" } },
    { ".section": "border-width:2px 0 0 0;border-style:solid;border-color:rgba(0,0,0,0.2);" },
  ],
  [
    "GroupStickyFooterWidget",
    "is white whatever people have set",
    { theme: "BIG_BUSINESS", own: black },
    { ".section": "background:#fff;color:#444;" },
  ],
  [
    "GroupStickyFooterWidget",
    "is as dark as the event's pages, where the texts in it are light",
    { theme: "BIG_BUSINESS", community: black },
    { ".section": "background:var(--raised);color:var(--ink);" },
  ],
  [
    "GroupStickyFooterWidget",
    "stays white in a dark theme where people have chosen the colour of its texts",
    { theme: "BLUE_ROCK", own: { fontColor: "#112233" } },
    { ".section": "background:#fff;color:#112233;" },
  ],
  [
    "GroupColumnsWidget",
    "leaves each column its width",
    {},
    { ".container .group": "flex-grow:0;flex-shrink:0;" },
  ],
  [
    "HtmlColumnsWidget",
    "stacks its columns on narrow pages",
    {},
    {
      '.group-layout[max-width~="1000px"] .widget-html-columns [data-m="container"]':
        "flex-direction:column;",
      '.group-layout[max-width~="1000px"] .widget-html-columns [data-m="text"]:last-child':
        "padding-bottom:0;",
    },
  ],
  [
    "LogoWidget",
    "shows no box of its theme in the navigation",
    { theme: "BLUE_ROCK" },
    {
      ".container": "background-color:#f1d87d;",
      ".group-desktop-navigation .section > *": "background:transparent;",
    },
  ],
  [
    "MyQrCodeWidget",
    "is white in a dark theme",
    { theme: "BLUE_ROCK" },
    { ".section": "background-color:#ffffff;color:#444;" },
  ],
  [
    "MeetingsGalleryWidget",
    "has edges and a search box darker than white",
    { around: white },
    {
      ".list .flex-item .flexcard": "border:1px solid #e6e6e6;",
      ".search .searchInput": "background-color:#f7f7f7;",
    },
  ],
  [
    "MeetingsGalleryWidget",
    "has edges and a search box lighter than black",
    { own: black, around: white },
    {
      ".list .flex-item .flexcard": "border:1px solid #1a1a1a;",
      ".search .searchInput": "background-color:#080808;",
    },
  ],
  [
    "MeetingsListWidget",
    "marks the day under the pointer where there is room, and keeps days above hours",
    { own: white },
    {
      '.section[min-width~="1001px"] .dayswitcher ul li button:hover': "background-color:#e0e0e0;",
      ".section.flexlist.no-picker .dayband": "height:53px;",
      ".section.flexlist.no-picker .timeband": "top:51px;",
    },
  ],
  [
    "MobileHeaderWidget",
    "has texts on its buttons that can be read on the theme's light colour",
    { theme: "BLUE_ROCK" },
    { ".button": ";color:#1d1f23;" },
  ],
  [
    "MessagesListWidget",
    "is a little darker than a white page",
    {},
    { ".section": "background-color:#f7f7f7;" },
  ],
  [
    "MessagesListWidget",
    "has its own background, and a form that is set off from the page",
    { own: black },
    {
      ".section": "background-color:#000000;",
      ".header.m-inbox ~ .new-message .form": "background-color:#ededed;",
    },
  ],
  [
    "OrganizationsGalleryWidget",
    "marks what is under the pointer by the theme",
    { theme: "BLUE_ROCK" },
    { ".galleryItem:hover": "background-color:rgba(255,255,255,0.04);" },
  ],
])("%s %s", (type, _what, surroundings, declared) => {
  // Selectors must be written exactly as rulesOf gives them, since one that isn't found yields
  // undefined and fails. The expected text is searched as one piece, so declarations listed
  // together have to be neighbours in that order. The semicolon before "color:#1d1f23;" keeps a
  // background-color of that value from passing for the text's colour. The selector is given as
  // the message, to tell which entry of a row failed.
  const rules = rulesOf(sheetOf(types[type], surroundings));
  for (const [selector, expected] of Object.entries(declared))
    expect(rules[selector], selector).toContain(expected);
});

// Calls the builder directly, with parts that are the context plus one made-up container sheet.
// Finding its "& .mine" rule shows that the sheet was used, and the missing 500px rule that no
// such narrow-page rule came in beside it. That key is wrapped in an array because toHaveProperty
// would read the dots and brackets of a plain string as a path.
test("a gallery uses the sheets that its caller has built", () => {
  const context = styleContextFor(widgets.PeopleGalleryWidget);
  const peopleGalleryContainerStyles = { "& .mine": { top: 1 } };
  const sheet = peopleGallery(context, { ...context, peopleGalleryContainerStyles });
  expect(sheet.container).toMatchObject(peopleGalleryContainerStyles);
  expect(sheet.container).not.toHaveProperty(['&[max-width~="500px"]']);
});
