import { maxWidth } from "korvessa-styles/styles/mixins";
import button from "korvessa-styles/styles/shared/button";
import messageLike from "korvessa-styles/styles/shared/message-like";
import type { Rule, SheetWith, StyleContext } from "korvessa-styles/styles/style-module";
import { calc } from "korvessa-styles/styles/utils";
import { backgroundUnder, setOff, smartColor } from "korvessa-styles/styles/utils/helpers";
import variables from "korvessa-styles/styles/variables";
import { rgba } from "korvessa-vendor/polished";

// A message board has four layouts; these rules are what they have in common.

/** What a page needs around its message boards. */
export const messagesListGlobal = (_context: StyleContext): Rule => ({
  ".group-layout": maxWidth(variables.mediaSizes.tabletM, {
    "& .article": { padding: 15 },
    "& .reply": { marginLeft: 15 },
  }),
});

export const messagesListSection = (context: StyleContext): Rule => ({
  "& .is-empty_heading": { color: smartColor(context), textAlign: "center" },
});

export function messagesListContainer(context: StyleContext): Rule {
  const { settings } = context;
  const { fontSize, portraitShape, borderRadius, linkFontColor } = settings;
  const ground = backgroundUnder(context);
  const color = smartColor(context);
  return {
    ...messageLike(settings),
    "& .article": {
      position: "relative",
      marginBottom: 15,
      padding: 20,
      backgroundColor: ground,
      border: `1px solid ${rgba(color, 0.12)}`,
      borderRadius,
    },
    "& .pinned-article": { borderColor: settings.buttonBackgroundColor },
    "& .profile": { display: "flex", alignItems: "center", gap: 10 },
    "& .avatar-img": { width: 38, height: 38, borderRadius: portraitShape, objectFit: "cover" },
    "& .name": { fontWeight: "600" },
    "& .company, & .message_time, & .message_aside": { fontSize: calc(`${fontSize} - 2`), opacity: 0.7 },
    "& .message_subject": { margin: "10px 0 5px", fontSize: calc(`${fontSize} + 2`), fontWeight: "600" },
    "& .message_body": { overflowWrap: "anywhere" },
    "& .message_footer": { display: "flex", alignItems: "center", gap: 15, marginTop: 10 },
    "& .message_reply, & .message_replies, & .message_meeting-link": {
      color: linkFontColor,
      cursor: "pointer",
    },
    "& .reply": { marginTop: 15, marginLeft: 30 },
    "& .m-chat": {
      display: "block",
      marginBottom: 8,
      padding: "8px 12px",
      backgroundColor: ground && setOff(ground, 0.04, 0.06),
      borderRadius,
    },
    "& .searchInput": { width: "100%" },
  };
}

export const messagesListGeneral = (context: StyleContext): SheetWith<"button"> => button(context);
