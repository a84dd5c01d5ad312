/*
 * Checks the CSS that sheets compile to, character by character, so the order of rules and
 * declarations counts as much as their content. Parts keep their names as classes, which makes `a`
 * appear as `.a`. The first table covers merging, selectors and ordering; the second covers values
 * that could reach beyond their declaration.
 */
import { compileSheet } from "korvessa-styles/sheets/compile";
import type { SheetDefinition } from "korvessa-styles/sheets/definition";
import { expect, test } from "vitest";

/**
 * Two cases extend this object. Merging copies into fresh objects, so neither case changes it for
 * the other.
 */
const base = { backgroundColor: "red", padding: 5, "&:hover": { color: "red", opacity: 1 } };
/**
 * The form has to match the pattern by which the compiler recognises width conditions; otherwise
 * the rules would stay in written order.
 */
const narrow = (size: number) => `&[max-width~="${size}px"]`;
const wide = (size: number) => `&[min-width~="${size}px"]`;

// In the width case the sort keys are -1000 and -500 for the narrow rules, 90 and 900 for the wide
// ones. Rules without a condition get -Infinity, so they come first and keep their written order.
test.each<[what: string, SheetDefinition, css: string]>([
  [
    "numbers are pixels where lengths are meant, and what has no value is left out",
    {
      a: {
        marginTop: 3,
        left: 0,
        zIndex: 3,
        lineHeight: 1.5,
        "--gap": 2,
        color: undefined,
        width: null,
        top: "",
      },
      b: {},
    },
    ".a{margin-top:3px;left:0;z-index:3;line-height:1.5;--gap:2;}",
  ],
  [
    "selectors of several elements multiply",
    { a: { "&:hover, & > b:not(i, u)": { "&.x, p": { top: 1 } } } },
    ".a:hover.x,.a:hover p,.a > b:not(i, u).x,.a > b:not(i, u) p{top:1px;}",
  ],
  [
    "own declarations follow those of extended rules, also in refinements",
    {
      a: {
        background: "white",
        "&:hover": { color: "blue" },
        extend: [{ background: "no" }, undefined, base],
      },
    },
    ".a{background-color:red;padding:5px;background:white;}.a:hover{opacity:1;color:blue;}",
  ],
  [
    "an absent own value leaves the extended one",
    { a: { extend: base, padding: undefined, "&:hover": { opacity: null } } },
    ".a{background-color:red;padding:5px;}.a:hover{color:red;opacity:1;}",
  ],
  [
    "global rules and animations keep their names",
    {
      "@global": { ".page": { "& .x": { top: 1 } }, "@media print": { nav: { display: "none" } } },
      "@keyframes fade": { "0%, 50%": { opacity: 0 }, to: { opacity: 1 } },
      "@preview": { borderWidth: "1px" },
    },
    ".page .x{top:1px;}@media print{nav{display:none;}}@keyframes fade{0%,50%{opacity:0;}to{opacity:1;}}",
  ],
  [
    "the tightest condition on a width wins",
    {
      a: {
        [narrow(500)]: { "& b": { top: 1 } },
        [narrow(1000)]: { "& b": { top: 2 } },
        [wide(900)]: { top: 3 },
        [wide(90)]: { top: 4 },
        "& b": { top: 5 },
        "@media (width > 9px)": { top: 6 },
      },
    },
    '.a b{top:5px;}@media (width > 9px){.a{top:6px;}}.a[max-width~="1000px"] b{top:2px;}' +
      '.a[max-width~="500px"] b{top:1px;}.a[min-width~="90px"]{top:4px;}.a[min-width~="900px"]{top:3px;}',
  ],
])("%s", (_what, definition, css) => {
  expect(compileSheet(definition, (part) => part).text).toBe(css);
});

// Complete strings, plain `url(...)` and balanced brackets are taken out before the check. In the
// `calc` row only the inner pair closes, so an opening bracket remains and the value is refused.
test.each([
  ["red; } body { display: none", false],
  ["url(data:image/png;base64,AA==)", true],
  ['url("a;b)}.png") no-repeat', true],
  ["calc(1px + (2px * 3)", false],
  ['"Open', false],
  ["1px /* ", false],
  ["\\", false],
])("the value %j stays inside its declaration: %s", (background, isWritten) => {
  // The `color` after the tested value shows that a refused value costs only its own declaration,
  // not the rest of the rule.
  const { text } = compileSheet({ a: { background, color: "red" } }, (part) => part);
  expect(text).toBe(isWritten ? `.a{background:${background};color:red;}` : ".a{color:red;}");
});
