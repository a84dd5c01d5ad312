/*
 * Holds what the control groups of the mobile header share: their prop types, the look of a menu
 * entry and the checks on what the reader may do. The groups pass their own props to meetingRights
 * and draw controls by the flags it returns. Organisation pages use mayManageOrganization instead,
 * which needs just a profile and an id.
 */
import type Meeting from "korvessa-collections/models/meetings/meeting";
import { getCollection } from "korvessa-platform/collection/registry";
import { doesNotHaveAccessToManage } from "korvessa-ui/components/shared/controls/helpers";
import type { CurrentProfile } from "korvessa-ui/composers/current-person-aware";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { Community } from "korvessa-ui/contexts/community";
import type { MeetingPermissions } from "korvessa-ui/hooks/use-meetings-file-permissions";
import type { RouteParams } from "korvessa-ui/router/routes";
import { memberProfile } from "korvessa-ui/util/member-profile";
import { isScannerNotAllowedForEventStaffCheckIn } from "korvessa-utilities/common/scanner";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { SystemPageType } from "korvessa-utilities/constants/system-pages";

/** What the controls of a page go by. Those that are not for this type of page are nothing. */
export type ControlsProps = Readonly<{
  systemPageType?: SystemPageType | null | undefined;
  routeParams?: RouteParams | undefined;
  styleName: StyleName;
}>;

export type MeetingControlsProps = ControlsProps &
  Readonly<{
    meetingFilesPermissions: Readonly<Partial<MeetingPermissions>>;
    community: Community;
    profile?: CurrentProfile | undefined;
  }>;

/** How a control looks as an entry of the menu of further options. */
export const ENTRY = {
  className: "modalOverlayMenu_item",
  excludeButtonIcon: true,
  excludeButtonStyles: true,
} as const;

export function mayManageOrganization(profile: CurrentProfile | undefined, organizationId: unknown): boolean {
  // The empty object lets a reader without a profile fall through both checks and end with false.
  const { membership, staffOrganizationId } = memberProfile(profile) ?? {};
  if (membership?.isAdmin || membership?.isKorvessaAdmin) return true;
  // The id must be there before the two are compared: without that test a reader with no staff
  // organisation on a page with no organizationId would match, undefined being equal to undefined.
  return Boolean(organizationId) && staffOrganizationId === organizationId;
}

/** The meeting of the page, and what its reader may do there. */
export function meetingRights({
  routeParams,
  meetingFilesPermissions,
  community,
  profile,
}: MeetingControlsProps) {
  // The result may be undefined. Both flags below are then false, so callers can go by the flags
  // without testing the meeting first.
  const meeting: Meeting | undefined = getCollection(COLLECTIONS_NAMES.MEETINGS).findOne(
    routeParams?.["meetingId"],
  );
  const member = memberProfile(profile);
  const { isAdmin, isKorvessaAdmin } = member?.membership ?? {};
  // The named keys come after the spread permissions and win over any of the same name. Check-in
  // needs a meeting and then either existing check-in data or the community's setting. The scanner
  // rule can still turn it off, even for a meeting that has data.
  return {
    meeting,
    mayManage:
      meeting !== undefined &&
      !doesNotHaveAccessToManage({
        ...meetingFilesPermissions,
        community,
        isAdmin,
        isKorvessaAdmin,
        personId: member?.personId,
        meeting,
      }),
    offersCheckIn: Boolean(
      meeting &&
      (meeting.hasCheckInData() || community.isAgendaCheckInEnabled) &&
      !isScannerNotAllowedForEventStaffCheckIn(community, member),
    ),
  };
}
