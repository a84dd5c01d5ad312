/*
 * Styles messages that stand below each other, with replies indented under them. The main rule
 * takes its colours and sizes from the context and includes the control for likes. The adjustments
 * for tablets and phones need no context and carry no media query, so the caller has to wrap them
 * in one, or they hold at every width.
 */
import { linkColor } from "korvessa-styles/styles/look";
import { buttonReset } from "korvessa-styles/styles/mixins";
import { messageLike } from "korvessa-styles/styles/shared/message-like";
import type { Rule, StyleContext } from "korvessa-styles/styles/style-module";
import { calc } from "korvessa-styles/styles/utils";
import { backgroundUnder, smartColor } from "korvessa-styles/styles/utils/helpers";
import { rgba } from "korvessa-vendor/polished";

/**
 * A reply within a reply moves in by 20 instead of 30. Its selector names two classes and so
 * outdoes the plain .reply, even where a caller gives that another margin: with 15 for the first
 * level, the second stands at 15 + 20 = 35.
 */
export const messageListTablet = (): Rule => ({
  "& .reply .reply, & .reply .message, & .reply > .show-more": { marginLeft: 20 },
  "& .message_reply, & .message_like": { margin: "10px 15px 10px 0" },
});

/** The mark of a message that stays at the top. */
export const messageListPhone = (): Rule => ({
  "& .pinned i, & i.pinned": {
    position: "absolute",
    top: 5,
    right: 8,
    width: 16,
    height: 16,
    fontSize: 12,
    lineHeight: "16px",
    textAlign: "center",
  },
});

/** Messages below each other, with their replies. */
export function messageList(context: StyleContext): Rule {
  const { settings } = context;
  const { fontSize, portraitShape, borderRadius } = settings;
  const ground = backgroundUnder(context);
  // Used for the frame alone, at 12%. The text of a message gets no colour here and inherits the
  // one around it.
  const color = smartColor(context);
  // A framed article is positioned so that the pin, which messageListPhone places absolutely, is
  // measured from its corner.
  return {
    ...messageLike(settings),
    // Lines of a chat and of the inbox have no frame.
    "& .article:not(.m-line)": {
      position: "relative",
      marginBottom: 15,
      padding: 20,
      backgroundColor: ground,
      border: `1px solid ${rgba(color, 0.12)}`,
      borderRadius,
    },
    "& .pinned-article": { borderColor: settings.buttonBackgroundColor },
    "& .avatar-img": { width: 38, height: 38, borderRadius: portraitShape, objectFit: "cover" },
    "& .name": { fontWeight: "600" },
    "& .company, & .message_aside": { fontSize: calc(`${fontSize} - 2`), color: "var(--quiet)" },
    "& .message_subject": { margin: "10px 0 5px", fontSize: calc(`${fontSize} + 2`), fontWeight: "600" },
    "& .message_body": { overflowWrap: "anywhere" },
    "& .message_footer": { display: "flex", alignItems: "center", gap: 15, marginTop: 10 },
    "& .message_reply, & .message_replies, & .message_meeting-link": {
      ...buttonReset(),
      color: linkColor(context),
      cursor: "pointer",
    },
    "& .reply": { marginTop: 15, marginLeft: 30 },
    "& .reply > .show-more": { display: "inline-block", paddingBlock: 8 },
  };
}
