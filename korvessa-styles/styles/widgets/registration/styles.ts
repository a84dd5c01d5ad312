/*
 * Styles the registration page so that the form element itself is the visible box: background,
 * border, width and spacing from the settings go on it, while .form-box is stripped to avoid a box
 * within a box. Forms, button and link sheets come from parts where given, otherwise from the
 * shared functions with the context. Up to the mobile limit the compact rules change the gaps
 * through the global layout.
 */
import {
  backgroundOf,
  borderOf,
  contentWidthOf,
  marginOf,
  paddingOf,
} from "korvessa-styles/styles/building-blocks";
import { colorsOn } from "korvessa-styles/styles/look";
import { child, clearfix, maxWidth } from "korvessa-styles/styles/mixins";
import standardButton from "korvessa-styles/styles/shared/button";
import standardForms from "korvessa-styles/styles/shared/forms";
import standardLink from "korvessa-styles/styles/shared/link";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type {
  Parts,
  Rule,
  SheetDefinition,
  SheetWith,
  StyleContext,
} from "korvessa-styles/styles/style-module";
import { smartColor } from "korvessa-styles/styles/utils/helpers";
import variables from "korvessa-styles/styles/variables";

/**
 * Of the button sheet all rules are spread into the result; of the link sheet only its link rule
 * is used, for links that are not buttons.
 */
type Sheets = { forms: Rule; button: SheetWith<"button">; link: SheetWith<"link"> };

/** On narrow pages fields and buttons move together. */
const compact: Rule = {
  ...child(".button", { marginTop: 24, marginBottom: 0 }),
  "& .form-actions": { paddingTop: 0 },
  "& .tos": { marginTop: 12 },
  "& .form-box:not(.m-has-columns)": { margin: 0, padding: 0 },
};

/** Where somebody registers for the event. */
function registration(context: StyleContext, parts: Parts<Sheets> = context): SheetDefinition {
  const { settings } = parts;
  // With border-box the padding and border count towards the form's width: at the default 500px,
  // 30px of padding and 1px of border on either side leave 438px for the fields. The 1em above the
  // actions is what the compact rules set to 0 on narrow pages.
  return {
    "@global": {
      ".group-layout": maxWidth(variables.mediaSizes.mobile, { "& .widget-registration": compact }),
    },
    section: {
      position: "relative",
      width: settings.widgetWidth,
      color: smartColor(parts),
      fontFamily: settings.fontFamily,
      fontSize: settings.fontSize,
    },
    container: {
      extend: parts.forms ?? standardForms(context),
      ...clearfix(),
      position: "relative",
      height: "auto",
      padding: "0 10px",
      "& .form-box": { margin: 0, padding: 0, background: "transparent", boxShadow: "none" },
      "& form": {
        ...backgroundOf(settings),
        ...colorsOn(context),
        ...borderOf(settings),
        ...contentWidthOf(settings),
        ...marginOf(settings),
        ...paddingOf(settings),
        boxSizing: "border-box",
        textAlign: settings.alignment,
      },
      "& a:not(.button)": { extend: (parts.link ?? standardLink(context)).link },
      "& .checkbox": { paddingLeft: 0 },
      "& .form-group + .form-group": { marginTop: "var(--space-5)" },
      "& .form-actions": { paddingTop: "1em" },
    },
    ...(parts.button ?? standardButton(context)),
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(registration);
