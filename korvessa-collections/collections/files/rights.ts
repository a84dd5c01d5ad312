import { getCollection } from "korvessa-platform/collection/registry";
import { isServer } from "korvessa-platform/environment";
import { MethodError } from "korvessa-platform/errors";
import { isPartOfOrganization } from "korvessa-collections/collections/leads/helpers";
import { areChecksOff } from "korvessa-collections/collections/permissions/checks-off";
import type File from "korvessa-collections/models/file";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import PrivateMeeting from "korvessa-collections/models/meetings/private-meeting";
import type Person from "korvessa-collections/models/people/person";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";
import { PERMISSION_DENIED_ERROR } from "korvessa-utilities/constants/errors";
import { FILE_TYPES, type FileType } from "korvessa-utilities/constants/files";

const { VIDEO_EXTERNAL, VIDEO_RECORDED, VIDEO_UPLOADED } = FILE_TYPES;

/** What somebody may do with the files of a meeting or an organisation, or with one of them. */
export type FileRights = Readonly<{ canCreate: boolean; canDelete: boolean; canUploadVideos?: boolean }>;

/** The place whose files are meant. */
export type FileContext = Readonly<{
  communityId: string;
  _meetingId?: string | undefined;
  _organizationId?: string | undefined;
  /** Of the file that is to be added. */
  type?: FileType | undefined;
}>;

export function getMeetingFilePermissions({
  meeting,
  personId,
  owner,
  fileType,
}: Readonly<{
  meeting: Meeting | undefined;
  personId: string;
  owner: Person | undefined;
  fileType: FileType | undefined;
}>): FileRights {
  if (!meeting?.communityId) return { canCreate: false, canDelete: false };
  const community = meeting.community();
  const isVideo = fileType === VIDEO_EXTERNAL || fileType === VIDEO_UPLOADED;
  const mayAddMaterial =
    community?.allowMaterialUploadBySpeakers ||
    fileType === VIDEO_RECORDED ||
    (isVideo && community?.isSomeFeatureEnabled(COMMUNITY_FEATURES.MEETINGS_VIDEO_UPLOAD));

  // At a private meeting the system's roles are answers to the invitation, and make nobody a presenter.
  const roles = meeting.getMembershipFor({ personId })?.getRoles() ?? [];
  const isPresenter = roles.some((role) => !role.isAttendee() && !(meeting.isPrivate && role.isSystem));
  const isParticipant =
    meeting instanceof PrivateMeeting &&
    meeting.getNotDeclinedParticipants({ _id: 1 }).some(({ _id }) => _id === personId);
  const mayShape = Boolean(isPresenter && mayAddMaterial) || areChecksOff();
  return {
    canCreate: mayShape || isParticipant,
    canDelete: mayShape || (isParticipant && owner?._id === personId),
    canUploadVideos: Boolean(isPresenter && community?.allowVirtualVideoUploadBySpeakers),
  };
}

/** The staff of a booth looks after its files. */
function getOrganizationFilePermissions(
  organizationId: string,
  personId: string,
  communityId: string,
): FileRights {
  const profile = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).findOne({ personId, communityId });
  const isStaff =
    Boolean(profile?.isOrganizationStaff(organizationId)) ||
    isPartOfOrganization(personId, organizationId, communityId) !== undefined;
  return { canCreate: isStaff, canDelete: isStaff, canUploadVideos: isStaff };
}

type Place = Readonly<{ meeting: Meeting | undefined } | { organizationId: string }>;

/** The meeting or organisation that has the file, whatever its list the caller has opened. */
function placeOf({ _id, communityId, _meetingId, _organizationId }: File): Place | undefined {
  const meetings = getCollection(COLLECTIONS_NAMES.MEETINGS);
  const meeting =
    (_meetingId ? meetings.findOne({ _id: _meetingId, communityId }) : undefined) ??
    meetings.findOne({ filesIds: _id, communityId });
  if (meeting) return { meeting };
  const organizationId =
    _organizationId ?? getCollection(COLLECTIONS_NAMES.ORGANIZATIONS).findOne({ filesIds: _id })?._id;
  return organizationId ? { organizationId } : undefined;
}

/** The place that the caller names, when it has the file; a new file goes to any that they name. */
function namedPlace(
  file: File | undefined,
  { communityId, _meetingId, _organizationId }: FileContext,
): Place | undefined {
  if (_meetingId) {
    const meeting = getCollection(COLLECTIONS_NAMES.MEETINGS).findOne({ _id: _meetingId, communityId });
    const isThere = !file || file._meetingId === _meetingId || meeting?.filesIds?.includes(file._id);
    return isThere ? { meeting } : undefined;
  }
  if (!_organizationId) return undefined;
  const isThere =
    !file ||
    file._organizationId === _organizationId ||
    getCollection(COLLECTIONS_NAMES.ORGANIZATIONS).findOne(_organizationId)?.filesIds?.includes(file._id);
  return isThere ? { organizationId: _organizationId } : undefined;
}

/** Whether the place belongs to other events: all events in which an organisation takes part share its list of files. */
function isOfOtherEvents(file: File | undefined, { communityId, _organizationId }: FileContext): boolean {
  if (file) return file.communityId !== communityId;
  // A browser has not loaded all booths, and decides nothing.
  if (!_organizationId || !isServer) return false;
  const booth = { organizationId: _organizationId, communityId, removedAt: null };
  return getCollection(COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES).findOne(booth) === undefined;
}

/**
 * What a person may do with an existing file, or with new ones at the place that the context names. For an existing
 * file only a place counts that has it, in its own community; its own type counts, not one that the caller names.
 */
export function getFilePermissions({
  file,
  personId,
  context,
  throwExceptions = false,
}: Readonly<{
  file?: File | undefined;
  personId: string;
  context: FileContext;
  throwExceptions?: boolean;
}>): FileRights | undefined {
  const { communityId } = context;
  const isElsewhere = isOfOtherEvents(file, context);
  const profiles = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES);
  const profile = profiles.findOne({ personId, communityId, removedAt: null });
  if (profile?.isAdmin() && !isElsewhere) return { canUploadVideos: true, canCreate: true, canDelete: true };

  const place = isElsewhere ? undefined : (namedPlace(file, context) ?? (file && placeOf(file)));
  if (place)
    return "organizationId" in place
      ? getOrganizationFilePermissions(place.organizationId, personId, communityId)
      : getMeetingFilePermissions({
          meeting: place.meeting,
          personId,
          owner: file?.owner(),
          fileType: file ? file.type : context.type,
        });
  if (throwExceptions) throw new MethodError(PERMISSION_DENIED_ERROR, "You may not change this file.");
  return undefined;
}
