/*
 * Puts together the rules that message boards share, split by where they apply: around the boards,
 * on the section, in the container and on the button. Only the rules around the boards depend on
 * the width of the window, and they act just inside .group-layout.
 */
import { maxWidth } from "korvessa-styles/styles/mixins";
import button from "korvessa-styles/styles/shared/button";
import {
  attachments,
  attachmentsGlobal,
  messageIndex,
  messageList,
  messageListPhone,
  messageListTablet,
} from "korvessa-styles/styles/shared/messages";
import type { Rule, SheetWith, StyleContext } from "korvessa-styles/styles/style-module";
import { smartColor } from "korvessa-styles/styles/utils/helpers";
import variables from "korvessa-styles/styles/variables";

const { mobile, tabletM } = variables.mediaSizes;

// A message board has four layouts; these rules are what they have in common.

/** What a page needs around its message boards. */
export const messagesListGlobal = (_context: StyleContext): Rule => ({
  ".group-layout": {
    ...maxWidth(tabletM, {
      "& .article:not(.m-line)": { padding: 15 },
      "& .reply": { marginLeft: 15 },
      ...messageListTablet(),
    }),
    ...maxWidth(mobile, { ...attachmentsGlobal(), ...messageListPhone() }),
  },
});

export const messagesListSection = (context: StyleContext): Rule => ({
  "& .is-empty_heading": { color: smartColor(context), textAlign: "center" },
});

/**
 * The spread merges by selector and not in depth: if two of these rules name the same selector,
 * the later one replaces the earlier whole. Keep selectors distinct when adding to any of them.
 */
export const messagesListContainer = (context: StyleContext): Rule => ({
  ...messageList(context),
  ...attachments(context),
  ...messageIndex(context),
  "& .searchInput": { width: "100%" },
});

export const messagesListGeneral = (context: StyleContext): SheetWith<"button"> => button(context);
