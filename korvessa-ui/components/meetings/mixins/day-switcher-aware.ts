/*
 * Computes one extra prop, daySwitcherVisible, from the list's sorting, its size and the number of
 * public days. The conditions are joined, so a single one that fails hides the tabs.
 */
import { adds } from "korvessa-ui/util/compose/composer";
import { _console } from "korvessa-utilities/common/console";
import { AGENDA_VIEWS_TYPES, getAgendaView } from "korvessa-utilities/constants/agenda";
import type { Sort } from "korvessa-utilities/constants/filter-targets";
import { SORT_ORDER } from "korvessa-utilities/constants/sfs";

const { TILES } = AGENDA_VIEWS_TYPES;

type Needed = Readonly<{
  /** The meeting whose own meetings are listed. */
  parentId?: string | null | undefined;
  calendar?: Readonly<{ publicMeetingsDays?: readonly unknown[] | undefined }> | null | undefined;
  sortBy?: readonly Sort[] | undefined;
  filterCount?: number | undefined;
  agendaView?: string | null | undefined;
}>;

/**
 * Both minimums must be exceeded, while the maximum may be reached: with a minCount of 15, 15
 * meetings show no tabs and 16 may.
 */
type Limits = Readonly<{ minCount?: number; minDayCount?: number; maxDayCount?: number }>;

/** Tells an agenda whether tabs lead through its days: those of several days, with many meetings, in their order. */
export const daySwitcherAware = ({
  minCount = 15,
  minDayCount = TILES.minDayCount,
  maxDayCount = TILES.maxDayCount,
}: Limits = {}) =>
  adds("daySwitcherAware", (props: Needed) => {
    // Just the first sort key counts. Without any sorting it is undefined, and the tabs stay
    // hidden.
    const { parentId, calendar, sortBy: [first] = [], filterCount = 0, agendaView } = props;
    const dayCount = calendar?.publicMeetingsDays?.length ?? 0;
    // The warning depends on the number of days alone, whatever the other conditions say.
    if (dayCount > maxDayCount) _console.warn("Could not render day switcher.");
    return {
      daySwitcherVisible:
        !parentId &&
        first?.field === "startsAt" &&
        first.order === SORT_ORDER.ASCENDING &&
        dayCount > minDayCount &&
        dayCount <= maxDayCount &&
        filterCount > minCount &&
        getAgendaView(agendaView).hasDaySwitcher,
    };
  });
