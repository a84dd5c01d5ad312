/*
 * Builds the rules for a row of pictures, shared by messages and the editor, and a smaller rule
 * that turns the message row into a column. Full screen is a state of one picture: the class
 * m-full-screen on it undoes the limits of the thumbnail, 500 by 350, and swaps which of the two
 * closing parts is shown. Its selector has one class more than that of the thumbnail, so it wins.
 */
import { flexCenter } from "korvessa-styles/styles/mixins";
import type { Rule, StyleContext } from "korvessa-styles/styles/style-module";
import { rgba } from "korvessa-vendor/polished";

/** Where there is no room for a row. */
export const attachmentsGlobal = (): Rule => ({
  "& .attachments": { flexDirection: "column", gap: 10 },
});

/** The pictures that come with a message, in a row, and one of them over the whole screen. */
export function attachments({ settings, theme }: Pick<StyleContext, "settings" | "theme">): Rule {
  const { white, black } = theme.colors;
  // The blocks for one kind of row come after the shared one. In the editor's block the order
  // counts too: border stands before borderTop and borderRadius before the two corners, since a
  // shorthand set later would bring back the top line and the round top.
  return {
    "& .attachments, & .editor-attachments": {
      display: "flex",
      flexWrap: "nowrap",
      gap: 10,
      overflowX: "auto",
      "& .attachment": {
        position: "relative",
        maxWidth: 500,
        maxHeight: 350,
        borderRadius: 3,
        overflow: "hidden",
        cursor: "zoom-in",
      },
      "& .attachment_image": { display: "block", width: "100%", height: "100%", objectFit: "cover" },
      "& .attachment_remove": {
        ...flexCenter(),
        position: "absolute",
        top: 0,
        right: 0,
        width: 20,
        height: 20,
        backgroundColor: rgba(white, 0.75),
        color: black,
        cursor: "pointer",
        "&:hover": { backgroundColor: rgba(white, 0.5) },
      },
      "& .attachment_fs-close": { display: "none" },
      "& .attachment.m-full-screen": {
        ...flexCenter(),
        position: "fixed",
        inset: 0,
        zIndex: 200,
        maxWidth: "none",
        maxHeight: "none",
        borderRadius: 0,
        backgroundColor: rgba(white, 0.9),
        cursor: "zoom-out",
        "& .attachment_image": { width: "auto", height: "auto", maxWidth: "100%", maxHeight: "100%" },
        "& .attachment_fs-close": { display: "block" },
        "& .attachment_close": { display: "none" },
      },
    },
    "& .attachments": { marginTop: 10 },
    // It ends the editor's frame.
    "& .editor-attachments": {
      marginTop: 0,
      padding: 10,
      border: `1px solid ${rgba(settings.fontColor, 0.25)}`,
      borderTop: "none",
      borderRadius: settings.borderRadius,
      borderTopLeftRadius: 0,
      borderTopRightRadius: 0,
    },
  };
}
