import type { Rule, StyleContext } from "korvessa-styles/styles/style-module";
import { calc } from "korvessa-styles/styles/utils";
import { backgroundUnder, setOff, smartColor } from "korvessa-styles/styles/utils/helpers";
import { maxWidth } from "korvessa-styles/styles/mixins";
import variables from "korvessa-styles/styles/variables";
import { rgba } from "korvessa-vendor/polished";

/**
 * Cards of people, organisations, meetings and notifications inside the element that has this rule. What a page needs
 * around its cards stands in "@global": a list widget hands it on in its own.
 */
export function cards(context: StyleContext): Rule & Readonly<{ "@global": Rule }> {
  const { settings } = context;
  const ground = backgroundUnder(context);
  const color = smartColor(context);
  return {
    "@global": {
      ".group-layout": maxWidth(variables.mediaSizes.mobile, { "& .flexcard": { padding: 10 } }),
    },
    "& .flexcard": {
      position: "relative",
      boxSizing: "border-box",
      display: "block",
      padding: 15,
      backgroundColor: ground,
      border: `1px solid ${rgba(color, 0.12)}`,
      borderRadius: settings.borderRadius,
      color,
      fontFamily: settings.fontFamily,
      fontSize: settings.fontSize,
      textAlign: "left",
      textDecoration: "none",
      "&.m-border": { borderLeftWidth: 4 },
      "&.m-link:hover": { backgroundColor: ground && setOff(ground, 0.03, 0.05) },
    },
    "& .flexcard_title": {
      margin: 0,
      fontFamily: settings.subheadingFontFamily,
      fontSize: calc(`${settings.fontSize} + 2`),
      fontWeight: settings.subheadingFontWeight,
      lineHeight: settings.subheadingLineHeight,
    },
    "& .flexcard_labels": { display: "flex", flexWrap: "wrap", gap: 5, marginTop: 8 },
    "& .flexcard_track, & .flexcard_type, & .flexcard_role": { fontSize: calc(`${settings.fontSize} - 2`) },
    "& .flexcard_actions, & .flexcard_private-actions": {
      display: "flex",
      flexWrap: "wrap",
      justifyContent: "flex-end",
      gap: 8,
    },
    "& .flexcard_checkbox:not(:empty)": { position: "absolute", top: 10, right: 10 },
  };
}

export default cards;
