/*
 * Styles a form with a full-width text field and a button to send it, using the caller's form and
 * button rules where given. The button floats, so the clearfix on the form is what keeps it inside
 * the form's box.
 */
import { clearfix } from "korvessa-styles/styles/mixins";
import button from "korvessa-styles/styles/shared/button";
import forms from "korvessa-styles/styles/shared/forms";
import type { Parts, Rule, SheetWith, StyleContext } from "korvessa-styles/styles/style-module";

type Sheet = SheetWith<"requestInformation" | "requestInformationText" | "requestInformationSend">;

/** The form in which members ask an exhibitor for information. */
export const requestInfo = (
  context: StyleContext,
  parts: Parts<{ forms: Rule; button: SheetWith<"button"> }> = context,
): Sheet => ({
  requestInformation: { extend: parts.forms ?? forms(context), ...clearfix() },
  requestInformationText: { width: "100%", marginBottom: 10 },
  requestInformationSend: { extend: (parts.button ?? button(context)).button, float: "right", marginTop: 10 },
});
