import button from "korvessa-styles/styles/shared/button";
import forms from "korvessa-styles/styles/shared/forms";
import { requestInfo } from "korvessa-styles/styles/shared/request-info";
import type { SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";

/** What members write down for themselves: in a dialog, on the page of a meeting, and beside a call. */
const notes = (context: StyleContext): SheetDefinition => ({
  ...requestInfo(context),
  inlineNotes: { extend: forms(context), margin: "var(--space-4) 0" },
  inlineNotesText: { width: "100%", marginBottom: "var(--space-2)" },
  inlineNotesSend: { extend: button(context).button },
  noteTabHeader: { paddingBottom: "var(--space-2)", fontWeight: "600" },
  leadPerson: { marginBottom: "var(--space-4)" },
});

export default notes;
