/*
 * Draws a community's agenda inside a list section: search and filters on top, then either the
 * calendar or the tile view, then a note when not all meetings are loaded. The view in use comes
 * in as agendaView and is changed through setAgendaView, so this component keeps no state of its
 * own. The wrappers in the compose call at the end stand around the component, and what is
 * exported is the wrapped one.
 */
import { daySwitcherAware } from "korvessa-ui/components/meetings/mixins/day-switcher-aware";
import { paginableConfigForMeetingList } from "korvessa-ui/components/paginable/helpers";
import { shouldResetPaginableOnQuickSkip } from "korvessa-ui/components/paginable/reset-on-quick-skip";
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { ListSection } from "korvessa-ui/components/shared/lists/list-frame";
import hoursSkipperAware from "korvessa-ui/components/shared/quick-skipper/hours/quick-skipper-aware";
import type { AgendaProps } from "korvessa-ui/components/widgets/meetings-list/agenda-props";
import { AgendaTileView } from "korvessa-ui/components/widgets/meetings-list/agenda-tile-view";
import { paginable } from "korvessa-ui/composers/paginable/paginable";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import { withElementQueries } from "korvessa-ui/composers/with-element-queries/with-element-queries";
import { withExtraAttributes } from "korvessa-ui/containers/shared/lists/extra-attributes";
import SearchFilterSort from "korvessa-ui/containers/shared/search-filter-sort";
import { useFocusOnChange } from "korvessa-ui/hooks/use-focus-return";
import { compose } from "korvessa-ui/util/compose/composer";
import { AGENDA_VIEWS_TYPES, getAgendaView } from "korvessa-utilities/constants/agenda";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { isAdmin } from "korvessa-utilities/lib/admin/is-admin";
import { Suspense, useEffect, useMemo } from "korvessa-vendor/react";

// Its library is large, and most people stay with the tiles.
const AgendaCalendarView = lazyPart(
  () => import("korvessa-ui/components/widgets/meetings-list/agenda-calendar-view"),
);

/**
 * These are entries, not view names: agendaView and setAgendaView deal in their value field, so
 * compare with CALENDAR.value and not with CALENDAR.
 */
const { CALENDAR, PRINTABLE, TILES } = AGENDA_VIEWS_TYPES;

/** Days and hours lead through an agenda of more meetings than these. */
const MANY = 15;

/** The keys for printing open the agenda as it is to be printed; there they print. */
function usePrintKeys({ agendaView, setAgendaView }: Pick<AgendaProps, "agendaView" | "setAgendaView">) {
  useEffect(() => {
    const listen = (event: KeyboardEvent): void => {
      const isToPrint = (event.ctrlKey || event.metaKey) && event.code === "KeyP";
      // In a printable view the event passes untouched and the browser's own print command runs.
      // In other views the first press switches the view and a second one prints.
      if (!isToPrint || getAgendaView(agendaView).isPrintable) return;
      event.preventDefault();
      setAgendaView(PRINTABLE.value);
    };
    window.addEventListener("keydown", listen);
    // Removal needs the very function that was added. The listener closes over agendaView, so
    // without this step an old one would go on acting for a view that has been left.
    return () => window.removeEventListener("keydown", listen);
  }, [agendaView, setAgendaView]);
}

/** The agenda of an event. */
function MeetingsList(props: AgendaProps) {
  usePrintKeys(props);
  // The element with this ref has tabIndex -1: script can focus it, while the Tab key passes it
  // by.
  const viewRef = useFocusOnChange<HTMLDivElement>(props.agendaView);
  const { agendaView, attributes, community, daySwitcherVisible, meetings, minimized, isLoading } = props;
  const { styleName, tagName, style, sortBy, searchBy, filterCount, totalCount } = props;
  const { onSearchByFields, onSort, onQuickSkip, onClearSearch } = props;
  const searched = useMemo(() => withExtraAttributes(attributes, COLLECTIONS_NAMES.MEETINGS), [attributes]);
  // A missing isLoading counts as loaded. No meetings while loading, or in a community whose list
  // is reset by a quick skip, does not count as empty.
  const isEmpty = meetings.length === 0 && !isLoading && !shouldResetPaginableOnQuickSkip(community);
  // A missing agendaView gets the class of the tiles and also falls to the tile branch. The
  // closing note needs a paginable view with meetings left over: 20 loaded of a filterCount of 45
  // shows it, 45 of 45 does not.
  return (
    <ListSection
      {...{ styleName, tagName, style }}
      className={[
        "widget-meetings-list flexlist-meetings attendee",
        `m-${agendaView ?? TILES.value}-view`,
        props.className,
        minimized && "minimized",
        props.quickSkipperVisible && "with-jumper",
        !daySwitcherVisible && "no-picker no-attributes",
        isEmpty && "m-empty",
      ]}
    >
      <SearchFilterSort
        attributes={searched}
        defaultSorts={sortBy}
        showToggle
        {...{ searchBy, filterCount, totalCount, onSearchByFields, onSort, onQuickSkip, onClearSearch }}
      />
      <div ref={viewRef} tabIndex={-1} role="group" aria-label="Agenda" />
      {agendaView === CALENDAR.value ? (
        <Suspense fallback={<div className="loading" />}>
          <AgendaCalendarView {...props} />
        </Suspense>
      ) : (
        <AgendaTileView {...props} />
      )}
      {getAgendaView(agendaView).paginable && meetings.length < filterCount && (
        <p className="print-rest">
          These are {meetings.length} of {filterCount}. “Print agenda”, in the menu beside the days, has all.
        </p>
      )}
    </ListSection>
  );
}

/**
 * Both skipping aids get the same threshold, so they go by one count. The pagination config is
 * built once, as the module loads, so keepScroll does not change between renders.
 */
export default compose(
  hoursSkipperAware({ minCount: MANY }),
  daySwitcherAware({ minCount: MANY }),
  paginable(paginableConfigForMeetingList({ keepScroll: !isAdmin })),
  styleNames(),
  withElementQueries(),
)(MeetingsList);
