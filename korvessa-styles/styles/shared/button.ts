import { fontFor } from "korvessa-styles/styles/building-blocks";
import type { SheetWith, StyleContext } from "korvessa-styles/styles/style-module";
import url from "korvessa-styles/styles/utils/url";
import variables from "korvessa-styles/styles/variables";

/** Modifiers that make the standard button quieter, larger, smaller or unusable. */
const modifiers = ({ buttonBackgroundColor }: StyleContext["settings"]) => ({
  "&.m-outline, &.m-secondary": { background: "transparent", color: buttonBackgroundColor },
  "&.m-tertiary": { background: "transparent", borderColor: "transparent", color: "inherit" },
  "&.m-success": { background: variables.colors.green, borderColor: variables.colors.green },
  "&.m-danger": { background: variables.colors.red, borderColor: variables.colors.red },
  "&.m-outline-danger": {
    background: "transparent",
    borderColor: variables.colors.red,
    color: variables.colors.red,
  },
  "&.m-small": { padding: "0.6em 1em" },
  "&.m-xsmall, &.m-xxsmall": { padding: "0.4em 0.75em", fontSize: "0.85em" },
  "&.m-icon-only": { padding: "0.75em", lineHeight: "1", "& span": { display: "none" } },
  "&.m-block": { display: "flex", width: "100%" },
  "&.m-loading": { cursor: "progress", opacity: 0.7 },
  "&.m-disabled, &:disabled": { cursor: "default", opacity: 0.5, pointerEvents: "none" },
});

/** The standard button: other rules extend it. */
export const button = ({ settings }: Pick<StyleContext, "settings">): SheetWith<"button"> => ({
  button: {
    display: "inline-flex",
    alignItems: "center",
    justifyContent: "center",
    gap: "0.5em",
    boxSizing: "border-box",
    maxWidth: "100%",
    width: settings.buttonWidth,
    minHeight: settings.buttonHeight,
    paddingTop: settings.buttonPaddingTop ?? "0.85em",
    paddingRight: settings.buttonPaddingRight ?? "1.4em",
    paddingBottom: settings.buttonPaddingBottom ?? "0.85em",
    paddingLeft: settings.buttonPaddingLeft ?? "1.4em",
    backgroundColor: settings.buttonBackgroundColor,
    backgroundImage: url(settings.buttonBackgroundImage),
    borderWidth: settings.buttonBorderWidth,
    borderStyle: settings.buttonBorderStyle,
    borderColor: settings.buttonBorderColor,
    borderRadius: settings.buttonBorderRadius,
    ...fontFor("button", settings),
    color: settings.buttonColor,
    textAlign: "center",
    textDecoration: "none",
    cursor: "pointer",
    transition: variables.inputTransition,
    "&:hover": { filter: "brightness(0.93)" },
    "&:focus-visible": { outline: `2px solid ${settings.linkFontColor}`, outlineOffset: 2 },
    ...modifiers(settings),
  },
});

export default button;
