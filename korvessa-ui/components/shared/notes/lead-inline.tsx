/*
 * Lets staff write a note about a lead beside a call. The last stored message of the lead is
 * watched in the client's collection and given to useNote, which holds the text being written;
 * saving goes through a server method, and the stored text then comes back by the subscription.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { sayWhenLate } from "korvessa-ui/actions/say-when-late";
import { NoteForm } from "korvessa-ui/components/shared/notes/form";
import { useNote } from "korvessa-ui/components/shared/notes/use-note";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { useMethod } from "korvessa-ui/hooks/use-method";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { showDone, showFailed } from "korvessa-ui/notifications/notices";
import type { AppDispatch } from "korvessa-ui/store-state";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { LEAD_INTERACTIONS_TYPES } from "korvessa-utilities/constants/leads";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";
import { useDispatch } from "korvessa-vendor/react-redux";

const HELP =
  "This person and their details has been added to your lead list. All your notes will be saved there as well. Notes can only be viewed by you and your company colleagues. They will not be visible to the person you are meeting with.";

type Props = Readonly<{
  styleName: StyleName;
  /** The call in which the lead is spoken to. */
  talkNowMeeting: Readonly<{ organizationId: string; personId: string; communityId: string }>;
}>;

function LeadNotes({ styleName, talkNowMeeting }: Props) {
  const { organizationId, personId, communityId } = talkNowMeeting;
  // Runs again when the lead changes in the collection, or when the organization or the person
  // does.
  const current = useTracker(() => {
    // Whoever looks after the lead: it may be a colleague.
    const terms = { organizationId, personId };
    subscribe("leads#talkNowLead", terms);
    // The last entry counts as the current one: after "Wants ten" and "Wants twelve" the form gets
    // "Wants twelve". A lead that has not arrived, or has no notes, gives an empty string.
    return getCollection(COLLECTIONS_NAMES.LEADS).findOne(terms)?.notes?.at(-1)?.message ?? "";
  }, [organizationId, personId]);
  const { call } = useMethod("leads#registerLeadInteraction");
  const dispatch = useDispatch<AppDispatch>();
  const save = (note: string, onDone: () => void): void => {
    const type = LEAD_INTERACTIONS_TYPES.EDIT.value;
    const endWaiting = sayWhenLate(dispatch);
    // The waiting ends on success and on failure alike, but onDone is called on success only.
    // After a failure the text therefore still counts as written, and its draft stays.
    call({ organizationId, personId, communityId, note, type })
      .finally(endWaiting)
      .then(
        () => {
          onDone();
          showDone("Note saved");
        },
        (error: unknown) => showFailed(textOf(error, "reason") || textOf(error, "message") || String(error)),
      );
  };
  const form = useNote({ name: `note ${organizationId} ${personId}`, stored: current, save });
  return (
    <div {...styleName("inlineNotes")} data-cy="meeting-notes-popup">
      <NoteForm
        {...form}
        helpText={HELP}
        inputStyleName={styleName("inlineNotesText")}
        buttonStyleName={styleName("inlineNotesSend", "m-outline")}
      />
    </div>
  );
}

/** What an exhibitor's staff writes down about the person whom they are speaking to. The next caller has a form of their own. */
export const LeadNotesInline = (props: Props) => {
  const { organizationId, personId } = props.talkNowMeeting;
  // useNote reads its draft only when it is mounted. Without a new key the text about one person
  // would stay in the form for the next, and be kept under that person's name.
  return <LeadNotes key={`${organizationId} ${personId}`} {...props} />;
};
