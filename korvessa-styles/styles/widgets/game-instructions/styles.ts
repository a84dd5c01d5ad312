/*
 * Styles a text beside an icon on the shared game section. The container holds the heading and the
 * rich text rules, which a caller may pass ready-made, and the content is a flex row of icon and
 * text. The one decision made here is the text colour, which is adjusted to the ground only if
 * people have chosen neither colour themselves.
 */
import { contentBoxOf, fontOf } from "korvessa-styles/styles/building-blocks";
import { gameSection } from "korvessa-styles/styles/shared/game";
import standardHeading from "korvessa-styles/styles/shared/heading";
import { richTextEditorStyles } from "korvessa-styles/styles/shared/rich-text-editor";
import { rteTextStyles } from "korvessa-styles/styles/shared/rte-text";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { Parts, Rule, SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";
import { smartColor } from "korvessa-styles/styles/utils/helpers";
import { readableShade } from "korvessa-utilities/common/color";

/** The texts of the whole event may have a colour that cannot be read on this widget's own ground. */
function textColor(context: StyleContext): string {
  const { settings, userSettings } = context;
  const color = smartColor(context);
  // Either choice on this very widget counts, the font colour or the background.
  const isChosen = userSettings.fontColor ?? userSettings.backgroundColor;
  // A chosen colour is kept as smartColor gave it, and so is one without a ground to compare with.
  // Otherwise the shade is fitted to the background in the settings, which may be the widget's
  // default one.
  return isChosen || !settings.backgroundColor ? color : readableShade(color, settings.backgroundColor);
}

/** When and how the game is played, beside an icon. */
function gameInstructions(
  context: StyleContext,
  parts: Parts<{ heading: Rule; richTextEditor: Rule }> = context,
): SheetDefinition {
  // In the content, the last child needs minWidth 0: a flex item does not otherwise shrink below
  // its longest word, and a long link would push the row wider than the widget.
  const { settings } = parts;
  return {
    "@global": { ".group-layout": {} },
    section: gameSection(parts),
    container: {
      ...contentBoxOf(settings),
      minHeight: settings.minHeight,
      maxHeight: settings.maxHeight,
      ...(parts.heading ?? standardHeading(context)),
      ...(parts.richTextEditor ?? richTextEditorStyles(context)),
      "& h3, & h5": { textAlign: "left" },
    },
    content: {
      extend: rteTextStyles(parts),
      display: "flex",
      padding: "5px 25px",
      textAlign: "left",
      ...fontOf(settings),
      color: textColor(parts),
      "& > :last-child": { minWidth: 0, overflowWrap: "anywhere" },
      "& .play-period": { margin: "0.35rem 0", textAlign: "left" },
    },
    icon: {
      marginRight: "1.75rem",
      "& i": { color: settings.activeFontColor, fontSize: "2.5rem", fontStyle: "normal" },
    },
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(gameInstructions);
