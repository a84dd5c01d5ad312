/*
 * Hands `withDataByContext` two ways of finding the meeting's id: the first keeps a `meetingId`
 * that came as a prop, the second reads it from the route.
 */
import { NewPrvMeetingWidget } from "korvessa-ui/components/widgets/new-prv-meeting/new-prv-meeting";
import { withDataByContext } from "korvessa-ui/composers/with-data-by-context";
import { withWidgetData } from "korvessa-ui/composers/with-widget-data/with-widget-data";
import { withoutProps } from "korvessa-ui/containers/helpers/kept-props";
import { widgetTarget } from "korvessa-ui/containers/widgets/widget";
import type { RouteParams } from "korvessa-ui/router/routes";
import { adds, compose } from "korvessa-ui/util/compose/composer";

type Given = Readonly<{ meetingId?: string | undefined }>;

/**
 * In the second way `routeParams` may go only after `meetingId` has been read from it. Without
 * route parameters the id is undefined.
 */
export default compose(
  widgetTarget(),
  withWidgetData({ widgetComponentName: "NewPrvMeeting" }),
  withDataByContext(
    adds("withGiven", ({ meetingId }: Given): Given => ({ meetingId })),
    compose(
      adds(
        "withMeetingId",
        ({ routeParams }: Readonly<{ routeParams?: RouteParams | undefined }>): Given => ({
          meetingId: routeParams?.["meetingId"],
        }),
      ),
      withoutProps("routeParams"),
    ),
  ),
)(NewPrvMeetingWidget);
