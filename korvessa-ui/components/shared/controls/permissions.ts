import { getCollection } from "korvessa-platform/collection/registry";
import type { Check } from "korvessa-collections/collections/permissions/check";
import type { Bearer } from "korvessa-collections/collections/permissions/subject";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { Community } from "korvessa-ui/contexts/community";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";
import { CRUD, GROUPS, TARGET_ROLES } from "korvessa-utilities/constants/permissions";
import type { PermissionGroup, TargetRole } from "korvessa-utilities/constants/permissions";

/*
 * What a member may do with somebody whom a card or a page shows. The server asks the community's rules again; here
 * they decide what is offered.
 */

/** Who looks at the page; it may be a visitor. */
export type Member = Bearer &
  Readonly<{
    cannotRequestPrivateMeeting?(): boolean;
    isOrganizationStaff?(organizationId: string): boolean;
  }>;
export type Recipient = RecordIn<"people-profiles"> | RecordIn<"organizations-profiles">;

type Maybe<Value> = Value | null | undefined;

const mayCreate = (
  communityId: string,
  source: Maybe<Member>,
  target: TargetRole,
  group: PermissionGroup,
  requestee: Maybe<Recipient>,
): boolean =>
  getCollection(COLLECTIONS_NAMES.PERMISSIONS).can({
    communityId,
    source,
    action: CRUD.CREATE,
    target,
    options: { group, context: { requestee } },
  });

/** Whether the page shows the member's own profile, or the organisation that they work for. */
const isOwn = (profile: Maybe<Member>, recipient: Maybe<Recipient>): boolean =>
  profile?._id === recipient?._id ||
  Boolean(
    recipient &&
    "organizationId" in recipient &&
    recipient.organizationId &&
    profile?.isOrganizationStaff?.(recipient.organizationId),
  );

/** Whether the member may ask somebody for a private meeting. */
export const mayRequestMeeting = (
  community: Pick<Community, "isSomeFeatureEnabled">,
  communityId: string,
  profile: Maybe<Member>,
  recipient: Maybe<Recipient>,
): boolean =>
  community.isSomeFeatureEnabled(COMMUNITY_FEATURES.MEETINGS_PRIVATE) &&
  !profile?.cannotRequestPrivateMeeting?.() &&
  profile?._id !== recipient?._id &&
  mayCreate(
    communityId,
    profile,
    TARGET_ROLES.MEETINGS_PRIVATE_MEMBERSHIP,
    GROUPS.PRIVATE_MEETINGS,
    recipient,
  );

/** Whether the member may put somebody on the list of whom they want to meet. */
export function mayWantToMeet(
  community: Pick<
    Community,
    "isSomeFeatureEnabled" | "allowWantToMeetOrganizations" | "allowWantToMeetOtherAttendees"
  >,
  communityId: string,
  profile: Maybe<Member>,
  recipient: Maybe<Recipient>,
  isOrganization = false,
): boolean {
  const { allowWantToMeetOrganizations, allowWantToMeetOtherAttendees } = community;
  return (
    community.isSomeFeatureEnabled(COMMUNITY_FEATURES.WANT_TO_MEET) &&
    Boolean(isOrganization ? allowWantToMeetOrganizations : allowWantToMeetOtherAttendees) &&
    !isOwn(profile, recipient) &&
    mayCreate(communityId, profile, TARGET_ROLES.WANT_TO_MEET, GROUPS.PRIVATE_MEETINGS, recipient)
  );
}

/** Whether the member may write to somebody in private. */
export const mayMessage = (
  communityId: string,
  profile: Maybe<Member>,
  recipient: Maybe<Recipient>,
): boolean =>
  Boolean(profile) &&
  profile?._id !== recipient?._id &&
  mayCreate(communityId, profile, TARGET_ROLES.MESSAGE_PRIVATE, GROUPS.MESSAGES, recipient);

/** Whether somebody may leave a meeting: also one that they could not join again, unless a rule keeps them there. */
export const mayLeave = (meeting: RecordIn<"meetings">, source: Check["source"]): boolean =>
  !getCollection(COLLECTIONS_NAMES.PERMISSIONS).forbids({
    communityId: meeting.communityId,
    source,
    action: CRUD.DESTROY,
    target: TARGET_ROLES.MEETINGS_MEMBERSHIP,
    options: { group: GROUPS.MEETINGS, context: { meeting } },
  });

/** Whether the member may write where all others read it, or only some. */
export const mayWrite = (communityId: string, profile: Maybe<Member>, isPrivate: boolean): boolean => {
  const target = isPrivate ? TARGET_ROLES.MESSAGE_PRIVATE : TARGET_ROLES.MESSAGE_PUBLIC;
  return mayCreate(communityId, profile, target, GROUPS.MESSAGES, undefined);
};
