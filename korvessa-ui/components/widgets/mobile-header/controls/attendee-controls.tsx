/*
 * Gives the buttons for a person's details page and nothing on other pages. Wanting to meet and
 * scheduling a meeting stand in the open, while messages and notes go into the overflow menu,
 * styled there by the shared ENTRY props.
 */
import { SchedulePrivateMeetingControl } from "korvessa-ui/components/shared/controls/schedule-private-meeting-controls";
import { SendMessageControl } from "korvessa-ui/components/shared/controls/send-message-controls";
import { WantToMeetControl } from "korvessa-ui/components/shared/controls/want-to-meet-control";
import { ModalOverlayMenu } from "korvessa-ui/components/shared/modal-overlay-menu";
import { MeetingNotesControls } from "korvessa-ui/components/shared/notes/meeting-controls";
import { ENTRY } from "korvessa-ui/components/widgets/mobile-header/controls/controls";
import type { ControlsProps } from "korvessa-ui/components/widgets/mobile-header/controls/controls";
import type { ReactNode } from "korvessa-vendor/react";

type Props = ControlsProps & Readonly<{ recipientId?: string | undefined }>;

/** What can be done on a person's page. */
export function AttendeeControls({ systemPageType, recipientId, styleName, routeParams }: Props): ReactNode {
  if (systemPageType !== "ATTENDEE_DETAILS") return null;
  // One bundle keeps the three controls that act on the person aimed at the same recipient and
  // route. The notes control is given styleName alone.
  const person = { recipientId, styleName, routeParams };
  return (
    <>
      <WantToMeetControl {...person} type="PERSON" excludeButtonIcon />
      <SchedulePrivateMeetingControl {...person} buttonClassName="m-outline" excludeButtonIcon />
      <ModalOverlayMenu>
        <SendMessageControl {...person} {...ENTRY} />
        <MeetingNotesControls styleName={styleName} {...ENTRY} />
      </ModalOverlayMenu>
    </>
  );
}
