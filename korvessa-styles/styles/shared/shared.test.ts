/*
 * Compiles shared sheets to CSS and checks the resulting text. A table looks for one fragment per
 * case, a single test covers a border that must be missing, and a sweep through the themes, with
 * `isMobile` off and on, looks for values that were not filled in. The contexts are made without a
 * style module, so a widget type's own defaults play no part: values come from the theme's global
 * defaults and from what a case passes as `own`.
 */
import { compileSheet } from "korvessa-styles/sheets/compile";
import type { SheetDefinition } from "korvessa-styles/sheets/definition";
import { wrapper } from "korvessa-styles/styles/global/styles";
import { adminStylesOverrides } from "korvessa-styles/styles/shared/admin-overrides";
import { emptyState } from "korvessa-styles/styles/shared/empty-state";
import { filesListStyles } from "korvessa-styles/styles/shared/files-list";
import { flash } from "korvessa-styles/styles/shared/flash";
import heading from "korvessa-styles/styles/shared/heading";
import { lists } from "korvessa-styles/styles/shared/lists";
import { messageIndex } from "korvessa-styles/styles/shared/messages";
import modalOverlayMenu from "korvessa-styles/styles/shared/modal-overlay-menu";
import popover from "korvessa-styles/styles/shared/popover";
import { requestInfo } from "korvessa-styles/styles/shared/request-info";
import tabs from "korvessa-styles/styles/shared/tabs";
import { styleContextFor } from "korvessa-styles/styles/testing";
import { THEMES } from "korvessa-utilities/constants/themes";
import { expect, test, vi } from "vitest";

/**
 * Part names are kept as class names, so a part `a` becomes `.a`, which the expected fragments
 * rely on.
 */
const cssOf = (sheet: SheetDefinition): string => compileSheet(sheet, (part) => part).text;

/**
 * Without surroundings this is GREENCON, not mobile, with nothing set by people.
 */
const context = styleContextFor(undefined);
/**
 * Both levels are copied, so the shared `context` keeps its value for the other cases. The key
 * stays, holding undefined.
 */
const without = (name: "dropdownBorderColor") => ({
  ...context,
  settings: { ...context.settings, [name]: undefined },
});

// Fragments must match the compiled text to the letter: no spaces after colons, a semicolon after
// each declaration. They may begin or end inside a rule: ".a{margin-left:50px;" also demands that
// the margin comes first in its rule, while " a{color:#865f0b;}" leaves the start of its selector
// open.
test.each<[what: string, sheet: SheetDefinition, css: string]>([
  [
    "an empty list on an admin screen",
    emptyState(adminStylesOverrides),
    ".emptyState.m-filled{background-color:rgba(76,96,118,0.04);}",
  ],
  ["its heading", emptyState(adminStylesOverrides), ".emptyState .emptyState_heading{font-size:14px;"],
  ["a second heading", { a: heading(context) }, ".a h2,.a .t-h2{font-size:26px;}"],
  ["a fifth heading", { a: heading(context) }, ".a h5,.a .t-h5{font-size:16px;}"],
  ["a list in a list", { a: lists(context, 2) }, ".a{margin-left:50px;"],
  [
    "a notice in a dark theme",
    { "@global": flash(styleContextFor(undefined, { theme: "BLUE_ROCK" })) },
    "{background-color:#1d2848;border:1px solid rgba(255,255,255,0.2);}",
  ],
  [
    "a link in a notice in a light theme",
    { "@global": flash(styleContextFor(undefined, { theme: "GREENCON" })) },
    " a{color:#865f0b;}",
  ],
  ["a dropdown", popover(context), "border-width:1px;border-style:solid;border-color:transparent;"],
  [
    "the active one of tabs like cards",
    { a: tabs(styleContextFor(undefined, { own: { buttonBackgroundColor: "#abcdef" } })) },
    ".ant-tabs-card .ant-tabs-tab.ant-tabs-tab-active .ant-tabs-tab-btn{color:#abcdef;}",
  ],
  [
    "a thread on a white board",
    { a: messageIndex(styleContextFor(undefined, { own: { backgroundColor: "#ffffff" } })) },
    "box-shadow:#d6d6d6 -1px -1px 0px 0px inset;",
  ],
  [
    "a thread in a dark theme",
    { a: messageIndex(styleContextFor(undefined, { theme: "BLUE_ROCK" })) },
    "background-color:#1d2848;",
  ],
  [
    "the pin of a thread there",
    { a: messageIndex(styleContextFor(undefined, { theme: "BLUE_ROCK" })) },
    "background-color:#91a2d3;color:#1d2848;",
  ],
  [
    "the meeting of a thread there",
    { a: messageIndex(styleContextFor(undefined, { theme: "BLUE_ROCK" })) },
    "background-color:#24325a;",
  ],
])("%s has its look", (_what, sheet, css) => {
  expect(cssOf(sheet)).toContain(css);
});

test("a dropdown without a border colour has no border", () => {
  // The row "a dropdown" finds `border-width` with the same context unchanged, so its absence here
  // comes from the missing colour alone.
  expect(cssOf(popover(without("dropdownBorderColor")))).not.toContain("border-width");
});

// The list is read from `THEMES`, so a theme added there gets its own test.
test.each(Object.values(THEMES))("in %s every setting that the shared sheets read has a value", (theme) => {
  // Set up before contexts and sheets are built, so that a warning from either step is recorded,
  // and kept out of the output.
  const warn = vi.spyOn(console, "warn").mockReturnValue();
  for (const isMobile of [false, true]) {
    const given = styleContextFor(undefined, { theme, isMobile });
    const text = [wrapper(given), filesListStyles(given), requestInfo(given), { a: modalOverlayMenu(given) }]
      .map(cssOf)
      .join("");
    // An empty text would pass the next check, so this first shows that CSS was made. The next one
    // finds missing values that were turned into words, as `${undefined} + 4` becomes "undefined +
    // 4".
    expect(text).toContain("@keyframes blinkLiveIndicator{");
    expect(text).not.toMatch(/undefined|NaN|null|\[object/);
  }
  expect(warn).not.toHaveBeenCalled();
  warn.mockRestore();
});
