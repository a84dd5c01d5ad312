/*
 * Styles headings of six levels, both as elements and as classes that give other elements the same
 * look. Levels 1 and 2 share the heading's font and colour, 3 to 6 those of the subheading, and
 * the sizes follow one by one.
 */
import { fontFor } from "korvessa-styles/styles/building-blocks";
import type { Rule, StyleContext } from "korvessa-styles/styles/style-module";
import { calc } from "korvessa-styles/styles/utils";
import { smartColor } from "korvessa-styles/styles/utils/helpers";

/**
 * Calling it with 1 and 2 gives "& h1, & .t-h1, & h2, & .t-h2".
 */
const levels = (...numbers: readonly number[]): string =>
  numbers.map((level) => `& h${level}, & .t-h${level}`).join(", ");

/** Headings inside the element that has this rule. */
function heading(context: StyleContext): Rule {
  const { settings } = context;
  const { backgroundColor: baseColor, headingFontColor, subheadingFontColor } = settings;
  const { headingFontSize, subheadingFontSize, fontSize } = settings;
  // A single level makes another key than the groups below, so spreading these sizes adds rules
  // and replaces none. The groups clear the size that fontFor may bring. With a headingFontSize of
  // 28px, level 2 gets "28px - 4".
  const size = (level: number, value: string | undefined): Rule => ({ [levels(level)]: { fontSize: value } });
  return {
    [levels(1, 2)]: {
      ...fontFor("heading", settings),
      fontSize: undefined,
      color: smartColor(context, "headingFontColor", { baseColor, colorThemeSetting: headingFontColor }),
    },
    [levels(3, 4, 5, 6)]: {
      ...fontFor("subheading", settings),
      fontSize: undefined,
      color: smartColor(context, "subheadingFontColor", {
        baseColor,
        colorThemeSetting: subheadingFontColor,
      }),
      marginBottom: "0.35em",
    },
    ...size(1, headingFontSize),
    ...size(2, calc(`${headingFontSize} - 4`)),
    ...size(3, subheadingFontSize),
    ...size(4, calc(`${subheadingFontSize} - 3`)),
    ...size(5, calc(`${subheadingFontSize} - 7`)),
    ...size(6, calc(`${fontSize} + 2`)),
  };
}

export default heading;
