/*
 * Draws the controls of the printable agenda views: a way back to the tiles, a switch for
 * descriptions and a print button. The current view decides everything, and a change goes out
 * through setAgendaView.
 */
import { Icon } from "korvessa-ui/components/shared/icon";
import type { SwitchProps } from "korvessa-ui/components/shared/lists/toolbar";
import { AGENDA_VIEWS_TYPES, getAgendaView } from "korvessa-utilities/constants/agenda";

const { TILES, PRINTABLE, PRINTABLE_DESCRIPTION } = AGENDA_VIEWS_TYPES;

/** Leads back from the printable views, and prints. From the others the days' bar and the calendar's lead on. */
export function ToolbarControls({ agendaView, setAgendaView }: SwitchProps) {
  const { isPrintable, showDescription = false } = getAgendaView(agendaView);
  if (!isPrintable) return null;
  // The checkbox holds no state of its own. Its tick follows the current view, so it changes once
  // the parent passes a new agendaView.
  const next = showDescription ? PRINTABLE : PRINTABLE_DESCRIPTION;
  return (
    <div className="toolbar_views">
      <button type="button" className="button m-small m-outline" onClick={() => setAgendaView?.(TILES.value)}>
        <Icon name="far fa-arrow-left" /> Back to the agenda
      </button>
      <label className="toolbar_select">
        <input type="checkbox" checked={showDescription} onChange={() => setAgendaView?.(next.value)} />
        With descriptions
      </label>
      <button type="button" className="button m-small" onClick={() => window.print()}>
        <Icon name="far fa-print" /> Print
      </button>
    </div>
  );
}
