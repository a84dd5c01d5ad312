/*
 * Builds a menu from pairs of a label and an action, and draws one button for each pair. The
 * actions export a calendar file, export the notes through the store's dispatch, or switch the
 * agenda to its printable view. DaySwitcher passes no personId, so there it is left to
 * currentPersonAware to supply one.
 */
import { exportCalendar } from "korvessa-ui/components/meetings/controls/export-calendar";
import { ModalOverlayMenu } from "korvessa-ui/components/shared/modal-overlay-menu";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import { callExport } from "korvessa-ui/containers/shared/lists/call-export";
import type { AppDispatch } from "korvessa-ui/store-state";
import { AGENDA_VIEWS_TYPES } from "korvessa-utilities/constants/agenda";
import type { AgendaViewType } from "korvessa-utilities/constants/agenda";
import { EXPORT_TYPES } from "korvessa-utilities/constants/export";
import { useDispatch } from "korvessa-vendor/react-redux";

type Props = Readonly<{
  personId?: string | null | undefined;
  isPrivate?: boolean | undefined;
  setAgendaView?: ((view: AgendaViewType) => void) | undefined;
}>;

/** What can be taken along from an agenda: a calendar file, the own notes, paper. */
export const DaySwitcherControls = currentPersonAware()(function DaySwitcherControls({
  personId,
  isPrivate,
  setAgendaView,
}: Props) {
  const dispatch: AppDispatch = useDispatch();
  // An explicit false for isPrivate is still sent; the option is left out just when it is
  // undefined.
  const exportNotes = (): void =>
    callExport({
      dispatch,
      exportType: EXPORT_TYPES.NOTES.value,
      ...(isPrivate !== undefined && { isPrivate }),
    });
  // Without a personId the two personal entries are missing and two of the four remain. The label
  // is also the React key below, so no two entries may share one.
  const entries = [
    ["Export Full Agenda (ics)", () => exportCalendar({ personId, myAgenda: false })],
    ...(personId
      ? ([
          ["Export My Agenda (ics)", () => exportCalendar({ personId, myAgenda: true })],
          ["Download Notes (csv)", exportNotes],
        ] as const)
      : []),
    ["Print agenda", () => setAgendaView?.(AGENDA_VIEWS_TYPES.PRINTABLE.value)],
  ] as const;
  return (
    <ModalOverlayMenu>
      {entries.map(([text, act]) => (
        <button key={text} type="button" className="modalOverlayMenu_item" onClick={act}>
          {text}
        </button>
      ))}
    </ModalOverlayMenu>
  );
});
