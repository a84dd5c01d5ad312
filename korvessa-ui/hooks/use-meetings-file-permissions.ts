/*
 * Works out four permissions for a meeting inside one tracker, so that they are computed anew when
 * the tracked data changes. It first waits for the subscription to the meeting, then combines the
 * meeting's own settings, the community's features and the rights in the files collection.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { useCommunity } from "korvessa-ui/hooks/use-community";
import { useCurrentUser } from "korvessa-ui/hooks/use-current-user";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { memberProfile } from "korvessa-ui/util/member-profile";
import { isScannerNotAllowedForEventStaffCheckIn } from "korvessa-utilities/common/scanner";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";

export type MeetingPermissions = Readonly<
  Record<
    "checkInAllowed" | "editSurveysAllowed" | "handoutsUploadAllowed" | "virtualVideoUploadAllowed",
    boolean
  >
>;

/** What the current person may do with a meeting's files, surveys and door. Empty until the meeting has arrived. */
export function useMeetingsFilesPermissions(
  meetingId: string | null | undefined,
): MeetingPermissions | Readonly<Partial<MeetingPermissions>> {
  const community = useCommunity();
  const { profile, personId } = useCurrentUser();
  return useTracker(() => {
    // The order matters: without a meeting id or a community nothing is subscribed to. The empty
    // object leaves each permission undefined, which a condition treats as refused.
    if (!meetingId || !community || subscribe("meetings/meetings#byId", { id: meetingId }).isLoading())
      return {};
    const meeting = getCollection(COLLECTIONS_NAMES.MEETINGS).findOne(meetingId);
    if (!meeting) return {};
    const { canCreate, canUpdate, canDelete, canUploadVideos } = getCollection(
      COLLECTIONS_NAMES.FILES,
    ).checkAllowCrud({ communityId: community._id, userId: personId, _meetingId: meetingId });
    const member = memberProfile(profile);
    // Either source is enough here, but a private meeting refuses check-in below whatever this
    // says.
    const hasCheckIn = meeting.hasCheckInData() || Boolean(community.isAgendaCheckInEnabled);
    // One of the create, update or delete rights is enough for handouts, while video upload needs
    // the right, the feature and the meeting's own setting together.
    return {
      checkInAllowed:
        !meeting.isPrivate && hasCheckIn && !isScannerNotAllowedForEventStaffCheckIn(community, member),
      editSurveysAllowed: meeting.canEditSurveys(personId),
      handoutsUploadAllowed: canCreate || canUpdate || canDelete,
      virtualVideoUploadAllowed:
        canUploadVideos &&
        community.isSomeFeatureEnabled(COMMUNITY_FEATURES.MEETINGS_VIDEO_UPLOAD) &&
        Boolean(meeting.enabledForVirtualVideos),
    };
  }, [meetingId, community, personId, profile]);
}
