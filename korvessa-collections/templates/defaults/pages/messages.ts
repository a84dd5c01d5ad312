/*
 * Defines the inbox and the public discussions, two pages around the same list of messages. The
 * forum mode sets them apart: linked for the inbox, unlinked for the discussions. Both go without
 * a footer.
 */
import { MessagesList } from "korvessa-collections/obj-factories/widget-configs/samples";
import { contentOf, inStyle } from "korvessa-collections/templates/defaults/pages/content";
import {
  type ContentByTheme,
  inAllThemes,
} from "korvessa-collections/templates/defaults/pages/get-content-factory-by-theme";
import {
  routedSystemPage,
  systemPage,
  withoutFooter,
} from "korvessa-collections/templates/defaults/pages/page-template";
import { defineFactory } from "korvessa-utilities/common/factories";
import { WIDGET_MODES } from "korvessa-utilities/constants/messages";
import { TYPES } from "korvessa-utilities/constants/system-pages";

const inbox = defineFactory(MessagesList).option("forumName", "inbox").attr("forumMode", WIDGET_MODES.LINKED);

export const MessagesPrivate = withoutFooter(
  routedSystemPage(TYPES.MESSAGES_PRIVATE, "Inbox", inAllThemes(contentOf(inbox))),
);

/**
 * Sorted by the last activity, which the inbox does not set here.
 */
const discussions = defineFactory(MessagesList)
  .attr("forumMode", WIDGET_MODES.UNLINKED)
  .attr("_sortBy", "lastActivityAt");

/**
 * The entry for GREENCON has to come after the spread, which already holds one for that theme; the
 * other way round, the padding would be lost. The other three themes share the plain content.
 */
const discussionsByTheme: ContentByTheme = {
  ...inAllThemes(contentOf(discussions)),
  GREENCON: contentOf(
    inStyle(discussions, {
      paddingTop: "20px",
      paddingBottom: "20px",
      paddingLeft: "20px",
      paddingRight: "20px",
    }),
  ),
};

export const MessagesPublic = withoutFooter(
  systemPage(TYPES.MESSAGES_PUBLIC, "Discussions", discussionsByTheme),
);
