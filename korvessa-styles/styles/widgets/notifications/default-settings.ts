/*
 * Sets the size, border and faint line colours of the notifications, with full width and no border
 * on phones.
 */
import { defaultSettings } from "korvessa-styles/styles/style-module";
import { margin, padding, width } from "korvessa-styles/styles/style-settings-helpers";

import type { StyleValues } from "korvessa-styles/styles/style-module";
import { rgba } from "korvessa-vendor/polished";

/**
 * Keeps highlight and border alike, both at a tenth of full opacity: "#000" gives rgba(0,0,0,0.1).
 */
const linesIn = (color: string): StyleValues => ({
  notificationHighlight: rgba(color, 0.1),
  borderColor: rgba(color, 0.1),
});

/**
 * Two themes swap the black lines for white ones; the other values stay common.
 */
export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = defaultSettings(
  ({ isMobile }) => ({
    ...width(isMobile ? "100%" : "600px"),
    ...padding("0", "0", isMobile ? "0" : "30px", "0"),
    ...margin("0"),
    alignment: "left",
    borderWidth: isMobile ? "0" : "1px",
    borderStyle: "solid",
    buttonFontSize: "11px",
    ...linesIn("#000"),
  }),
  { BLUE_ROCK: () => linesIn("#fff"), FUTURE_TECH: () => linesIn("#fff") },
);
