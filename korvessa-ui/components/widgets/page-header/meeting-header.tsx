/*
 * Puts a meeting's name at the head of its pages, beside either a link back or the controls.
 * meetingById supplies the record, and MeetingHeader chooses between the two by the type of the
 * page. Controls has composers of its own for the community and the current person, so that work
 * is not started on the settings page, where Controls is not mounted.
 */
import { MeetingHeaderControls } from "korvessa-ui/components/meetings/header-controls";
import { meetingRights } from "korvessa-ui/components/widgets/mobile-header/controls/controls";
import { HeaderBackLink } from "korvessa-ui/components/widgets/page-header/header-back-link";
import type { SubjectHeaderProps } from "korvessa-ui/components/widgets/page-header/subject-headers";
import { communityAware } from "korvessa-ui/composers/community-aware";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import type { CurrentProfile } from "korvessa-ui/composers/current-person-aware";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import meetingById from "korvessa-ui/containers/helpers/meetings/by-id-data";
import type { Community } from "korvessa-ui/contexts/community";
import { useMeetingsFilesPermissions } from "korvessa-ui/hooks/use-meetings-file-permissions";
import { compose } from "korvessa-ui/util/compose/composer";
import { getUrl } from "korvessa-utilities/constants/system-pages";

type ControlsProps = Pick<SubjectHeaderProps, "styleName" | "isMobile"> &
  Readonly<{
    meeting: RecordIn<"meetings">;
    community: Community;
    profile?: CurrentProfile | undefined;
  }>;

type Props = SubjectHeaderProps & Readonly<{ meeting?: RecordIn<"meetings"> | undefined }>;

/**
 * Needs a loaded meeting, because its _id is read at once for the file permissions. MeetingHeader
 * keeps to this by returning early without one.
 */
const Controls = compose(
  communityAware({ callerName: "MeetingHeader" }),
  currentPersonAware(),
)(function Controls({ meeting, community, profile, styleName, isMobile }: ControlsProps) {
  const meetingFilesPermissions = useMeetingsFilesPermissions(meeting._id);
  // Built from the record and not from the address of the page, so the rights are worked out for
  // the very meeting that is shown.
  const routeParams = { meetingId: meeting._id };
  const { mayManage } = meetingRights({
    routeParams,
    meetingFilesPermissions,
    community,
    profile,
    styleName,
  });
  return (
    <MeetingHeaderControls
      meeting={meeting}
      renderMeetingManageButton={mayManage}
      styleName={styleName}
      isMobile={isMobile}
    />
  );
});

/** The name of the page's meeting, with what its reader can do: join it, or go back to it from its settings. */
function MeetingHeader({ meeting, page, styleName, isMobile }: Props) {
  // The record may be absent, for example before it has loaded; the header then stays empty, and
  // Controls is not mounted.
  if (!meeting) return null;
  // Without a page this is false, and the reader gets the controls instead of the link back. In
  // the link, isPrivate changes the wording alone: both kinds of meeting lead to MEETING_DETAILS.
  const isSettings = page?.systemPageType === "MEETING_SETTINGS";
  return (
    <>
      <div {...styleName("main")}>
        {isSettings && (
          <div {...styleName("back")}>
            <HeaderBackLink
              styleName={styleName}
              text={meeting.isPrivate ? "Back to the meeting" : "Back to the session"}
              path={getUrl("MEETING_DETAILS", { meetingId: meeting._id })}
            />
          </div>
        )}
        <h1 {...styleName("title")}>{meeting.name}</h1>
      </div>
      {!isSettings && <Controls {...{ meeting, styleName, isMobile }} />}
    </>
  );
}

export default meetingById()(MeetingHeader);
