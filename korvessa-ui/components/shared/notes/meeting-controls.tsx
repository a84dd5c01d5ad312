/*
 * Shows a link that opens the member's notes on a meeting in a modal. The text is held by useNote
 * out here and not in the modal, so it outlasts closing it. Opening first takes up the newest
 * draft; a finished save closes the modal, and closing it with unsaved text brings a notice.
 */
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { Icon } from "korvessa-ui/components/shared/icon";
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { NoteForm } from "korvessa-ui/components/shared/notes/form";
import { DOWNLOAD_HELP } from "korvessa-ui/components/shared/notes/help-text";
import { useNote } from "korvessa-ui/components/shared/notes/use-note";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { MeetingNotesContainer } from "korvessa-ui/containers/shared/notes/meeting";
import type { MeetingNotes } from "korvessa-ui/containers/shared/notes/meeting";
import { showFailed } from "korvessa-ui/notifications/notices";
import { Suspense, useEffect, useEffectEvent, useState } from "korvessa-vendor/react";

/**
 * Rendered only while the notes are open. Its Suspense has no fallback, so the link stands alone
 * until the code has loaded.
 */
const Modal = lazyPart(() => import("korvessa-ui/components/shared/kit/modal"));

type Props = MeetingNotes &
  Readonly<{
    styleName: StyleName;
    className?: string;
    excludeButtonIcon?: boolean;
    excludeButtonStyles?: boolean;
  }>;

/** Opens the member's notes on a meeting from its controls. */
export const MeetingNotesControls = MeetingNotesContainer(function MeetingNotesControls({
  styleName,
  className = "m-outline",
  excludeButtonIcon = false,
  excludeButtonStyles = false,
  meetingId,
  note,
  save,
}: Props) {
  const [isOpen, setIsOpen] = useState(false);
  const close = (): void => setIsOpen(false);
  const form = useNote({
    name: `note ${meetingId}`,
    stored: note?.notes ?? "",
    // The modal closes only when the save calls back; until then it stays open with the text in
    // it.
    save: (text, onDone) =>
      save(text, () => {
        onDone();
        close();
      }),
  });
  const open = (): void => {
    // Another form for the same meeting may have kept a newer draft since this one was mounted.
    form.resume();
    setIsOpen(true);
  };
  // Reads the form as it is at the moment of closing. Were the form a dependency of the effect
  // below, the cleanup would run, and warn, while somebody is still typing. A text that has been
  // sent but not yet answered is not reported.
  const tellUnsaved = useEffectEvent(() => {
    // It is found here again, but not on other devices, nor once this window is closed.
    if (form.isUnsaved) showFailed('Your notes are not saved yet. Open them again and choose "Save".');
  });
  // On phones many go back to close them, and leave the page with it.
  useEffect(() => (isOpen ? () => tellUnsaved() : undefined), [isOpen]);
  return (
    <>
      <AppLink {...styleName(excludeButtonStyles ? null : "button", className)} onClick={open}>
        {!excludeButtonIcon && <Icon name="far fa-sticky-note" />}
        <span>Notes</span>
      </AppLink>
      {isOpen && (
        <Suspense>
          <Modal open title="Notes" footer={null} wrapClassName="form-modal" onCancel={close}>
            <div {...styleName("requestInformation")} data-cy="meeting-notes-popup">
              <NoteForm
                {...form}
                helpText={DOWNLOAD_HELP}
                inputStyleName={styleName("requestInformationText")}
                buttonStyleName={styleName("requestInformationSend")}
                buttonText="Save"
              />
            </div>
          </Modal>
        </Suspense>
      )}
    </>
  );
});
