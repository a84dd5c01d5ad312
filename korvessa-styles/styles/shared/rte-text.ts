import { fontFor } from "korvessa-styles/styles/building-blocks";
import { linkColor } from "korvessa-styles/styles/look";
import { lists } from "korvessa-styles/styles/shared/lists";
import type { Rule, StyleContext } from "korvessa-styles/styles/style-module";
import { calc } from "korvessa-styles/styles/utils";
import variables from "korvessa-styles/styles/variables";
import { rgba } from "korvessa-vendor/polished";

const { editor } = variables;

/** The same refinement for each selector of a comma list. */
const inside = (selectors: string): string =>
  selectors
    .split(", ")
    .map((selector) => `& ${selector}`)
    .join(", ");

const LIST = `${editor.ul}, ${editor.ol}`;

/** Texts of other systems have headings without classes. */
const headings = (...[node, ...tags]: readonly string[]): string =>
  inside([node, ...tags.map((tag) => `${tag}:where(:not([class]))`)].join(", "));

const PLAIN_LIST: Rule = { margin: "0 0 0.75em", paddingLeft: 25 };

/**
 * Lists in texts that are not at the left: their points stay beside the words. Lists within a list follow it: `nested`
 * says which those are, where the text itself is the item of a list.
 */
export const listsAt = (alignment: string | undefined, nested = "li *"): Rule =>
  alignment === "center" || alignment === "right"
    ? {
        [`& :is(${LIST}, ul, ol):not(${nested})`]: {
          width: "fit-content",
          maxWidth: "100%",
          marginRight: alignment === "center" ? "auto" : 0,
          marginLeft: "auto",
          paddingLeft: 25,
          textAlign: "left",
        },
      }
    : {};

/** Rich text as members read it. */
export function rteTextStyles(context: StyleContext): Rule {
  const { settings, userSettings, userInheritedSettings } = context;
  const { headingFontSize, fontSize, fontColor } = settings;
  const headingColor = userSettings.headingFontColor ?? userInheritedSettings.headingFontColor;
  const heading = (size: string): Rule => ({
    ...fontFor("heading", settings),
    fontSize: size,
    color: headingColor ?? "inherit",
  });
  const subheading = (size: string): Rule => ({
    extend: heading(size),
    ...fontFor("subheading", userSettings),
    color: userSettings.subheadingFontColor,
  });
  return {
    overflowWrap: "break-word",
    [inside(editor.a)]: {
      ...fontFor("link", userSettings),
      color: linkColor(context),
      textDecoration: "underline",
    },
    [inside(editor.b)]: { fontWeight: "bold" },
    [inside(editor.i)]: { fontStyle: "italic" },
    [inside(editor.strike)]: { textDecoration: "line-through" },
    [inside(editor.u)]: { textDecoration: "underline" },
    [inside(editor.p)]: { margin: "0 0 0.75em" },
    [headings(editor.h1, "h1")]: heading(calc(`${headingFontSize} + 0`)),
    [headings(editor.h2, "h2")]: heading(calc(`${headingFontSize} - 4`)),
    [headings(editor.h3, "h3")]: subheading(calc(`${headingFontSize} - 8`)),
    [headings(editor.h4, "h4", "h5", "h6")]: subheading(calc(`${fontSize} + 2`)),
    [inside(LIST)]: { ...lists(undefined, 1), marginBottom: 0, padding: 0 },
    [inside(
      LIST.split(", ")
        .map((list) => `${editor.li} ${list}`)
        .join(", "),
    )]: { marginTop: 8 },
    // Texts of other systems have lists without classes.
    "& ul:not([class])": { ...PLAIN_LIST, listStyleType: "disc" },
    "& ol:not([class])": { ...PLAIN_LIST, listStyleType: "decimal" },
    // Its next line follows without a space between them.
    "& .m-soft-break": { marginBottom: 0 },
    "& .blockquote-node": {
      margin: "0 0 0.75em",
      padding: "0.25em 0 0.25em 1em",
      borderLeft: `3px solid ${rgba(fontColor, 0.25)}`,
    },
    "& .table-cell-node": { padding: 8, border: `1px solid ${rgba(fontColor, 0.2)}` },
    "& .image-node": { maxWidth: "100%", height: "auto" },
    // A picture is aligned by a property that works on the text around it.
    "& .image-node[style*='text-align:center']": { display: "block", marginInline: "auto" },
    "& .image-node[style*='text-align:right']": { display: "block", marginInlineStart: "auto" },
  };
}
