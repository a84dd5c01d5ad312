import { backgroundOf, boxOf, contentBoxOf, fontFor, fontOf } from "korvessa-styles/styles/building-blocks";
import standardButton from "korvessa-styles/styles/shared/button";
import standardLink from "korvessa-styles/styles/shared/link";
import { child } from "korvessa-styles/styles/mixins";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { Parts, SheetDefinition, SheetWith, StyleContext } from "korvessa-styles/styles/style-module";
import { calc } from "korvessa-styles/styles/utils";
import { smartColor } from "korvessa-styles/styles/utils/helpers";
import {
  PAGE_HEADER_LAYOUTS as LAYOUTS,
  PAGE_HEADER_SIZES as SIZES,
} from "korvessa-utilities/constants/widgets";

type Sheets = { button: SheetWith<"button">; link: SheetWith<"link"> };

/** A page's title, with the way back above it. */
function pageHeader(context: StyleContext, parts: Parts<Sheets> = context): SheetDefinition {
  const { settings } = parts;
  const { headingFontColor, headingFontSize } = settings;
  const titleSize = (factor: number) => child(".title", { fontSize: calc(`${headingFontSize} * ${factor}`) });
  return {
    "@global": { ".group-layout": {} },
    section: {
      ...backgroundOf(settings),
      ...boxOf(settings),
      ...fontOf(settings),
      color: smartColor(parts),
      [`&.${LAYOUTS.LEFT}`]: { textAlign: "left" },
      [`&.${LAYOUTS.CENTER}`]: { textAlign: "center" },
      [`&.${LAYOUTS.RIGHT}`]: { textAlign: "right" },
      [`&.${SIZES.SMALL}`]: titleSize(0.75),
      [`&.${SIZES.LARGE}`]: titleSize(1.25),
    },
    container: { ...contentBoxOf(settings), position: "relative" },
    title: {
      ...fontFor("heading", settings),
      margin: 0,
      color: smartColor(parts, "headingFontColor", { colorThemeSetting: headingFontColor }),
      overflowWrap: "break-word",
    },
    backLink: {
      extend: (parts.link ?? standardLink(context)).link,
      display: "inline-block",
      marginBottom: 8,
      textDecoration: "none",
      "& i": { marginRight: 8 },
    },
    backButton: { extend: (parts.button ?? standardButton(context)).button, marginBottom: 15 },
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(pageHeader);
