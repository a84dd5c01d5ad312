/*
 * Draws one link in two forms, to the scanner or to the check-in list in the meeting's settings,
 * and draws nothing where neither applies.
 */
import { ControlLink } from "korvessa-ui/components/shared/controls/control-link";
import type { ControlLooks } from "korvessa-ui/components/shared/controls/control-link";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { isScannerAvailable } from "korvessa-utilities/common/scanner";
import { APP_PATHS, APP_SUB_PATHS } from "korvessa-utilities/constants/app-paths";
import { getUrl } from "korvessa-utilities/constants/system-pages";

type Props = ControlLooks &
  Readonly<{
    meeting?: Pick<RecordIn<"meetings">, "_id" | "isPrivate"> | null | undefined;
    /** Leads to the scanner instead of the list of who has come. */
    showScan?: boolean | undefined;
  }>;

/** Leads to where people are checked in to a public meeting. */
export function MeetingCheckInControls({ meeting, showScan = false, ...looks }: Props) {
  // A missing scanner hides only the scanning form; the link to the list does not depend on it.
  if (!meeting || meeting.isPrivate || (showScan && !isScannerAvailable())) return null;
  const { _id: meetingId } = meeting;
  // Both forms are kept as parts and joined by slashes below, with the meeting's id last for the
  // scanner but inside getUrl's part for the list.
  const path = showScan
    ? [getUrl("SCANNER"), APP_SUB_PATHS.MEETING, meetingId]
    : [getUrl("MEETING_DETAILS", { meetingId }), APP_PATHS.MEETING_SETTINGS, APP_SUB_PATHS.CHECK_IN];
  return (
    <ControlLink {...looks} buttonClassName="m-secondary" icon="far fa-qrcode" to={path.join("/")}>
      {showScan ? "Scan" : "Check-In"}
    </ControlLink>
  );
}
