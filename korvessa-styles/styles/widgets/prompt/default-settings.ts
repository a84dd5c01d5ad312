/*
 * Gives the prompt bar its starting values, with one exception for a theme.
 */
import { defaultSettings } from "korvessa-styles/styles/style-module";
import { margin, padding, width } from "korvessa-styles/styles/style-settings-helpers";
import { darken } from "korvessa-vendor/polished";

/**
 * Fill and border come from one colour, the border 10 points darker in lightness; a null from
 * darken becomes undefined.
 */
const inShade = (color: string | undefined) => ({
  backgroundColor: color,
  borderColor: darken(0.1, color) ?? undefined,
});

/**
 * GREENCON passes gray200 through the same function, so its border follows its own fill and not
 * primaryLight.
 */
export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = defaultSettings(
  ({ theme: { colors } }) => ({
    ...width("none"),
    ...padding("10px"),
    ...margin("0"),
    ...inShade(colors.primaryLight),
    fontColor: colors.fontColor,
    borderWidth: "1px",
    borderStyle: "solid",
  }),
  { GREENCON: ({ theme: { colors } }) => inShade(colors.gray200) },
);
