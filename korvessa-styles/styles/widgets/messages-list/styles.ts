/*
 * Builds the style sheet of a discussion board, with an index of threads beside the open one.
 * messagesList lays out section, container and columns from the settings, and takes five pieces
 * either from parts or, where parts has none, from the shared styles. Within each object a later
 * spread wins over the same key before it, so the order of the spreads decides which rules hold.
 */
import { boxOf, contentWidthOf, fontFor, heightsOf } from "korvessa-styles/styles/building-blocks";
import { maxWidth } from "korvessa-styles/styles/mixins";
import { emptyState as standardEmptyState } from "korvessa-styles/styles/shared/empty-state";
import {
  messagesListContainer,
  messagesListGeneral,
  messagesListGlobal,
  messagesListSection,
} from "korvessa-styles/styles/shared/messages-list";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { Parts, Rule, SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";
import { smartColor } from "korvessa-styles/styles/utils/helpers";
import variables from "korvessa-styles/styles/variables";
import { darken } from "korvessa-vendor/polished";

const { mobile } = variables.mediaSizes;

/**
 * The pieces a caller may hand in instead of the shared ones. Each of the three rules goes into a
 * single entry, while the two sheet definitions bring whole classes, which replace classes of the
 * same name listed before them.
 */
type Sheets = {
  emptyState: SheetDefinition;
  messagesListGlobalStyles: Rule;
  messagesListSectionStyles: Rule;
  messagesListContainerStyles: Rule;
  messagesListGeneralStyles: SheetDefinition;
};

/**
 * Both values have to change together, because the section sets --board-below to its bottom
 * padding. The zero keeps its unit, as calc() cannot subtract a bare 0 from a length.
 */
const INBOX_ALONE: Rule = { "&:has(.inbox)": { padding: 0, "--board-below": "0px" } };

/** The discussion board of a forum: its threads, and beside them the one that is open. */
export function messagesList(context: StyleContext, parts: Parts<Sheets> = context): SheetDefinition {
  // The settings come from parts, but isMobile and the shared fallbacks from context. A ground
  // that people chose for this widget is used unchanged; an inherited or default one loses 0.03 of
  // its lightness, so that white (#ffffff) becomes #f7f7f7.
  const { settings, userSettings, userInheritedSettings, inheritedSettings } = parts;
  return {
    "@global": parts.messagesListGlobalStyles ?? messagesListGlobal(context),
    section: {
      ...boxOf(settings),
      // What fills the page leaves this free.
      "--board-below": settings.paddingBottom,
      backgroundColor:
        userSettings.backgroundColor ??
        darken(
          0.03,
          userInheritedSettings.backgroundColor ??
            inheritedSettings.backgroundColor ??
            settings.backgroundColor,
        ),
      backgroundRepeat: settings.backgroundRepeat,
      backgroundSize: settings.backgroundSize,
      color: smartColor(parts),
      fontFamily: settings.fontFamily,
      fontSize: settings.fontSize,
      ...(parts.messagesListSectionStyles ?? messagesListSection(context)),
      // On a phone the inbox is the page, also on its side.
      ...(context.isMobile ? INBOX_ALONE : maxWidth(mobile, INBOX_ALONE)),
    },
    container: {
      ...contentWidthOf(settings),
      ...heightsOf(settings),
      position: "relative",
      margin: "0 auto",
      padding: 0,
      textAlign: "left",
      "& .board_title": {
        ...fontFor("heading", userSettings),
        margin: "0 0 var(--space-5)",
        color: smartColor(parts, "headingFontColor", { colorThemeSetting: settings.headingFontColor }),
      },
      ...(parts.messagesListContainerStyles ?? messagesListContainer(context)),
    },
    body: {},
    // On a phone the index and the open thread take turns.
    index: { flex: context.isMobile ? "1 1" : "0 0 400px", minWidth: 0, maxWidth: "100%" },
    threadContent: {
      flex: "1 1",
      paddingLeft: context.isMobile ? 0 : "30px",
      ...maxWidth(mobile, { paddingLeft: 0 }),
    },
    header: {
      display: "flex",
      alignItems: "center",
      marginBottom: "20px",
      "&.m-inbox": {
        "& .back": { flexGrow: 1 },
        "& ~ .new-message": {
          margin: "25px 0 0 0 !important",
          "& .form": { backgroundColor: darken(0.07, inheritedSettings.backgroundColor) },
        },
      },
    },
    ...(parts.messagesListGeneralStyles ?? messagesListGeneral(context)),
    ...(parts.emptyState ?? standardEmptyState(context)),
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(messagesList);
