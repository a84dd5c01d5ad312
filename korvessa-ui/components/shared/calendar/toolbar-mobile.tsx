/*
 * Lays out the toolbar for small screens: a button on each side of the label, and a menu that
 * leads to the tiles. The menu is there unless `hasViewSwitch` is false, and its item is marked
 * for an agenda view of the tile kind. Without `setAgendaView` a click on it does nothing.
 */
import type { LayoutProps } from "korvessa-ui/components/shared/calendar/toolbar";
import { Icon } from "korvessa-ui/components/shared/icon";
import { ModalOverlayMenu } from "korvessa-ui/components/shared/modal-overlay-menu";
import moment from "korvessa-utilities/common/dates";
import { AGENDA_VIEWS_TYPES, getAgendaView } from "korvessa-utilities/constants/agenda";
import { clsx } from "korvessa-vendor/clsx";

/**
 * Counts from a moment made of the date, so the toolbar's own `date` is not changed. For a
 * Wednesday, -1 gives "Tue" and 1 gives "Thu".
 */
const weekdayBeside = (date: Date, days: number): string => moment(date).add(days, "days").format("ddd");

/** Goes from day to day; the way back to the tiles is in a menu. */
export const MobileCalendarToolbar = ({
  label,
  date,
  agendaView,
  setAgendaView,
  hasViewSwitch = true,
  goToPrevious,
  goToNext,
}: LayoutProps) => (
  <div className="rbc-toolbar m-mobile">
    <button type="button" onClick={goToPrevious}>
      <Icon name="far fa-chevron-left" /> {weekdayBeside(date, -1)}
    </button>
    {label}
    <button type="button" onClick={goToNext}>
      {weekdayBeside(date, 1)} <Icon name="far fa-chevron-right" />
    </button>
    {hasViewSwitch && (
      <ModalOverlayMenu>
        <button
          type="button"
          className={clsx(
            "modalOverlayMenu_item",
            agendaView && getAgendaView(agendaView).isTileKind && "active",
          )}
          aria-label="Change to list view"
          onClick={() => setAgendaView?.(AGENDA_VIEWS_TYPES.TILES.value)}
        >
          Tile View
        </button>
      </ModalOverlayMenu>
    )}
  </div>
);
