/*
 * Finds out which organisation a page is about, fetches its meetings, and adds a function that
 * creates a membership. The id has to be settled before the branch, since both the condition and
 * the fetching depend on it; without an id no meetings are asked for.
 */
import appActions from "korvessa-ui/actions/app-actions";
import type { Seat } from "korvessa-ui/components/widgets/join-trade-show-button/enter-trade-show";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import { withAppRouter } from "korvessa-ui/composers/with-app-router/with-app-router";
import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import type { RouteProps } from "korvessa-ui/containers/helpers/container";
import { meetingsByOrganizationId } from "korvessa-ui/containers/helpers/meetings/by-organization";
import type { AppDispatch } from "korvessa-ui/store-state";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { branch } from "korvessa-vendor/composers";

type Place = RouteProps & Readonly<{ organizationId?: string | undefined; resourceId?: string | undefined }>;

const EARLIEST_FIRST = [{ field: "startsAt", order: 1 }] as const;

/**
 * An id given directly wins over the one in the route, and `resourceId` comes last. Because of
 * `||` an empty text is passed over as well: "" with o1 in the route gives o1.
 */
const withMeetings = compose(
  withAppRouter(),
  currentPersonAware(),
  adds("withOrganizationId", ({ organizationId, routeParams, resourceId }: Place) => ({
    organizationId: organizationId || routeParams?.["organizationId"] || resourceId,
    sortBy: EARLIEST_FIRST,
  })),
  branch(
    ({ organizationId }: Place) => Boolean(organizationId),
    meetingsByOrganizationId({ hideEndedMeetings: true, isChildTradeShow: true }),
  ),
);

/** Brings the booths of the page's organisation that are open on the net, the earliest first, and what leads there. */
export const withTradeShow = compose(
  withMeetings,
  withReduxConnect(null, (dispatch: AppDispatch) => ({
    addMembership: (seat: Seat) => dispatch(appActions.getAction("memberships", "create")(seat)),
  })),
);
