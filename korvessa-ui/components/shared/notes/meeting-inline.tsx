import { NoteForm } from "korvessa-ui/components/shared/notes/form";
import { DOWNLOAD_HELP } from "korvessa-ui/components/shared/notes/help-text";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { MeetingNotesContainer } from "korvessa-ui/containers/shared/notes/meeting";
import type { MeetingNotes } from "korvessa-ui/containers/shared/notes/meeting";
import { useState } from "korvessa-vendor/react";

type Props = MeetingNotes & Readonly<{ styleName: StyleName }>;

/** The member's notes on a meeting, on its page. */
export const MeetingNotesInline = MeetingNotesContainer(function MeetingNotesInline({
  styleName,
  note: stored,
  save,
}: Props) {
  const [note, setNote] = useState(stored?.notes ?? "");
  return (
    <div {...styleName("inlineNotes")} data-cy="meeting-notes-popup">
      <NoteForm
        note={note}
        setNote={setNote}
        onSave={() => save(note)}
        helpText={DOWNLOAD_HELP}
        inputStyleName={styleName("inlineNotesText")}
        buttonStyleName={styleName("inlineNotesSend", "m-outline")}
      />
    </div>
  );
});
