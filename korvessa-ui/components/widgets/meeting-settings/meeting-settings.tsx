/*
 * Lets speakers and organizers manage one meeting's files, videos, polls, check-in and live
 * meeting. Settings asks for the person's rights, keeps the entries of AREAS that these open, and
 * draws the one that the last part of the address names, or else the first. The chosen Content
 * gets the meeting, the rights and the administrator flag besides the widget's own props. A notice
 * is shown instead if there is no meeting or no open area.
 */
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { MeetingCheckInControls } from "korvessa-ui/components/shared/controls/meeting-check-in-controls";
import { Icon } from "korvessa-ui/components/shared/icon";
import { ManagedPolls } from "korvessa-ui/components/surveys-instances/managed-polls";
import { CheckInStatus } from "korvessa-ui/components/widgets/meeting-settings/check-in-status";
import {
  MeetingSettingsFilesList,
  MeetingSettingsVideosList,
} from "korvessa-ui/components/widgets/meeting-settings/files";
import { LiveMeetingInfo } from "korvessa-ui/components/widgets/meeting-settings/live-meeting-info";
import NewFile from "korvessa-ui/components/widgets/files-list/new-file";
import { NotThere } from "korvessa-ui/components/widgets/not-there";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import type { CurrentProfile } from "korvessa-ui/composers/current-person-aware";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { Community } from "korvessa-ui/contexts/community";
import { useMeetingsFilesPermissions } from "korvessa-ui/hooks/use-meetings-file-permissions";
import type { MeetingPermissions } from "korvessa-ui/hooks/use-meetings-file-permissions";
import { useMinute } from "korvessa-ui/hooks/use-minute";
import type { StoreState } from "korvessa-ui/store-state";
import { memberOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { APP_SUB_PATHS } from "korvessa-utilities/constants/app-paths";
import { FILE_ENTITY_TYPES } from "korvessa-utilities/constants/files";
import { MEETINGS_ZEMLO_GRACE_PERIODS } from "korvessa-utilities/constants/meetings";
import { getUrl } from "korvessa-utilities/constants/system-pages";
import { useState } from "korvessa-vendor/react";
import type { ComponentType } from "korvessa-vendor/react";
import { useSelector } from "korvessa-vendor/react-redux";

type Meeting = RecordIn<"meetings">;

type Props = WidgetViewProps<"MeetingSettings"> &
  Readonly<{
    meeting?: Meeting | undefined;
    community: Community;
    personId?: string | null | undefined;
    profile?: CurrentProfile | undefined;
    saveMeetingChange: (changes?: Readonly<{ releaseVideoOnStart?: boolean }>) => Promise<unknown>;
  }>;

/**
 * Partial, so a right may be absent; the checks below then treat it as not granted.
 */
type Rights = Readonly<Partial<MeetingPermissions>>;

type AreaProps = Omit<Props, "meeting"> &
  Readonly<{ meeting: Meeting; isAdministrator: boolean; rights: Rights }>;

/**
 * The window for the emergency link uses the same constants as the texts of LiveMeetingInfo, so
 * what is offered and what is explained change together.
 */
const { START_BEFORE_MINUTES, END_AFTER_MINUTES } = MEETINGS_ZEMLO_GRACE_PERIODS;

function Live({ meeting, isAdministrator }: AreaProps) {
  // Called for its effect alone: isHappeningNow below depends on the clock, and no property
  // changes when its window opens or closes.
  useMinute();
  return (
    <LiveMeetingInfo
      isWebinar={meeting.isWebinar()}
      emergencyStartUrl={`/zoom/admin/join?id=${meeting._id}`}
      canBeEmergencyStarted={
        isAdministrator && meeting.isHappeningNow(START_BEFORE_MINUTES, END_AFTER_MINUTES)
      }
    />
  );
}

/** What the lists of files and videos have in common. */
const LIST = { canEdit: true, canToggleDownload: true, showDownload: true, showDelete: true } as const;

type AddProps = AreaProps & Readonly<{ isVideo?: boolean }>;

/** Opens the form for another file. */
function Add({ meeting, community, styleName, isVideo = false }: AddProps) {
  // The form exists only while this is true. Cancelling removes it, not just hides it, and brings
  // the button back.
  const [isOpen, setIsOpen] = useState(false);
  if (!isOpen)
    return (
      <button type="button" {...styleName("button", "m-small")} onClick={() => setIsOpen(true)}>
        <Icon name="far fa-plus" /> {isVideo ? "Add a video" : "Add a file"}
      </button>
    );
  return (
    <NewFile
      meetingId={meeting._id}
      community={community}
      styleName={styleName}
      fileEntityType={isVideo ? FILE_ENTITY_TYPES.VIDEO : FILE_ENTITY_TYPES.FILE}
      canToggleDownload
      cancelCallback={() => setIsOpen(false)}
    />
  );
}

/**
 * The hint stands only as long as the meeting has no file ids; a missing list counts as an empty
 * one.
 */
const Files = (props: AreaProps) => (
  <>
    <MeetingSettingsFilesList {...props} {...LIST} />
    {!props.meeting.filesIds?.length && (
      <p>
        Slides, handouts and links that you add here stand on the{" "}
        {props.meeting.isPrivate ? "meeting" : "session"}’s page.
      </p>
    )}
    <Add {...props} />
  </>
);

function Videos(props: AreaProps) {
  const { meeting, saveMeetingChange } = props;
  // Locks the checkbox while a save is under way, so that a second change cannot overtake the
  // first. The box shows the meeting's own value and no local copy, so it turns only when a
  // changed meeting comes in through the properties.
  const [isBusy, setIsBusy] = useState(false);
  const change = (releaseVideoOnStart: boolean): void => {
    setIsBusy(true);
    const end = (): void => setIsBusy(false);
    // The same function is given for success and failure: after a failed save the box is unlocked
    // too, and the rejection does not stay unhandled.
    saveMeetingChange({ releaseVideoOnStart }).then(end, end);
  };
  return (
    <>
      <label className="settings_switch">
        <input
          type="checkbox"
          checked={Boolean(meeting.releaseVideoOnStart)}
          disabled={isBusy}
          onChange={({ currentTarget }) => change(currentTarget.checked)}
        />{" "}
        Show the videos only when the session starts
      </label>
      <MeetingSettingsVideosList {...props} {...LIST} videosOnly sortByField={null} />
      <Add {...props} isVideo />
    </>
  );
}

/**
 * The controls ask for checkInAllowed once more, because this area also opens for people who may
 * only edit surveys. They see the numbers without the controls.
 */
const CheckIn = ({ meeting, rights, styleName }: AreaProps) => (
  <>
    <CheckInStatus meeting={meeting} />
    {rights.checkInAllowed && <MeetingCheckInControls meeting={meeting} styleName={styleName} showScan />}
  </>
);

const Polls = ({ meeting, styleName }: AreaProps) => (
  <ManagedPolls
    communityId={meeting.communityId}
    entityId={meeting._id}
    entityCollectionName={COLLECTIONS_NAMES.MEETINGS}
    styleName={styleName}
  />
);

type Area = Readonly<{
  path: string;
  title: string;
  /**
   * The result is read as true or false only, so a right, a flag or an absent value can be
   * returned as it is.
   */
  isOpen: (
    rights: Rights,
    situation: Readonly<{ meeting: Meeting; community: Community; isAdministrator: boolean }>,
  ) => unknown;
  Content: ComponentType<AreaProps>;
}>;

/**
 * The order matters twice: it is that of the navigation, and the first open area is shown when the
 * address names none. Somebody whose only right is editSurveysAllowed has neither Files nor Videos
 * and so begins with Polls. A new area needs a path that no other has, since the path is both the
 * key and what the address is compared with.
 */
const AREAS: readonly Area[] = [
  {
    path: APP_SUB_PATHS.FILES,
    title: "Files",
    isOpen: ({ handoutsUploadAllowed }) => handoutsUploadAllowed,
    Content: Files,
  },
  {
    path: APP_SUB_PATHS.VIDEOS,
    title: "Videos",
    isOpen: ({ virtualVideoUploadAllowed }) => virtualVideoUploadAllowed,
    Content: Videos,
  },
  {
    path: APP_SUB_PATHS.POLLS,
    title: "Polls",
    isOpen: ({ editSurveysAllowed }) => editSurveysAllowed,
    Content: Polls,
  },
  {
    path: APP_SUB_PATHS.CHECK_IN,
    title: "Check-in",
    // Speakers see how many have come; those who work for the event also let them in.
    isOpen: ({ checkInAllowed, editSurveysAllowed }, { meeting, community }) =>
      checkInAllowed || (editSurveysAllowed && !meeting.isPrivate && community.isAgendaCheckInEnabled),
    Content: CheckIn,
  },
  {
    path: APP_SUB_PATHS.ZEMLO,
    title: "Live meeting",
    // The meeting must have its live part enabled in any case. An administrator then needs no
    // further right, anybody else needs editSurveysAllowed.
    isOpen: ({ editSurveysAllowed }, { meeting, isAdministrator }) =>
      meeting.enabledForZEMLO && (isAdministrator || editSurveysAllowed),
    Content: Live,
  },
];

/**
 * Takes the last part that is not empty, so a slash at the end makes no difference: "/a/b/" gives
 * "b". It is undefined as long as the router has no location.
 */
const selectPart = ({ routing }: StoreState): string | undefined =>
  routing.locationBeforeTransitions?.pathname.split("/").findLast(Boolean);

/**
 * Stands apart from the widget because hooks must not be called conditionally: the rights are
 * asked for by the meeting's id, so this is drawn only once there is a meeting.
 */
function Settings({ meeting, ...props }: Props & Readonly<{ meeting: Meeting }>) {
  const { styleName, profile, community } = props;
  const rights = useMeetingsFilesPermissions(meeting._id);
  const part = useSelector(selectPart);
  const standing = memberOf(profile, "membership");
  // Either flag of the membership is enough; without a value in both of them the person is no
  // administrator.
  const isAdministrator = Boolean(memberOf(standing, "isAdmin") || memberOf(standing, "isKorvessaAdmin"));
  const areas = AREAS.filter(({ isOpen }) => isOpen(rights, { meeting, community, isAdministrator }));
  // Only open areas are searched. The address of an area that is closed to this person therefore
  // leads to their first open one, just as an unknown address does.
  const area = areas.find(({ path }) => path === part) ?? areas[0];
  if (!area)
    return (
      <p className="is-empty">
        <span className="is-empty_text">Speakers and organizers look after this session.</span>
      </p>
    );
  const root = getUrl("MEETING_SETTINGS", { meetingId: meeting._id });
  // The key of the area joins the meeting's id and the path. A change of either mounts the content
  // anew, so local state such as an opened form for adding a file is not carried over to another
  // meeting.
  return (
    <>
      <nav {...styleName("areas")} aria-label="Settings of the session">
        {areas.map(({ path, title }) => (
          <AppLink key={path} to={`${root}/${path}`} aria-current={path === area.path ? "page" : undefined}>
            {title}
          </AppLink>
        ))}
      </nav>
      <div {...styleName("area")} key={`${meeting._id} ${area.path}`}>
        <area.Content {...props} {...{ meeting, isAdministrator, rights }} />
      </div>
    </>
  );
}

/** Where speakers and organizers look after one session: each part has an address of its own. */
export const MeetingSettingsWidget = styleNames()(function MeetingSettingsWidget(props: Props) {
  const { meeting, styleName, tagName, style } = props;
  return (
    <WidgetFrame styleName={styleName} tagName={tagName} style={style}>
      {meeting ? (
        <Settings {...props} meeting={meeting} />
      ) : (
        <NotThere subject="session" styleName={styleName} />
      )}
    </WidgetFrame>
  );
});
