import { notesUpsert } from "korvessa-api/api/notes/methods/upsert";
import { show, STASHED } from "korvessa-ui/actions/flashes";
import { sayWhenLate } from "korvessa-ui/actions/say-when-late";
import { anewFor } from "korvessa-ui/composers/anew-for";
import { withIsConnected } from "korvessa-ui/composers/with-is-connected";
import { forgetDraft, readDraft } from "korvessa-ui/composers/with-redux-form/keep-draft";
import meetingById from "korvessa-ui/containers/helpers/meetings/by-id-data";
import { withIsAllowed } from "korvessa-ui/containers/helpers/permissions/with-is-allowed";
import { useRouteParams } from "korvessa-ui/hooks/use-route-params";
import { useWhenDeleted } from "korvessa-ui/hooks/use-when-deleted";
import { showDone } from "korvessa-ui/notifications/notices";
import type { AppDispatch } from "korvessa-ui/store-state";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import type { Composer } from "korvessa-ui/util/compose/composer";
import { whyFailed } from "korvessa-ui/util/why-failed";
import { _console } from "korvessa-utilities/common/console";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { FLASH_ALERT, FLASH_DELAY, FLASH_INFO, FLASH_WARNING } from "korvessa-utilities/constants/flashes";
import { CRUD, GROUPS, TARGET_ROLES } from "korvessa-utilities/constants/permissions";
import { call } from "korvessa-utilities/lib/ddp/call";
import { once } from "korvessa-vendor/lodash";
import type { ComponentType } from "korvessa-vendor/react";
import { useDispatch } from "korvessa-vendor/react-redux";

type Place = Readonly<{ meetingId: string; isConnected: boolean; stored: string; dispatch: AppDispatch }>;

function saveNotes(
  notes: string,
  onDone: (() => void) | undefined,
  { meetingId, isConnected, stored, dispatch }: Place,
): void {
  const selector = { meetingId };
  const changes = { notes: notes || null };
  const end = once(() => onDone?.());
  const endWaiting = isConnected ? sayWhenLate(dispatch) : undefined;
  const hear = (error: unknown): void => {
    endWaiting?.();
    if (error) {
      _console.error(`Notes error: meetingId=${meetingId}, notes=${notes}`, error);
      dispatch(show(`Error saving notes: ${whyFailed(error)}`, FLASH_ALERT));
      return;
    }
    end();
    showDone("Notes saved");
  };
  // Who has cleared the text has no note any more.
  const note = { selector, changes, doc: selector, ...(!isConnected && { basedOn: stored }) };
  call(notesUpsert.name, note, hear, undefined, { isConnected, tellsRefusal: true });
  if (isConnected) return;
  // The member need not wait, but nothing is saved before the server says so.
  end();
  // It would cover the page, and still say so when the connection is back.
  dispatch(show(STASHED, FLASH_INFO, undefined, false, FLASH_DELAY));
}

/** Gives the member back what they had not saved when the meeting is deleted: nothing else would show it again. */
function giveBack(meetingId: string | undefined, dispatch: AppDispatch): void {
  const name = `note ${meetingId}`;
  const typed = textOf(readDraft(name), "note");
  forgetDraft(name);
  if (!typed) return;
  const text = "The session on which you were taking notes has been deleted. You had written:";
  dispatch(show(text, FLASH_WARNING, name, false, 0, undefined, typed));
}

type Asked = Readonly<{ meetingId: string | undefined; isAllowed: boolean }>;

type Given = Readonly<{ meetingId?: string | undefined }>;

/** Draws the view only on the pages of meetings, and for those who may keep notes. */
function whereNotesAreKept(): Composer<object, Asked>;
function whereNotesAreKept() {
  return (View: ComponentType<Asked>): ComponentType<Asked> =>
    (props: Asked) =>
      props.meetingId && props.isAllowed ? <View {...props} /> : null;
}

export type MeetingNotes = Readonly<{
  meetingId?: string | undefined;
  note?: Readonly<{ notes?: string | undefined }> | undefined;
  save: (notes: string, onDone?: () => void) => void;
}>;

/** Brings what the member has written down about a meeting, by itself the page's, and keeps what they change. */
export const MeetingNotesContainer = compose(
  withIsConnected({ callerName: "meetingNotesContainer" }),
  withIsAllowed({ can: [CRUD.CREATE], group: GROUPS.MEETINGS, target: TARGET_ROLES.NOTES }),
  adds("withMeetingId", ({ meetingId }: Given) => {
    const ofPage = useRouteParams()["meetingId"];
    return { meetingId: meetingId ?? ofPage };
  }),
  whereNotesAreKept(),
  anewFor("meetingId"),
  meetingById(),
  adds(
    "withSave",
    ({
      meetingId,
      isConnected,
      note,
    }: Pick<MeetingNotes, "meetingId" | "note"> & Readonly<{ isConnected: boolean }>) => {
      const dispatch = useDispatch<AppDispatch>();
      useWhenDeleted(COLLECTIONS_NAMES.MEETINGS, meetingId, () => giveBack(meetingId, dispatch));
      const save: MeetingNotes["save"] = (notes, onDone) => {
        if (meetingId)
          saveNotes(notes, onDone, { meetingId, isConnected, stored: note?.notes ?? "", dispatch });
      };
      return { save };
    },
  ),
);
