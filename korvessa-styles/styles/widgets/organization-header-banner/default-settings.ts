import { defaultSettings } from "korvessa-styles/styles/style-module";
import { margin, padding, width } from "korvessa-styles/styles/style-settings-helpers";

/** The size to which banners are cropped. */
export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = defaultSettings(({ isMobile }) => ({
  ...width("1170px"),
  ...(isMobile ? padding("0") : padding("20px", "15px")),
  ...margin("0"),
  maxHeight: "145px",
  maxWidth: "1170px",
}));
