/*
 * Styles form controls in two layers. The look of a single text input is a rule of its own, which
 * can be used alone; the rule for whole forms applies it to the inputs beneath an element and adds
 * what stands around them, from labels and messages to alerts and buttons. Both layers read the
 * same context, so the inputs and the ground behind them agree. Several selectors tell the kit's
 * controls from plain ones, because the two need different rules.
 */
import kit from "korvessa-styles/styles/kit";
import type { Rule, StyleContext } from "korvessa-styles/styles/style-module";
import { backgroundUnder, smartColor } from "korvessa-styles/styles/utils/helpers";
import { calc } from "korvessa-styles/styles/utils";
import variables from "korvessa-styles/styles/variables";
import { readableShade } from "korvessa-utilities/common/color";
import { lighten, rgba } from "korvessa-vendor/polished";

/**
 * These are fixed colours, not ones from the settings. Messages pass them through readableShade to
 * suit the ground, while alerts and the border of a wrong input use them as they are.
 */
const { red, green, orange } = variables.colors;

/** A plain text input. */
export function defaultInput(context: StyleContext): Rule {
  const { settings } = context;
  const ground = backgroundUnder(context);
  const color = smartColor(context);
  // On a phone the input is at least 44 high with text of 16px, whatever the settings say;
  // elsewhere it is at least 40 high and follows settings.fontSize. The frame is the text colour
  // at 45%, so it changes along with the text.
  return {
    boxSizing: "border-box",
    width: "100%",
    minHeight: context.isMobile ? 44 : 40,
    padding: "0.5em 0.75em",
    backgroundColor: lighten(0.05, ground),
    border: `1px solid ${rgba(color, 0.45)}`,
    borderRadius: settings.borderRadius,
    color,
    fontFamily: settings.fontFamily,
    // Phones zoom into an input whose text is smaller.
    fontSize: context.isMobile ? "16px" : settings.fontSize,
    lineHeight: "1.4",
    transition: variables.inputTransition,
    "&::placeholder": { color, opacity: 0.78 },
    "&:focus": { borderColor: settings.buttonBackgroundColor, outline: "var(--focus)", outlineOffset: -1 },
    "&:disabled": { opacity: 0.6 },
  };
}

/** Forms inside the element that has this rule. */
function forms(context: StyleContext): Rule {
  const { fontSize, fontWeight } = context.settings;
  const input = defaultInput(context);
  // A message's shade is measured against this ground, so white steps in when the context yields
  // none.
  const ground = backgroundUnder(context) ?? variables.colors.white;
  const message = (color: string): Rule => ({ "& .input-message": { color: readableShade(color, ground) } });
  // Sets colours only: the solid line of 1px comes from .form-alert, which must be on the same
  // element. A success gets a full green line around a fill of the same green at 10%.
  const alert = (color: string): Rule => ({ borderColor: color, backgroundColor: rgba(color, 0.1) });
  // Radios and checkboxes are kept out of the first selector, since the full width and minimum
  // height of a text input would stretch them. They get a margin and take the input's text colour
  // as their accent.
  return {
    [`& .input:not(${kit.input}, [type=radio], [type=checkbox]), & ${kit.input}`]: input,
    "& .input[type=radio], & .input[type=checkbox]": { margin: "0 8px 0 0", accentColor: input.color },
    [`& [role=radiogroup]:not(${kit.radioGroup})`]: { display: "flex", flexWrap: "wrap", gap: "8px 20px" },
    // Five stars stay beside each other on the smallest phone.
    [`& ${kit.rate}[role=radiogroup]`]: { gap: 8 },
    [`& .field > ${kit.select}`]: { width: "100%" },
    "& textarea.input:not(.text-editor_area)": { minHeight: 90, resize: "vertical" },
    "& .field": {
      display: "block",
      marginBottom: 15,
      fontSize,
      fontWeight,
      textAlign: "left",
      "&.inline": { display: "flex", alignItems: "center", gap: 10 },
      "&.disabled": { opacity: 0.6 },
      "&.hide": { display: "none" },
      "&.success": message(green),
      "&.error": { ...message(red), [`& .input, & ${kit.input}`]: { borderColor: red } },
      // Outside of the admin site the labels of checkboxes are texts like all others.
      "& [data-m=checkbox], & [data-m=checkbox] label, & [data-m=checkbox] span": {
        color: "inherit",
        fontFamily: "inherit",
        fontSize: "inherit",
      },
    },
    "& .label": { display: "block", marginBottom: 5, fontWeight: "600" },
    "& .label-edit": { marginLeft: 6, fontSize: "0.8em", opacity: 0.6 },
    // An icon after an input stands over its end.
    "& .input + i:not(.input-message)": { float: "right", margin: "-26px 12px 0 0", opacity: 0.5 },
    "& .input-message, & .help-text, & .app-help-text": {
      fontSize: calc(`${fontSize} - 2`),
      fontStyle: "normal",
    },
    "& .input-message:not(:empty)": { display: "block", marginTop: 5 },
    "& .help-text, & .app-help-text": { margin: "5px 0 0", color: "var(--quiet)" },
    "& .form-alert": {
      marginBottom: 15,
      padding: "10px 15px",
      border: "1px solid",
      borderRadius: 3,
      "&.m-success": alert(green),
      "&.m-warning": alert(orange),
      "&.m-error": alert(red),
    },
    "& .form-alert_message": { margin: 0 },
    "& .form-alert blockquote": {
      maxHeight: "12em",
      margin: "var(--space-2) 0",
      overflow: "auto",
      whiteSpace: "pre-wrap",
    },
    "& .form-actions": { display: "flex", flexWrap: "wrap", gap: 10, paddingTop: 10 },
    // A press on "Save" may add what was typed last, and so turn the button on.
    "& .form-actions button:disabled": { pointerEvents: "auto", filter: "none" },
  };
}

export default forms;
