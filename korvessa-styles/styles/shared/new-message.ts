/*
 * Gives the writing form its layout and, separately, the fixed light colours it takes in a modal.
 * The first rule is built from the whole context, since the editor, the attachments, the input and
 * the button are derived from it; the second needs only the theme's colours. Both return selectors
 * that hang below a parent rule. The modal's selectors lie one class deeper, so under the same
 * parent they outweigh the form's own.
 */
import kit from "korvessa-styles/styles/kit";
import { attachments } from "korvessa-styles/styles/shared/attachments";
import button from "korvessa-styles/styles/shared/button";
import { defaultInput } from "korvessa-styles/styles/shared/forms";
import { richTextEditorStyles } from "korvessa-styles/styles/shared/rich-text-editor";
import type { Rule, StyleContext } from "korvessa-styles/styles/style-module";

/**
 * A missing colour comes back unchanged, so it never turns into the text "undefined !important";
 * "#fff" becomes "#fff !important".
 */
const important = (value: string | undefined): string | undefined => value && `${value} !important`;

/** The form in which a message is written. */
export const newMessage = (context: StyleContext): Rule => ({
  "& .new-message": { extend: [richTextEditorStyles(context), attachments(context)], textAlign: "left" },
  "& .new-message_header": { marginBottom: 15, fontWeight: "600" },
  "& .new-message_form": { display: "flex", gap: 15 },
  "& .new-message_avatar": {
    flex: "none",
    width: 38,
    height: 38,
    borderRadius: context.settings.portraitShape,
    objectFit: "cover",
  },
  "& .new-message_fieldset": { flex: "1 1 0", minWidth: 0, margin: 0, padding: 0, border: "none" },
  "& .new-message_recipients, & .new-message_subject": { marginBottom: 10 },
  "& .new-message_subject input": defaultInput(context),
  "& .new-message_content.field": { marginBottom: 0 },
  // A line that grows, with room for the button that adds pictures.
  "& .new-message.m-short .text-editor_area.input": { borderRadius: 20, padding: "9px 44px 9px 16px" },
  "& .new-message_footer": {
    display: "flex",
    alignItems: "center",
    justifyContent: "space-between",
    gap: 10,
    marginTop: 10,
    "& button[type=submit]": { extend: button(context).button },
  },
});

/** The same form in its modal, which is light in every theme. */
export function newMessageModal({ theme: { colors } }: Pick<StyleContext, "theme">): Rule {
  const { white, gray, gray300, gray600 } = colors;
  // Ground, border and text change together, so that a dark theme's light text does not end up on
  // the white ground.
  const light = { backgroundColor: white, borderColor: gray300, color: gray600 };
  // The doubled brackets are a computed key around an array: five selectors become one list, each
  // with its own "&" to stay inside the modal.
  return {
    "& .new-message_modal": {
      [`& ${kit.modalBody}`]: { padding: 0 },
      [`& ${kit.modalHeader}`]: { border: "none" },
      "& .new-message_avatar": { display: "none" },
      [[
        "& .new-message_form",
        "& .editor-content",
        "& .new-message_subject input",
        "& .new-message_content textarea",
        "& .new-message_footer",
      ].join(", ")]: light,
      [`& .new-message_recipients ${kit.select}`]: { backgroundColor: white, border: `1px solid ${gray300}` },
      [`& ${kit.selectItem}`]: { backgroundColor: important(gray), color: important(white) },
      [`& ${kit.selectItemRemove}`]: { color: important(white) },
      "& .editor-toolbar button i": { color: important(gray600) },
    },
  };
}
