/*
 * Starting values for the separator: a 5px line of black at 5%, with 20px of margin above and
 * below.
 */
import { defaultSettings } from "korvessa-styles/styles/style-module";
import { margin, padding, width } from "korvessa-styles/styles/style-settings-helpers";

/**
 * White at 7% takes the place of the black in BLUE_ROCK and FUTURE_TECH.
 */
const light = () => ({ backgroundColor: "rgba(255, 255, 255, 0.07)" });

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = defaultSettings(
  () => ({
    ...width("none"),
    ...padding("0"),
    ...margin("20px", "0"),
    separatorHeight: "5px",
    backgroundColor: "rgba(0, 0, 0, 0.05)",
  }),
  { BLUE_ROCK: light, FUTURE_TECH: light },
);
