/*
 * Supplies the gallery's default settings: one function for sizes, spacing and the border's shape,
 * which looks at isMobile, and one per theme for the highlight and border colours.
 */
import { defaultSettings } from "korvessa-styles/styles/style-module";
import { margin, padding, width } from "korvessa-styles/styles/style-settings-helpers";
import { rgba } from "korvessa-vendor/polished";

/**
 * Highlight and border share one colour at a tenth of its strength, so "#000" becomes a faint grey
 * on light ground and "#fff" a faint glow on dark.
 */
const highlighted = (color: string) => () => ({
  notificationHighlight: rgba(color, 0.1),
  borderColor: rgba(color, 0.1),
});

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = defaultSettings(
  ({ isMobile }) => ({
    ...width(isMobile ? "90%" : "800px"),
    ...padding(isMobile ? "20px" : "30px", "0"),
    ...margin("0"),
    alignment: "left",
    borderWidth: "1px",
    borderStyle: "solid",
  }),
  {
    GREENCON: highlighted("#000"),
    BIG_BUSINESS: highlighted("#000"),
    BLUE_ROCK: highlighted("#fff"),
    FUTURE_TECH: highlighted("#fff"),
  },
);
