/*
 * Gives the rules of a poll's card without a part name, so the caller decides which element
 * carries them.
 */
import { child } from "korvessa-styles/styles/mixins";
import type { Rule, StyleContext } from "korvessa-styles/styles/style-module";
import { calc } from "korvessa-styles/styles/utils";
import { rgba } from "korvessa-vendor/polished";

export function pollCardStyles({ settings }: Pick<StyleContext, "settings">): Rule {
  const { fontColor, fontSize, subheadingFontSize, subheadingFontWeight } = settings;
  // Frame and label are thinned from the font colour and so follow the text on light and dark
  // pages. That setting has to be a colour that rgba can parse; a CSS variable would make it
  // throw.
  return {
    padding: 20,
    border: `1px solid ${rgba(fontColor, 0.25)}`,
    borderRadius: 3,
    ...child(".button", { fontSize: calc(`${fontSize} - 1`) }),
    "& .poll_title": { fontSize: subheadingFontSize, fontWeight: subheadingFontWeight },
    "& .poll_question": { fontSize: calc(`${fontSize} + 2`) },
    "& .poll_label": { padding: "2px 8px", borderRadius: 3, backgroundColor: rgba(fontColor, 0.08) },
    "& .poll_date": { color: "var(--quiet)" },
    "& .poll_chart": { margin: "15px 0" },
    "& .poll_actions": { display: "flex", flexWrap: "wrap", gap: 15 },
  };
}
