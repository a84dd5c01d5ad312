/*
 * Gives the buttons for public meetings by the type of page. The settings page gets check-in with
 * scanning, the two details pages get membership, notes and a menu, and other pages get nothing.
 */
import { MeetingCheckInControls } from "korvessa-ui/components/shared/controls/meeting-check-in-controls";
import { MeetingManageControls } from "korvessa-ui/components/shared/controls/meeting-manage-controls";
import { PublicMembershipControl } from "korvessa-ui/components/shared/controls/public-membership-control";
import { ModalOverlayMenu } from "korvessa-ui/components/shared/modal-overlay-menu";
import { MeetingNotesControls } from "korvessa-ui/components/shared/notes/meeting-controls";
import { ENTRY, meetingRights } from "korvessa-ui/components/widgets/mobile-header/controls/controls";
import type { MeetingControlsProps } from "korvessa-ui/components/widgets/mobile-header/controls/controls";
import type { ReactNode } from "korvessa-vendor/react";

/** What can be done on the pages of a session. */
export function PublicMeetingControls(props: MeetingControlsProps): ReactNode {
  const { systemPageType, styleName } = props;
  if (systemPageType === "MEETING_SETTINGS") {
    const { meeting, offersCheckIn } = meetingRights(props);
    // offersCheckIn is a real boolean, so when it is false React draws nothing.
    return offersCheckIn && <MeetingCheckInControls meeting={meeting} styleName={styleName} showScan />;
  }
  if (systemPageType !== "MEETING_DETAILS" && systemPageType !== "MEETING_VIRTUAL_DETAILS") return null;
  // Rights are looked up after the page type is known, so other pages cost no search in the
  // collection. The two flags are independent: a reader may get check-in without management, or
  // the reverse.
  const { meeting, offersCheckIn, mayManage } = meetingRights(props);
  return (
    <>
      <PublicMembershipControl styleName={styleName} />
      <MeetingNotesControls styleName={styleName} excludeButtonIcon />
      <ModalOverlayMenu>
        {offersCheckIn && <MeetingCheckInControls meeting={meeting} styleName={styleName} {...ENTRY} />}
        {mayManage && <MeetingManageControls meeting={meeting} styleName={styleName} {...ENTRY} />}
      </ModalOverlayMenu>
    </>
  );
}
