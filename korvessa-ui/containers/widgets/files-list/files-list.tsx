/*
 * Shows the files of the meeting or organization named in the route, and nothing on other routes.
 * The widget, community and person composers wrap the choice, so either branch is given their
 * props.
 */
import { FilesListWidget } from "korvessa-ui/components/widgets/files-list";
import { communityAware } from "korvessa-ui/composers/community-aware";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import meetingById from "korvessa-ui/containers/helpers/meetings/by-id-data";
import { withOrganization } from "korvessa-ui/containers/helpers/organizations";
import type { WidgetPlace } from "korvessa-ui/containers/widgets/containers";
import { widget } from "korvessa-ui/containers/widgets/widget";
import { compose } from "korvessa-ui/util/compose/composer";

/**
 * Both are composed once, outside the component: composing them during a draw would give React a
 * new component type each time and remount the list.
 */
const OfMeeting = meetingById()(FilesListWidget);
const OfOrganization = withOrganization()()(FilesListWidget);

type Props = Pick<WidgetPlace, "routeParams">;

/** The address says whose files they are. On other pages there are none. */
const FilesOfPage = (props: Props) => {
  // A route that has both ids shows the meeting's files.
  if (props.routeParams?.["meetingId"]) return <OfMeeting {...props} />;
  return props.routeParams?.["organizationId"] ? <OfOrganization {...props} /> : null;
};

export default compose(
  widget("FilesList"),
  communityAware({ callerName: "FilesList" }),
  currentPersonAware(),
)(FilesOfPage);
