/*
 * Starting values for the registration form: auto margins centre its 500px, and fill and border
 * are translucent black that lets the page show through.
 */
import { defaultSettings } from "korvessa-styles/styles/style-module";
import { margin, padding, width } from "korvessa-styles/styles/style-settings-helpers";

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = defaultSettings(() => ({
  ...width("500px"),
  ...padding("30px"),
  ...margin("20px", "auto", "0", "auto"),
  borderStyle: "solid",
  borderWidth: "1px",
  backgroundColor: "rgba(0, 0, 0, 0.05)",
  borderColor: "rgba(0, 0, 0, 0.07)",
  alignment: "left",
}));
