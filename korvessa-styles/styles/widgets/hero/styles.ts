/*
 * Lays a centred container with texts and a button over a picture that fills the section. The
 * picture is taken out of the flow and stacked at 0, the container at 1, so the texts stay on top
 * and only they take part in the centring. Heights and letter sizes shrink in two steps with the
 * width of the layout. The button styles may come from the caller.
 */
import { contentBoxOf, fontFor, marginOf, paddingOf } from "korvessa-styles/styles/building-blocks";
import { flexCenter, maxLayoutWidth } from "korvessa-styles/styles/mixins";
import button from "korvessa-styles/styles/shared/button";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { Parts, SheetWith, StyleContext } from "korvessa-styles/styles/style-module";
import { calc } from "korvessa-styles/styles/utils";
import { smartColor } from "korvessa-styles/styles/utils/helpers";
import variables from "korvessa-styles/styles/variables";

/**
 * Wherever both limits are used, the mobile rule comes after the tablet one: a narrow page can
 * meet both, and the later rule must win.
 */
const { mobile, tablet } = variables.mediaSizes;

/**
 * Naming the parts lets the compiler report one that is missing from the sheet.
 */
type Part = "section" | "background" | "container" | "title" | "headline" | "action";

/** A large picture with a title, subtitles and a call to action on it. */
function hero(
  context: StyleContext,
  parts: Parts<{ button: SheetWith<"button"> }> = context,
): SheetWith<Part> {
  // The two heading colours go to smartColor as the theme's suggestion, along with the name of the
  // setting, so that a background people have set can still lead to another colour.
  const { settings, userSettings } = parts;
  const { alignment, headingFontColor, headingFontSize, subheadingFontColor, subheadingFontSize } = settings;
  // A height that people have set replaces each of the three steps, not only the first: with
  // 300px, the 550px, 475px and 400px all become 300px.
  const atLeast = (height: string) => ({ minHeight: userSettings.minHeight ?? height });
  // Must be spread after the font, whose size applies to wide pages. A heading of 54px becomes
  // 43.2px on tablet and 36px on mobile widths.
  const shrinking = (size: string | undefined) => ({
    ...maxLayoutWidth(tablet, { fontSize: calc(`${size} / 1.25`) }),
    ...maxLayoutWidth(mobile, { fontSize: calc(`${size} / 1.5`) }),
  });
  // The m-fit class drops the minimum height, m-large sets the stepped one. Pictures marked
  // transparent are shown at 0.45, and in print the picture is paler still at 0.25.
  return {
    section: {
      ...flexCenter(),
      ...marginOf(settings),
      ...paddingOf(settings),
      position: "relative",
      width: settings.widgetWidth,
      backgroundColor: settings.backgroundColor,
      backgroundPosition: "center",
      overflow: "hidden",
      "&.m-fit": { minHeight: "0" },
      "&.m-large": {
        ...atLeast("550px"),
        ...maxLayoutWidth(tablet, atLeast("475px")),
        ...maxLayoutWidth(mobile, atLeast("400px")),
      },
    },
    background: {
      position: "absolute",
      top: 0,
      left: 0,
      zIndex: 0,
      width: "100%",
      height: "100%",
      objectFit: "cover",
      "&.transparent": { opacity: "0.45" },
      // All letters are dark on paper.
      "@media print": { opacity: "0.25" },
    },
    container: { ...contentBoxOf(settings), position: "relative", zIndex: 1, textAlign: alignment },
    title: {
      ...fontFor("heading", settings),
      ...shrinking(headingFontSize),
      marginBottom: 0,
      color: smartColor(parts, "headingFontColor", { colorThemeSetting: headingFontColor }),
      textAlign: alignment,
    },
    headline: {
      ...fontFor("subheading", settings),
      ...shrinking(subheadingFontSize),
      marginTop: "0.25em",
      color: smartColor(parts, "subheadingFontColor", { colorThemeSetting: subheadingFontColor }),
      textAlign: alignment,
    },
    action: {
      extend: (parts.button ?? button(context)).button,
      margin: "1.5em auto 0",
      "&.m-none": { display: "none" },
    },
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(hero);
