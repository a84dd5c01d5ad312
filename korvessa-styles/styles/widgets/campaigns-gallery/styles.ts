/*
 * Draws the gallery as a bordered list of cards inside a section and container sized by the
 * settings. The look comes mostly from shared sheets for headings, cards, notifications, empty
 * states and buttons, all built from the same context, and only the frame and the lines between
 * the cards are written here.
 */
import { boxOf, contentBoxOf } from "korvessa-styles/styles/building-blocks";
import { child } from "korvessa-styles/styles/mixins";
import button from "korvessa-styles/styles/shared/button";
import { cards } from "korvessa-styles/styles/shared/cards";
import { emptyState } from "korvessa-styles/styles/shared/empty-state";
import heading from "korvessa-styles/styles/shared/heading";
import notifications from "korvessa-styles/styles/shared/notifications";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";

/** The bulletins that somebody has received, drawn like their notifications. */
function campaignsGallery(context: StyleContext): SheetDefinition {
  const { settings } = context;
  // The three values draw the frame and are also joined into one line between neighbouring cards,
  // such as "1px solid rgba(0,0,0,0.1)". Each needs a value, as the template would print a missing
  // one as "undefined".
  const { borderWidth, borderStyle, borderColor } = settings;
  // Built once and used twice: its wrapper is extended by the notifications part, and its parts
  // are spread into the sheet.
  const notificationParts = notifications(context);
  // The shared sheets are spread last, so a part of theirs replaces one of the same name written
  // above them.
  return {
    "@global": { ".group-layout": {} },
    section: { ...boxOf(settings), backgroundColor: settings.backgroundColor },
    container: {
      ...contentBoxOf(settings),
      minHeight: settings.minHeight,
      maxHeight: settings.maxHeight,
      textAlign: "left",
      ...child(".emptyState", { padding: 20 }),
      ...heading(context),
    },
    notifications: {
      extend: [cards(context), notificationParts.notificationsWrapper],
      position: "relative",
      borderWidth,
      borderStyle,
      borderColor,
      "& .flexcard + .flexcard": { borderTop: `${borderWidth} ${borderStyle} ${borderColor}` },
      "& .emptyState_heading, & .emptyState_heading_icon": { color: settings.fontColor },
    },
    ...notificationParts,
    ...emptyState(context),
    ...button(context),
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(campaignsGallery);
