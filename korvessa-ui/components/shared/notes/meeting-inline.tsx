/*
 * Shows the note form for a meeting directly on the page. The container provides the meeting, its
 * note and the way to save, and useNote stands between them and the form.
 */
import { NoteForm } from "korvessa-ui/components/shared/notes/form";
import { DOWNLOAD_HELP } from "korvessa-ui/components/shared/notes/help-text";
import { useNote } from "korvessa-ui/components/shared/notes/use-note";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { MeetingNotesContainer } from "korvessa-ui/containers/shared/notes/meeting";
import type { MeetingNotes } from "korvessa-ui/containers/shared/notes/meeting";

type Props = MeetingNotes & Readonly<{ styleName: StyleName }>;

/** The member's notes on a meeting, on its page. */
export const MeetingNotesInline = MeetingNotesContainer(function MeetingNotesInline({
  styleName,
  meetingId,
  note,
  save,
}: Props) {
  // The name is the same as in MeetingNotesControls, so a text begun in one is found in the other.
  // Without a stored note it begins empty.
  const form = useNote({ name: `note ${meetingId}`, stored: note?.notes ?? "", save });
  return (
    <div {...styleName("inlineNotes")} data-cy="meeting-notes-popup">
      <NoteForm
        {...form}
        helpText={DOWNLOAD_HELP}
        inputStyleName={styleName("inlineNotesText")}
        buttonStyleName={styleName("inlineNotesSend", "m-outline")}
      />
    </div>
  );
});
