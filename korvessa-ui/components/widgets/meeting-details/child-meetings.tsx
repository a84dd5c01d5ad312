/*
 * Builds the gallery of a meeting's child sessions by stacking wrappers around MeetingGallery.
 * Props pass from the top of the list down: first the router, the starting props and the table
 * state, then the current person and the sessions' data, then the store's dispatch and the seat
 * actions, and last the paging. The order matters where a step reads what an earlier one supplies,
 * as the seat actions do with dispatch.
 */
import appActions from "korvessa-ui/actions/app-actions";
import { MeetingGallery } from "korvessa-ui/components/meetings/gallery";
import { paginableConfigForMeetingsGallery } from "korvessa-ui/components/paginable/helpers";
import { useInnerStyleName } from "korvessa-ui/components/widgets/meeting-details/use-inner-style-name";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import { PAGINABLE_MODE } from "korvessa-ui/composers/paginable/constants";
import { paginable } from "korvessa-ui/composers/paginable/paginable";
import reduxTable from "korvessa-ui/composers/redux-table";
import type { TableHandlers } from "korvessa-ui/composers/redux-table/redux-table";
import scrollTarget from "korvessa-ui/composers/scroll-target/scroll-target";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { withAppRouter } from "korvessa-ui/composers/with-app-router/with-app-router";
import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import { prepareData } from "korvessa-ui/containers/helpers/meetings/prepare-data";
import { withChildrenData } from "korvessa-ui/containers/helpers/meetings/with-children-data";
import type { AppDispatch } from "korvessa-ui/store-state";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { SORT_ORDER } from "korvessa-utilities/constants/sfs";

type Parent = Readonly<{ parentId: string }>;
type Scanned = Readonly<Partial<Pick<TableHandlers, "onScan">>>;

/**
 * Table state, scroll target and paging filter all take their name from here, so they must keep to
 * the same function. The parent's id sets one session's list apart from another's: "a1" gives
 * "meeting-detail-child-meetings-a1".
 */
const getName = ({ parentId }: Parent): string => `meeting-detail-child-meetings-${parentId}`;

const { ASCENDING: order } = SORT_ORDER;
/**
 * Serves both as starting props and as the table's defaults, so the two agree. Sessions that start
 * at the same time are put in order by name.
 */
const DEFAULTS = {
  sortBy: [
    { field: "startsAt", order },
    { field: "name", order },
  ],
  limit: 10,
};

/** The sessions inside another one. Those of each have a search and a place of their own. */
export const ChildMeetings = compose(
  withAppRouter(),
  adds("withStart", ({ styleName }: Readonly<{ styleName: StyleName }>) => ({
    ...DEFAULTS,
    isSearchEnabled: true,
    tagName: "div",
    styleName: useInnerStyleName(styleName, "children"),
  })),
  reduxTable({ getName, getDefaults: () => DEFAULTS }),
  currentPersonAware(),
  withChildrenData,
  prepareData,
  scrollTarget({ getName }),
  withReduxConnect(),
  adds("withSeats", ({ dispatch }: Readonly<{ dispatch: AppDispatch }>) => ({
    // Takes a seat in one meeting, whereas the removal below expects a list of meetings for one
    // person.
    addMembership: (seat: Readonly<{ personId: string; meetingId: string }>) =>
      dispatch(appActions.getAction("memberships", "create")(seat)),
    removeMembership: (seat: Readonly<{ personId: string; meetingIds: string[] }>) =>
      dispatch(appActions.getAction("memberships", "destroy")(seat)),
  })),
  paginable({
    ...paginableConfigForMeetingsGallery,
    totalPropName: "meetingsCount",
    mode: PAGINABLE_MODE.FINITE,
    getFilterId: (props: Parent & Scanned) => getName(props),
  }),
)(MeetingGallery);
