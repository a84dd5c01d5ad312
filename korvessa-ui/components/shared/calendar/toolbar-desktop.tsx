/*
 * Lays out the toolbar for wide screens from what the common toolbar hands it, and keeps no state
 * of its own. The buttons that move through time are left out for the active days, and those for
 * the views appear only if there is more than one to choose from. The moving handlers already know
 * their direction, while a view button passes its own name to `onView`.
 */
import type { LayoutProps } from "korvessa-ui/components/shared/calendar/toolbar";
import {
  AGENDA_VIEWS_TYPES,
  CALENDAR_VIEWS_CONFIGS,
  CALENDAR_VIEWS_TYPES,
} from "korvessa-utilities/constants/agenda";
import { clsx } from "korvessa-vendor/clsx";

/**
 * Both the mark on the button and the choice made by a click use this value, so they cannot
 * disagree.
 */
const TILES = AGENDA_VIEWS_TYPES.TILES.value;

/** Moves through time, and chooses how much of it is seen. */
export const DesktopCalendarToolbar = ({
  label,
  localizer: { messages },
  view,
  views,
  onView,
  agendaView,
  setAgendaView,
  hasViewSwitch = true,
  goToToday,
  goToPrevious,
  goToNext,
}: LayoutProps) => (
  <div className="rbc-toolbar m-desktop">
    {view !== CALENDAR_VIEWS_TYPES.ACTIVE_DAYS && (
      <span className="rbc-btn-group">
        <button type="button" onClick={goToToday}>
          {messages.today}
        </button>
        <button type="button" onClick={goToPrevious}>
          {messages.previous}
        </button>
        <button type="button" onClick={goToNext}>
          {messages.next}
        </button>
      </span>
    )}
    {hasViewSwitch && (
      <span className="rbc-btn-group">
        <button
          type="button"
          className={clsx(agendaView === TILES && "active")}
          onClick={() => setAgendaView?.(TILES)}
        >
          Tile View
        </button>
      </span>
    )}
    {label}
    {views.length > 1 && (
      <span className="rbc-btn-group">
        {views.map((name) => (
          <button
            key={name}
            type="button"
            className={clsx(name === view && "rbc-active")}
            aria-pressed={name === view}
            onClick={() => onView(name)}
          >
            {CALENDAR_VIEWS_CONFIGS[name]}
          </button>
        ))}
      </span>
    )}
  </div>
);
