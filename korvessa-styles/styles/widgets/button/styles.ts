/*
 * Builds the sheet of a single button: section and container from the shared box rules, the action
 * from the shared button look.
 */
import { backgroundOf, boxOf, contentBoxOf } from "korvessa-styles/styles/building-blocks";
import { flexCenter } from "korvessa-styles/styles/mixins";
import standardButton from "korvessa-styles/styles/shared/button";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { Parts, SheetDefinition, SheetWith, StyleContext } from "korvessa-styles/styles/style-module";

/**
 * A btn in parts takes the place of standardButton(context), which is then not called; only its
 * button rule is read. The configured width and height go on the inner span, not on the action
 * itself.
 */
export function button(
  context: StyleContext,
  parts: Parts<{ btn: SheetWith<"button"> }> = context,
): SheetDefinition {
  const { settings } = parts;
  return {
    "@global": { ".group-layout": {} },
    section: { ...backgroundOf(settings), ...boxOf(settings) },
    container: { ...contentBoxOf(settings), position: "relative", textAlign: settings.alignment },
    action: {
      extend: (parts.btn ?? standardButton(context)).button,
      overflowWrap: "anywhere",
      "& span": { ...flexCenter(), width: settings.buttonWidth, height: settings.buttonHeight },
    },
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(button);
