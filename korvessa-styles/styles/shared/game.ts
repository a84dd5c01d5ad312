import { boxOf, fontOf } from "korvessa-styles/styles/building-blocks";
import { ON_ACCENT } from "korvessa-styles/styles/look";
import type { Rule, SheetWith, StyleContext } from "korvessa-styles/styles/style-module";
import { backgroundUnder, smartColor } from "korvessa-styles/styles/utils/helpers";
import { isLight, visibleShade } from "korvessa-utilities/common/color";
import { darken } from "korvessa-vendor/polished";

// What the widgets of a community's game have in common.

export const gameSection = (context: StyleContext): Rule => ({
  ...boxOf(context.settings),
  backgroundColor: context.settings.backgroundColor,
  color: smartColor(context),
});

/** A column that stands at the side where its widget begins. */
export const gameColumn = ({ settings }: Pick<StyleContext, "settings">, heading: Rule): Rule => ({
  display: "flex",
  flexDirection: "column",
  justifyContent: "center",
  width: settings.contentWidth,
  maxWidth: settings.contentMaxWidth,
  minHeight: settings.minHeight,
  maxHeight: settings.maxHeight,
  textAlign: settings.alignment,
  ...heading,
});

/** Where no colour is set the frame is a darker shade of what lies behind it. */
export const gameFrame = (context: StyleContext): Rule => ({
  borderWidth: context.settings.borderWidth,
  borderStyle: context.settings.borderStyle,
  borderColor: context.userSettings.borderColor ?? darken(0.15, backgroundUnder(context)),
});

/** Every theme writes white on its accent. A shadow sets it off from a bright one; on a pale one the letters are dark. */
export function textOnAccent({ theme }: Pick<StyleContext, "theme">, ground: string | undefined): Rule {
  const { white = ON_ACCENT.lightColor } = theme.colors;
  const isWhite = !ground || visibleShade(white, ground) === white;
  return {
    color: isWhite ? white : ON_ACCENT.darkColor,
    fontWeight: "700",
    textShadow: isWhite && ground && isLight(ground) ? "0 0 1px #000000, 0 0 3px rgb(0 0 0 / 80%)" : "none",
  };
}

/** A framed block of text. */
export const gameContent = (context: StyleContext): Rule => ({
  ...gameFrame(context),
  ...fontOf(context.settings),
  color: smartColor(context),
});

/** The titles of a list of activities. */
export const gameHeadings: SheetWith<"headingContainer" | "heading" | "subheading"> = {
  headingContainer: {
    display: "flex",
    flexWrap: "wrap",
    alignItems: "center",
    justifyContent: "space-between",
  },
  heading: { marginBottom: 15, textAlign: "left" },
  subheading: { padding: "15px 0 5px", textAlign: "left" },
};
