import { defaultSettings } from "korvessa-styles/styles/style-module";
import { margin, padding, width } from "korvessa-styles/styles/style-settings-helpers";

/** On phones it takes the whole width, and a line divides it from what follows. */
export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = defaultSettings(({ isMobile }) => ({
  ...width("100%"),
  ...(isMobile ? padding("0", "0", "30px", "0") : padding("60px", "80px")),
  ...margin("0"),
  minHeight: "300px",
  borderWidth: isMobile ? "0 0 1px 0" : "1px",
  borderStyle: "solid",
  borderColor: "#eee",
}));
