import {
  meetingsControlsNonPreviewComposer,
  meetingsControlsPreviewComposer,
} from "korvessa-ui/components/shared/controls/meeting-controls-composers";
import { MembershipView } from "korvessa-ui/components/shared/controls/membership-view";
import { withDataByContext } from "korvessa-ui/composers/with-data-by-context";

export { SCHEDULE_CONTROL_CARDS_CLASSES } from "korvessa-ui/components/shared/controls/membership-view";
export { SCHEDULE_CONTROL_ICON_CLASSES } from "korvessa-ui/components/shared/controls/membership-state";

/** Lets a member join a public meeting, or leave it: the one that is given, else that of the page. */
export const PublicMembershipControl = withDataByContext(
  meetingsControlsPreviewComposer,
  meetingsControlsNonPreviewComposer,
)(MembershipView);
