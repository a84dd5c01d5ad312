import { contentBoxOf, boxOf } from "korvessa-styles/styles/building-blocks";
import kit from "korvessa-styles/styles/kit";
import { flexCenter } from "korvessa-styles/styles/mixins";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { Rule, SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";
import { backgroundUnder, setOff } from "korvessa-styles/styles/utils/helpers";
import {
  BANNER_ADD_ITEM_SHAPE_TYPES as SHAPES,
  BANNER_ADD_ITEM_SIZE_HEIGHT_RATIO as HEIGHT_RATIOS,
  BANNER_ADD_ITEM_SIZE_MAX_WIDTHS as MAX_WIDTHS,
  BANNER_ADD_ITEM_SIZE_TYPES as SIZES,
} from "korvessa-utilities/constants/banner-ad";

type Size = keyof typeof MAX_WIDTHS;

/** The largest picture of an item, in pixels. */
export function getBannerMaxDimensions(
  size: Size,
  shape: string,
): Readonly<{ maxWidth: number; maxHeight: number }> {
  const maxWidth = MAX_WIDTHS[size];
  const ratio = shape === SHAPES.WIDE ? HEIGHT_RATIOS[size] : 0.9;
  return { maxWidth, maxHeight: Math.round(maxWidth * ratio) };
}

function sized(size: Size, shape: string): Rule {
  const { maxWidth, maxHeight } = getBannerMaxDimensions(size, shape);
  return { height: maxHeight, "& img": { maxWidth, maxHeight } };
}

/** How much room the bars take. */
const DOTS = 20;

const FIXED_SIZES = Object.values(SIZES).filter((size) => size !== SIZES.FULL);

/** Advertisements that take turns, with a bar below them for each. */
function bannerAd(context: StyleContext): SheetDefinition {
  const { settings, theme } = context;
  const backgroundColor = backgroundUnder(context);
  // Through a transparent background the page is seen.
  const seen = backgroundColor === "transparent" ? theme.colors.backgroundColor : backgroundColor;
  if (!seen) throw new Error("There is no background for the banner's dots");
  return {
    "@global": { ".group-layout": {} },
    section: { ...boxOf(settings), backgroundColor },
    container: {
      ...contentBoxOf(settings),
      position: "relative",
      minHeight: settings.minHeight,
      maxHeight: settings.maxHeight,
      textAlign: settings.alignment,
      // The bars hang below the pictures, where the widget's own edge may be too narrow for them.
      [`&:has(${kit.carouselDots})`]: {
        marginBottom: `max(0px, ${DOTS}px - ${settings.paddingBottom ?? "0px"})`,
      },
      // What is out of sight is out of the keyboard's way too, once it has slid away.
      [`& ${kit.carouselSlide}:not(${kit.carouselActive})`]: {
        visibility: "hidden",
        transition: "visibility 0s 0.5s",
      },
      [`& ${kit.carouselDots}`]: {
        bottom: -DOTS,
        height: DOTS,
        "& li": {
          width: 24,
          height: 20,
          borderRadius: 0,
          "&:after": { display: "none" },
          "& button": {
            boxSizing: "border-box",
            width: "100%",
            height: 20,
            padding: "10px 0",
            background: "transparent",
            borderRadius: 0,
            opacity: 0.5,
            boxShadow: `inset 0 -3px 0 0 ${setOff(seen, 0.45, 0.3)}`,
            // The kit's own rules for it would hide the ring of the page.
            "&:focus-visible": { opacity: 1, outline: "var(--focus)", outlineOffset: 0 },
          },
        },
        [`& ${kit.carouselActive}`]: { width: 32, "& button": { opacity: 1 } },
      },
    },
    slide: { verticalAlign: "top" },
    slideContent: {
      ...flexCenter(),
      padding: "0 20px",
      "& img": { width: "100%", height: "100%", objectFit: "contain" },
      ...Object.fromEntries(
        FIXED_SIZES.flatMap((size) => [
          [`&.m-${size}`, sized(size, SHAPES.WIDE)],
          [`&.m-${size}.m-tall`, sized(size, SHAPES.TALL)],
        ]),
      ),
      [`&.m-${SIZES.FULL}`]: { padding: 0 },
    },
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(bannerAd);
