/*
 * Draws the text area, the warning, the help and the button of a note, and keeps no text itself:
 * the note comes in as a prop and each change goes out through setNote. What useNote returns can
 * be spread into it as it is; the members it does not name are left aside.
 */
import Button from "korvessa-ui/components/forms/fields/button";
import TextArea from "korvessa-ui/components/forms/fields/text-area";
import type { PartProps } from "korvessa-ui/composers/with-widget-data/get-css-styles-builder";
import { useId } from "korvessa-vendor/react";
import type { ReactNode } from "korvessa-vendor/react";

type Props = Readonly<{
  note: string;
  /**
   * Gets an empty string when the field reports no text, so the note stays a string.
   */
  setNote: (note: string) => void;
  onSave: () => void;
  /** Another text that was saved since this one was begun. */
  elsewhere: string;
  /** Adds it to this one. */
  onTake: () => void;
  helpText?: ReactNode;
  inputStyleName?: PartProps;
  buttonStyleName?: PartProps;
  buttonText?: string;
}>;

/** Where somebody writes something down for themselves. */
export function NoteForm({
  note,
  setNote,
  onSave,
  elsewhere,
  onTake,
  helpText,
  inputStyleName,
  buttonStyleName,
  buttonText = "Save Note",
}: Props) {
  // Ties the help text to the field for screen readers, and stays distinct when several forms
  // stand on one page.
  const helpId = useId();
  return (
    <>
      <TextArea
        {...inputStyleName}
        rows={8}
        value={note}
        onChange={(text) => setNote(text ?? "")}
        placeholder="Enter your notes here"
        aria-label="Notes"
        aria-describedby={helpId}
      />
      {elsewhere && (
        <div className="form-alert m-warning" role="status">
          <p className="form-alert_message">
            This note has been changed elsewhere. Your text would take the place of this one:
          </p>
          <blockquote>{elsewhere}</blockquote>
          <button type="button" className="button m-small m-secondary" onClick={onTake}>
            Keep both
          </button>
        </div>
      )}
      <p id={helpId} className="app-help-text m-field l-mt-0">
        {helpText}
      </p>
      <Button {...buttonStyleName} isAppButton type="button" onClick={onSave}>
        <span data-cy="send-request">{buttonText}</span>
      </Button>
    </>
  );
}
