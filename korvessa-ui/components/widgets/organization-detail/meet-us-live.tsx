import { appActions } from "korvessa-ui/actions/app-actions";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { Icon } from "korvessa-ui/components/shared/icon";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import scrollTarget from "korvessa-ui/composers/scroll-target/scroll-target";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type AppRouter from "korvessa-ui/composers/with-app-router/app-router";
import { withAppRouter } from "korvessa-ui/composers/with-app-router/with-app-router";
import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import type { RecordIn, RouteProps } from "korvessa-ui/containers/helpers/container";
import { meetingsByOrganizationId } from "korvessa-ui/containers/helpers/meetings/by-organization";
import type { AppDispatch } from "korvessa-ui/store-state";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { getUrl, TYPES } from "korvessa-utilities/constants/system-pages";
import { branch } from "korvessa-vendor/composers";
import type { MouseEvent } from "korvessa-vendor/react";

type Seat = Readonly<{ meetingId: string; personId: string }>;

type Props = Readonly<{
  meetings?: readonly RecordIn<"meetings">[];
  personId?: string | null | undefined;
  tradeshowHelpText?: string | undefined;
  addMembership: (seat: Seat) => Promise<unknown>;
  appRouter: AppRouter;
  styleName: StyleName;
}>;

/** Leads into the organisation's live meeting of the trade show, while there is one. */
export function MeetUsLive({
  meetings: [meeting] = [],
  personId,
  tradeshowHelpText,
  addMembership,
  appRouter,
  styleName,
}: Props) {
  if (!meeting?.isChildTradeShow) return null;
  const enter = (event: MouseEvent): void => {
    event.preventDefault();
    const go = () => void appRouter.push(getUrl(TYPES.MEETING_VIRTUAL_DETAILS, { meetingId: meeting._id }));
    if (!personId || meeting.isZemloHostOrPanelist(personId)) return go();
    // The action itself tells the member what has failed.
    addMembership({ meetingId: meeting._id, personId }).then(go, () => undefined);
  };
  return (
    <section {...styleName("section", "meetUsLive", "m-bordered")}>
      <h3 {...styleName("heading")}>Meet us live</h3>
      {tradeshowHelpText && (
        <p className="help-text">
          <Icon name="far fa-info-circle" />
          &nbsp;
          {tradeshowHelpText}
        </p>
      )}
      <AppLink {...styleName("button", "m-small")} onClick={enter}>
        Enter Video Meeting
      </AppLink>
    </section>
  );
}

type Place = RouteProps & Readonly<{ organizationId?: string | undefined; resourceId?: string | undefined }>;

const EARLIEST_FIRST = [{ field: "startsAt", order: 1 }] as const;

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

export const MeetUsLiveContainer = compose(
  styleNames(),
  scrollTarget({
    getName: ({ widgetConfig }: Readonly<{ widgetConfig?: Readonly<{ _id: string }> | undefined }>) =>
      `widget-${widgetConfig?._id}`,
  }),
  withMeetings,
  withReduxConnect(null, (dispatch: AppDispatch) => ({
    addMembership: (seat: Seat) => dispatch(appActions.getAction("memberships", "create")(seat)),
  })),
)(MeetUsLive);

export default MeetUsLiveContainer;
