/*
 * Uses the notifications sheet from parts when there is one, and otherwise builds the shared one
 * from the context; the two are not merged.
 */
import standardNotifications from "korvessa-styles/styles/shared/notifications";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { Parts, SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";

const notifications = (
  context: StyleContext,
  parts: Parts<{ notificationsStyles: SheetDefinition }> = context,
): SheetDefinition => parts.notificationsStyles ?? standardNotifications(context);

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(notifications);
