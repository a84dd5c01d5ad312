/*
 * Builds the sheet for the list of notifications: the section, the framed container with its tabs,
 * and the list itself, next to the parts of the empty state. The container takes in the rules of
 * tabs and cards, while the list strips the cards of their own border and corners so that they
 * read as rows. One highlight colour serves both the line below the list and the ground of new
 * entries.
 */
import { boxOf, contentBoxOf } from "korvessa-styles/styles/building-blocks";
import kit from "korvessa-styles/styles/kit";
import { child } from "korvessa-styles/styles/mixins";
import { cards } from "korvessa-styles/styles/shared/cards";
import { emptyState } from "korvessa-styles/styles/shared/empty-state";
import tabs from "korvessa-styles/styles/shared/tabs";
import type { SheetWith, StyleContext } from "korvessa-styles/styles/style-module";
import { smartColor } from "korvessa-styles/styles/utils/helpers";
import { rgba } from "korvessa-vendor/polished";

type Part = "emptyState" | "notificationsSection" | "notificationsContainer" | "notificationsWrapper";

/** The parts of the list of notifications. */
function notifications(context: StyleContext): SheetWith<Part> {
  const { settings } = context;
  // The default reads fontColor, which therefore has to stand before it in the pattern. It applies
  // only where the setting is undefined: a black font then gives black at a tenth of its strength.
  const { fontColor, notificationHighlight = rgba(fontColor, 0.1) } = settings;
  // The container is positioned so that the link to the settings is placed against it. That link
  // sits 15 px from the right, and the 48 px kept free by the tabs leave it 33 px.
  return {
    ...emptyState(context),
    notificationsSection: { ...boxOf(settings), backgroundColor: settings.backgroundColor },
    notificationsContainer: {
      extend: [tabs(context), cards(context)],
      ...contentBoxOf(settings),
      minHeight: settings.minHeight,
      marginTop: context.isMobile ? 0 : "var(--space-5)",
      position: "relative",
      borderWidth: settings.borderWidth,
      borderStyle: settings.borderStyle,
      borderColor: settings.borderColor,
      textAlign: settings.alignment,
      // The frame touches the screen's edge on phones, the tabs do not.
      [`& > ${kit.tabs} > ${kit.tabsBar}, & > * > ${kit.tabs} > ${kit.tabsBar}`]: {
        // The link to the settings stands at their end.
        paddingInline: "var(--space-4) 48px",
      },
      "& .notifications-settings": {
        position: "absolute",
        top: 15,
        right: 15,
        zIndex: 1,
        color: smartColor(context),
      },
      // Where the tabs are going to be.
      "& > .tabs-place": { height: 64 },
      ...child(".notificationsWrapper", { borderBottom: `1px solid ${notificationHighlight}` }),
    },
    notificationsWrapper: {
      margin: 0,
      padding: 0,
      listStyle: "none",
      "& .flexcard.m-notification": { border: "none", borderRadius: 0 },
      "& .flexcard.m-new": { backgroundColor: notificationHighlight },
    },
  };
}

export default notifications;
