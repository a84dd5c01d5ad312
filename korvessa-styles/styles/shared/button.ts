/*
 * Makes the standard button from the settings and hangs the modifier classes on it, so a rule that
 * extends the button gets its variants too. Each modifier is an "&.class" selector, which outranks
 * the plain values of the button; that is how m-small can replace paddings that came from
 * settings. Where two modifiers on one element set the same property with equal weight, the later
 * in the list wins.
 */
import { fontFor } from "korvessa-styles/styles/building-blocks";
import { buttonTextColor } from "korvessa-styles/styles/look";
import type { Rule, SheetWith, StyleContext } from "korvessa-styles/styles/style-module";
import { url } from "korvessa-styles/styles/utils/url";
import variables from "korvessa-styles/styles/variables";

const { admin, ...colors } = variables.colors;

/**
 * The border takes the colour of the ground, so one drawn by the settings does not show as a
 * frame: filled("#39761a", colors.white) gives a green border as well. The shorthand background
 * also clears an image set through buttonBackgroundImage, which backgroundColor would leave in
 * place.
 */
const filled = (background: string, color: string): Rule => ({
  background,
  borderColor: background,
  color,
});

/**
 * A transparent border keeps its width, so the button stays the same size as its neighbours.
 */
const quiet: Rule = { background: "transparent", borderColor: "transparent", color: "inherit" };
const outlined: Rule = { background: "transparent", borderColor: "var(--line-strong)", color: "inherit" };

/**
 * Modifiers that make the standard button quieter, larger, smaller or unusable. Those of the form kit say the same in
 * their own words. On a quieter button the text has the colour of what stands around it: the accent is a ground.
 */
const modifiers: Rule = {
  "&.m-outline, &.m-secondary, &.button--secondary, &.button--dark-hollow": outlined,
  "&.m-tertiary, &.button--tertiary, &.button--light": quiet,
  "&.m-outline:hover, &.m-secondary:hover, &.m-tertiary:hover, &.button--secondary:hover, &.button--tertiary:hover, &.button--light:hover, &.button--dark-hollow:hover":
    { background: "var(--tint)", filter: "none" },
  "&.button--slate": filled(admin.neutral_700, colors.white),
  "&.button--orange": filled(colors.orange, "#1d1f23"),
  "&.m-success": filled("#39761a", colors.white),
  "&.m-danger, &.button--danger": filled(colors.red, colors.white),
  "&.m-outline-danger": { background: "transparent", borderColor: "currentcolor", color: "var(--danger)" },
  "&.m-small, &.button--small": { minHeight: "calc(var(--touch) - 4px)", padding: "0.5em 1em" },
  "&.m-xsmall, &.m-xxsmall": { minHeight: 28, padding: "0.35em 0.75em", fontSize: "0.86em" },
  "&.m-large, &.button--large": { padding: "1em 1.8em", fontSize: "1.14em" },
  "&.m-icon-only": {
    width: "auto",
    minWidth: "var(--touch)",
    padding: "0.5em",
    lineHeight: "1",
    "& span": { display: "none" },
  },
  "&.m-block, &.button--block": { display: "flex", width: "100%" },
  "&.button--center": { justifyContent: "center" },
  "&.m-loading": { cursor: "progress", opacity: 0.7 },
  "&.m-disabled, &:disabled": { cursor: "default", opacity: 0.5, pointerEvents: "none" },
};

/**
 * The user's settings may be missing, so a caller that has only settings can still build a button;
 * the context goes whole to buttonTextColor.
 */
type Context = Pick<StyleContext, "settings"> &
  Partial<Pick<StyleContext, "userSettings" | "userInheritedSettings">>;

/** The standard button: other rules extend it. */
const button = (context: Context): SheetWith<"button"> => {
  const { settings } = context;
  // The fallbacks use ??, so only null or undefined brings them in: a buttonPaddingTop of "0"
  // stays "0", while a missing one becomes "0.7em". The colour stands after the spread of fontFor
  // and so overrides any colour among those values.
  return {
    button: {
      display: "inline-flex",
      alignItems: "center",
      justifyContent: "center",
      gap: "0.5em",
      boxSizing: "border-box",
      maxWidth: "100%",
      width: settings.buttonWidth,
      minHeight: settings.buttonHeight ?? "var(--touch)",
      paddingTop: settings.buttonPaddingTop ?? "0.7em",
      paddingRight: settings.buttonPaddingRight ?? "1.4em",
      paddingBottom: settings.buttonPaddingBottom ?? "0.7em",
      paddingLeft: settings.buttonPaddingLeft ?? "1.4em",
      backgroundColor: settings.buttonBackgroundColor,
      backgroundImage: url(settings.buttonBackgroundImage),
      borderWidth: settings.buttonBorderWidth,
      borderStyle: settings.buttonBorderStyle,
      borderColor: settings.buttonBorderColor,
      borderRadius: settings.buttonBorderRadius,
      ...fontFor("button", settings),
      color: buttonTextColor(context),
      textAlign: "center",
      textDecoration: "none",
      cursor: "pointer",
      transition: variables.inputTransition,
      // A long address is broken rather than running out of its button.
      "& > span": { minWidth: 0 },
      "&:hover": { filter: "brightness(0.95)", textDecoration: "none" },
      "&:focus-visible": { outline: "var(--focus)", outlineOffset: 2 },
      ...modifiers,
    },
  };
};

export default button;
