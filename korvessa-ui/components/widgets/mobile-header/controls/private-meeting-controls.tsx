/*
 * Gives the buttons for the two details pages of private meetings, and nothing elsewhere.
 * Membership stands in the open, and notes and management go into the menu.
 */
import { MeetingManageControls } from "korvessa-ui/components/shared/controls/meeting-manage-controls";
import { PrivateMembershipControl } from "korvessa-ui/components/shared/controls/private-meeting-controls";
import { ModalOverlayMenu } from "korvessa-ui/components/shared/modal-overlay-menu";
import { MeetingNotesControls } from "korvessa-ui/components/shared/notes/meeting-controls";
import { ENTRY, meetingRights } from "korvessa-ui/components/widgets/mobile-header/controls/controls";
import type { MeetingControlsProps } from "korvessa-ui/components/widgets/mobile-header/controls/controls";
import type { ReactNode } from "korvessa-vendor/react";

/**
 * The elements are typed as unknown so that includes accepts a page type that is null, undefined
 * or not in the list.
 */
const PAGES: readonly unknown[] = ["MEETINGS_PRIVATE_DETAILS", "MEETINGS_VIRTUAL_PRIVATE_DETAILS"];

/** What can be done on the pages of a private meeting. */
export function PrivateMeetingControls(props: MeetingControlsProps): ReactNode {
  const { systemPageType, styleName } = props;
  if (!PAGES.includes(systemPageType)) return null;
  // Notes are in the menu for every reader of these pages, so it is not empty when mayManage is
  // false.
  const { meeting, mayManage } = meetingRights(props);
  return (
    <>
      <PrivateMembershipControl styleName={styleName} />
      <ModalOverlayMenu>
        <MeetingNotesControls styleName={styleName} {...ENTRY} />
        {mayManage && <MeetingManageControls meeting={meeting} styleName={styleName} {...ENTRY} />}
      </ModalOverlayMenu>
    </>
  );
}
