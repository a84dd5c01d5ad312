/*
 * Gives the gallery the settings it starts from: one set of values for the four themes, with two
 * colours replaced for BLUE_ROCK and FUTURE_TECH.
 */
import { defaultSettings } from "korvessa-styles/styles/style-module";
import { margin, padding } from "korvessa-styles/styles/style-settings-helpers";

import type { DefaultSettings } from "korvessa-styles/styles/style-module";

/**
 * Thin white lightens a dark ground, where the thin black of the common values would hardly show.
 */
const onDark: DefaultSettings = () => ({
  borderColor: "rgba(255,255,255,0.1)",
  itemBgColor: "rgba(255,255,255,0.04)",
});

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = defaultSettings(
  () => ({
    contentWidth: "100%",
    widgetWidth: "100%",
    ...padding("0"),
    ...margin("0", "auto"),
    alignment: "center",
    subheadingFontSize: "16px",
    borderWidth: "1px",
    borderStyle: "solid",
    borderColor: "rgba(0,0,0,0.1)",
    itemBgColor: "rgba(0,0,0,0.04)",
  }),
  { BLUE_ROCK: onDark, FUTURE_TECH: onDark },
);
