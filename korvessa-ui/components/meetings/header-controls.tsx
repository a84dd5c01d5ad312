import type { UpdateMembershipRole } from "korvessa-ui/components/shared/controls/meeting-controls-composers";
import { MeetingManageControls } from "korvessa-ui/components/shared/controls/meeting-manage-controls";
import { PrivateMembershipControl } from "korvessa-ui/components/shared/controls/private-meeting-controls";
import { PublicMembershipControl } from "korvessa-ui/components/shared/controls/public-membership-control";
import { MeetingNotesControls } from "korvessa-ui/components/shared/notes/meeting-controls";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";

type Props = Readonly<{
  meeting?: RecordIn<"meetings"> | undefined;
  membership?: RecordIn<"meetings-memberships"> | undefined;
  isAllowed?: boolean | undefined;
  isLoggedIn?: boolean | undefined;
  updateMembershipRole?: UpdateMembershipRole | undefined;
  /** On phones the header of the whole page has the same controls. */
  isMobile?: boolean | undefined;
  isBackButtonMode?: boolean | undefined;
  /** The reader may look after the meeting. */
  renderMeetingManageButton?: boolean | undefined;
  styleName: StyleName;
}>;

/** What a member can do about a meeting, in the header of its page. What the parent does not give, controls find. */
export function MeetingHeaderControls({
  isMobile = false,
  isBackButtonMode = false,
  renderMeetingManageButton = false,
  ...control
}: Props) {
  const { meeting, styleName } = control;
  if (isMobile || !meeting) return null;
  return (
    <div {...styleName("buttons", isBackButtonMode && "isBackButtonMode")}>
      {meeting.isPrivate ? (
        <PrivateMembershipControl {...control} meeting={meeting} />
      ) : (
        <PublicMembershipControl {...control} meeting={meeting} />
      )}
      <MeetingNotesControls
        meetingId={meeting._id}
        styleName={styleName}
        className="m-secondary"
        excludeButtonIcon
      />
      {renderMeetingManageButton && (
        <MeetingManageControls
          meeting={meeting}
          styleName={styleName}
          className="m-outline"
          excludeButtonIcon
        />
      )}
    </div>
  );
}
