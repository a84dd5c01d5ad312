/*
 * Starting values for the map preview, shared by the four themes: on mobile no margin above and
 * 10px below, elsewhere 20px both above and below.
 */
import { defaultSettings } from "korvessa-styles/styles/style-module";
import { margin, padding, width } from "korvessa-styles/styles/style-settings-helpers";

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = defaultSettings(({ isMobile }) => ({
  ...width("none"),
  ...padding("0"),
  ...margin(isMobile ? "0" : "20px", "0", isMobile ? "10px" : "20px", "0"),
  minHeight: "110px",
  alignment: "left",
  headingFontSize: "21px",
  borderWidth: "1px",
  borderStyle: "solid",
  borderColor: "#eee",
  backgroundColor: "#eee",
}));
