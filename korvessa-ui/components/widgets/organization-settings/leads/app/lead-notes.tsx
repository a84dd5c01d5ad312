/*
 * Shows the latest note about a lead or, to the person the lead is assigned to, a field for a new
 * one. The text lives in a draft named after organisation and lead, while the component's own
 * state holds whether the editor is open. Saving sends the trimmed text through useLeadContact,
 * and a send that succeeds empties the draft and closes the editor. If the lead is deleted
 * meanwhile, the draft is emptied and its text is handed back in a warning.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { show } from "korvessa-ui/actions/flashes";
import { useLeadContact } from "korvessa-ui/components/widgets/organization-settings/leads/app/hooks/use-lead-contact";
import {
  leadDraftName,
  useLeadDraft,
} from "korvessa-ui/components/widgets/organization-settings/leads/app/hooks/use-lead-draft";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { useWhenDeleted } from "korvessa-ui/hooks/use-when-deleted";
import { useDateTimeFormatter } from "korvessa-ui/i18n/use-date-time-formatter";
import type { AppDispatch } from "korvessa-ui/store-state";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { FLASH_WARNING } from "korvessa-utilities/constants/flashes";
import { LEAD_INTERACTIONS_TYPES } from "korvessa-utilities/constants/leads";
import { useState } from "korvessa-vendor/react";
import { useDispatch } from "korvessa-vendor/react-redux";

type Props = Readonly<{
  /** Oldest first. */
  notes?: RecordIn<"leads">["notes"] | undefined;
  currentPersonId: string | null | undefined;
  staffAssignedTo?: string | null | undefined;
  leadId?: string | undefined;
  leadPersonId: string;
  organizationId: string;
  communityId: string;
}>;

/** What the staff has written last about a lead. Who looks after the lead adds to it. */
export const LeadNotes = (props: Props) => (
  // What is being written about one lead never reaches the next.
  <Notes key={`${props.organizationId} ${props.leadPersonId}`} {...props} />
);

type LatestProps = Readonly<{
  note: NonNullable<Props["notes"]>[number];
  communityId: string;
  /** Opens the editor, for who may write. */
  onAdd: (() => void) | undefined;
}>;

function LatestNote({ note, communityId, onAdd }: LatestProps) {
  const format = useDateTimeFormatter();
  const { message, personId, fallBackAuthorName, createdAt } = note;
  // The name is read from the profiles and follows their changes. Without a personId nothing is
  // looked up, and the fallback name or "Unknown" takes its place below.
  const author = useTracker(
    () =>
      personId &&
      getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).findOne({ personId, communityId })?.getFullName(),
    [personId, communityId],
  );
  return (
    <>
      <strong>Last Update:</strong>
      <p>{message}</p>
      <footer>
        <small>
          {author || fallBackAuthorName || "Unknown"} |{" "}
          {createdAt && format(createdAt, { showDate: true, showTime: true })}
        </small>
        {onAdd && (
          <button type="button" className="button m-small" onClick={onAdd}>
            Add new
          </button>
        )}
      </footer>
    </>
  );
}

function Notes({
  notes = [],
  currentPersonId,
  staffAssignedTo,
  leadId,
  leadPersonId,
  organizationId,
  communityId,
}: Props) {
  // Whoever looks at another lead meanwhile finds again what they were writing about this one.
  const draft = leadDraftName({ organizationId, personId: leadPersonId });
  const [note, setNote] = useLeadDraft(draft);
  // A draft found at the first render opens the editor at once; otherwise the latest note would
  // hide it. This start value is read once per lead, because the key in LeadNotes mounts a new
  // component for another one.
  const [isOpen, setIsOpen] = useState(note !== "");
  // While isSending is true the field is read-only and Save is disabled, so the text that is
  // cleared afterwards is the text that was sent.
  const { send, isSending } = useLeadContact({ failed: "Error while saving new note" });
  // Relies on the notes being oldest first. An empty list gives undefined, which leads to the
  // field and not to the note.
  const latest = notes.at(-1);
  // The first check matters for an unassigned lead: with both ids undefined the comparison alone
  // would be true, and somebody without a person id could write.
  const mayWrite = Boolean(currentPersonId) && currentPersonId === staffAssignedTo;

  // Both steps belong together. With isOpen left true the empty field would stay where the latest
  // note should show again.
  const endWriting = (): void => {
    setNote("");
    setIsOpen(false);
  };
  const dispatch = useDispatch<AppDispatch>();
  useWhenDeleted(COLLECTIONS_NAMES.LEADS, leadId, () => {
    // Emptied first, so that no draft is left for a lead that is gone. The constant note still
    // holds the text of this render for the warning below.
    setNote("");
    if (!note.trim()) return;
    const text = "The lead on whom you were writing a note is no longer there. You had written:";
    dispatch(show(text, FLASH_WARNING, draft, false, 0, undefined, note));
  });
  const save = async (): Promise<void> => {
    const lead = { organizationId, personId: leadPersonId, communityId };
    const said = { type: LEAD_INTERACTIONS_TYPES.EDIT.value, note: note.trim() };
    // A send that does not succeed changes nothing here: text and editor stay, and Save can be
    // pressed again.
    if (await send({ ...lead, ...said })) endWriting();
  };

  // The latest note shows if it has a text and the editor is closed. Without an earlier note the
  // field below appears at once, although isOpen is still false.
  if (latest?.message && !isOpen)
    return (
      <div className="lead-details-notes">
        <LatestNote
          note={latest}
          communityId={communityId}
          onAdd={mayWrite ? () => setIsOpen(true) : undefined}
        />
      </div>
    );
  return (
    <div className="lead-details-notes">
      {/* A colleague may take the lead while its note is being written. */}
      {(mayWrite || note !== "") && (
        <>
          <label>
            <strong>New note:</strong>
            <textarea
              className="input"
              rows={3}
              maxLength={5000}
              readOnly={isSending}
              value={note}
              onChange={(event) => {
                setNote(event.target.value);
                // What a colleague writes meanwhile does not take its place.
                setIsOpen(true);
              }}
            />
          </label>
          <footer>
            {isOpen && latest?.message && (
              <button type="button" className="button m-small m-tertiary" onClick={endWriting}>
                Cancel
              </button>
            )}
            <button
              type="button"
              className="button m-small"
              disabled={note.trim() === "" || isSending}
              onClick={() => void save()}
            >
              Save
            </button>
          </footer>
        </>
      )}
    </div>
  );
}
