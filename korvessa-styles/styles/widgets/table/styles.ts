/*
 * Colours a table by its surroundings: the ground is a small step from the colour around it and
 * the lines a larger one. Both come from one helper, `shaded`, and are then laid over the section,
 * the container and the written text.
 */
import { backgroundOf, boxOf, contentBoxOf, fontOf, heightsOf } from "korvessa-styles/styles/building-blocks";
import { clearfix } from "korvessa-styles/styles/mixins";
import { rteTextStyles } from "korvessa-styles/styles/shared/rte-text";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { Parts, Rule, SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";
import { smartColor } from "korvessa-styles/styles/utils/helpers";
import { THEMES } from "korvessa-utilities/constants/themes";
import { darken, lighten } from "korvessa-vendor/polished";

type Given = {
  /**
   * The rich-text rules, used in place of those that would be built from the context.
   */
  rte: Rule;
  /** Sets a colour off from the same colour around. */
  effect: typeof darken;
};

/**
 * On these themes colours are set off by lightening, since darkening a dark ground would hardly
 * show.
 */
const DARK_THEMES: readonly string[] = [THEMES.BLUE_ROCK, THEMES.FUTURE_TECH];

/** A table that administrators have written, a shade beside what lies around it. */
function table(context: StyleContext, parts: Parts<Given> = context): SheetDefinition {
  const { settings, userSettings, userInheritedSettings, inheritedSettings, theme } = parts;
  const effect = parts.effect ?? (DARK_THEMES.includes(theme.name) ? lighten : darken);
  // The colour inherited from what people have set comes first. The other inherited colour counts
  // only where the effect yields null or undefined for the first.
  const shaded = (amount: number) =>
    effect(amount, userInheritedSettings.backgroundColor) ??
    effect(amount, inheritedSettings.backgroundColor);
  // For example, #1d2848 around a table in BLUE_ROCK gives a ground of #24325a, lighter by 0.05.
  const ground = { backgroundColor: userSettings.backgroundColor ?? shaded(0.05) };
  // The lines are shaded from the surroundings, not from the table's own ground: with #ffffff
  // around and #123456 as its own colour, they are #ccc.
  const borders = {
    "& .table-node, & .table-row-node, & .table-cell-node": {
      borderColor: userSettings.borderColor ?? shaded(0.2),
    },
  };
  // In the section, `ground` has to follow `backgroundOf`, or the plain background colour would
  // win over the shaded one.
  return {
    "@global": { ".group-layout": {} },
    section: {
      ...clearfix(),
      ...backgroundOf(settings),
      ...ground,
      ...boxOf(settings),
      ...heightsOf(settings),
      ...fontOf(settings),
      height: "auto",
      backgroundPosition: "center",
      color: smartColor(parts),
      fontWeight: theme.fontWeight,
      textAlign: settings.alignment,
    },
    container: { extend: borders, ...clearfix(), ...contentBoxOf(settings), boxSizing: "border-box" },
    value: {
      // The text's own rules for tables would win over those of the container.
      extend: [parts.rte ?? rteTextStyles(context), borders],
      "& .table-cell-node": { borderWidth: settings.borderWidth, borderStyle: settings.borderStyle },
      "& .editor-content": { extend: [ground, borders] },
    },
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(table);
