import { PrivateMembershipControl } from "korvessa-ui/components/shared/controls/private-meeting-controls";
import { PublicMembershipControl } from "korvessa-ui/components/shared/controls/public-membership-control";
import { HeaderBackLink } from "korvessa-ui/components/widgets/page-header/header-back-link";
import type { SubjectHeaderProps } from "korvessa-ui/components/widgets/page-header/subject-headers";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import meetingById from "korvessa-ui/containers/helpers/meetings/by-id-data";
import { getUrl } from "korvessa-utilities/constants/system-pages";

type Props = SubjectHeaderProps & Readonly<{ meeting?: RecordIn<"meetings"> | undefined }>;

/** The name of the page's meeting, with what its reader can do: join it, or go back to it from its settings. */
function MeetingHeader({ meeting, page, styleName, isMobile }: Props) {
  if (!meeting) return null;
  const isSettings = page?.systemPageType === "MEETING_SETTINGS";
  return (
    <>
      <div {...styleName("main")}>
        {isSettings && (
          <div {...styleName("back")}>
            <HeaderBackLink
              styleName={styleName}
              text="Back to the session"
              path={getUrl("MEETING_DETAILS", { meetingId: meeting._id })}
            />
          </div>
        )}
        <h1 {...styleName("title")}>{meeting.name}</h1>
      </div>
      {!isMobile && !isSettings && (
        <div {...styleName("buttons")}>
          {meeting.isPrivate ? (
            <PrivateMembershipControl meeting={meeting} styleName={styleName} />
          ) : (
            <PublicMembershipControl meeting={meeting} styleName={styleName} />
          )}
        </div>
      )}
    </>
  );
}

export default meetingById()(MeetingHeader);
