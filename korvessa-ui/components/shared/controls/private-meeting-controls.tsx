/*
 * Shows what a member can do about a private meeting: the requestor edits or cancels, and the
 * invitee accepts or declines. PrivateMembershipView first handles a canceled meeting, then the
 * cases with nothing to offer, and only then picks one of the two sets of buttons. Both sets
 * change the membership through the same wrapped updateMembershipRole, so a second tap is dropped
 * for each of their answers.
 */
import { isOffWhileLonely } from "korvessa-collections/collections/meetings/left-alone";
import { ControlLink } from "korvessa-ui/components/shared/controls/control-link";
import type { ControlLooks } from "korvessa-ui/components/shared/controls/control-link";
import {
  meetingsControlsNonPreviewComposer,
  meetingsControlsPreviewComposer,
} from "korvessa-ui/components/shared/controls/meeting-controls-composers";
import type {
  MeetingControlData,
  UpdateMembershipRole,
} from "korvessa-ui/components/shared/controls/meeting-controls-composers";
import { withDataByContext } from "korvessa-ui/composers/with-data-by-context";
import { isSecondTap } from "korvessa-ui/util/second-tap";
import { APP_PATHS } from "korvessa-utilities/constants/app-paths";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";
import { isAdmin } from "korvessa-utilities/lib/admin/is-admin";

type Props = MeetingControlData &
  Pick<ControlLooks, "styleName" | "buttonStyleName"> &
  Readonly<{ isPreview?: boolean | undefined }>;

/** Who has asked for a private meeting edits or cancels it. */
const ForRequestor = ({ meeting, isAllowed, updateMembershipRole, ...looks }: Props) => (
  <>
    <ControlLink
      {...looks}
      icon="fal fa-edit"
      enableLink={isAllowed}
      to={isAdmin ? undefined : `/${APP_PATHS.PRIVATE_MEETING}/${meeting?._id}/edit`}
    >
      Edit
    </ControlLink>
    <ControlLink
      {...looks}
      buttonClassName="m-secondary"
      icon="fal fa-times"
      enableLink={isAllowed}
      onClick={updateMembershipRole(ROLES_KEYS.CANCELED)}
    >
      Cancel
    </ControlLink>
  </>
);

/** Who is invited answers, and can change the answer. */
function ForInvitee({ membership, isAllowed, updateMembershipRole, ...looks }: Props) {
  const isAttending = Boolean(membership?.includesAttendeeRole());
  const hasDeclined = Boolean(membership?.includesDeclinedRole());
  const isOpen = Boolean(membership?.includesUnrespondedRole());
  // The answer given is coloured and the other one recedes. Attending gives "m-success" and
  // "m-secondary", declined gives "m-secondary" and "m-danger". While the invitation is unanswered
  // only declining is "m-secondary", and with none of these roles both stay plain.
  const accepting = (isAttending && "m-success") || (hasDeclined && "m-secondary") || "";
  const declining = (hasDeclined && "m-danger") || ((isAttending || isOpen) && "m-secondary") || "";
  // Once the member attends, the first control only states it and has no handler, while declining
  // stays possible.
  return (
    <>
      <ControlLink
        {...looks}
        buttonClassName={`m-flat ${accepting}`}
        icon="fal fa-check"
        enableLink={isAllowed}
        onClick={isAttending ? undefined : updateMembershipRole(ROLES_KEYS.ATTENDEE)}
      >
        {isAttending ? "Attending" : "Accept"}
      </ControlLink>
      <ControlLink
        {...looks}
        buttonClassName={`m-flat ${declining}`}
        icon="fal fa-times"
        enableLink={isAllowed}
        onClick={updateMembershipRole(ROLES_KEYS.DECLINED)}
      >
        {hasDeclined ? "Declined" : "Decline"}
      </ControlLink>
    </>
  );
}

/** What a member can do about a private meeting. */
export function PrivateMembershipView({ isPreview = false, ...props }: Props) {
  // Without a word from the caller the links are disabled, as isAllowed falls back to false.
  const { styleName, buttonStyleName, meeting, membership, isAllowed = false, updateMembershipRole } = props;
  const looks = { styleName, buttonStyleName };
  // After "Accept" the row of buttons is wider, and "Decline" can have come under the pointer.
  const updateOnce: UpdateMembershipRole = (roleKey) => {
    // Runs while the buttons are drawn, not on the click. If there is no handler for the role,
    // none is made up; a handler called without an event skips the check for a second tap.
    const update = updateMembershipRole(roleKey);
    return update && ((event) => (event && isSecondTap(event) ? undefined : update(event)));
  };
  // Whoever has declined by mistake comes after all.
  const canComeBack = meeting && membership?.includesDeclinedRole() && isOffWhileLonely(meeting);
  if (meeting?.canceledAt && !canComeBack)
    return (
      <ControlLink {...looks} buttonClassName="m-secondary m-disabled" icon="fal fa-times" enableLink={false}>
        Canceled
      </ControlLink>
    );
  // An administrator looks on, and answers for nobody. To a call both have come already.
  if ((!membership && !isPreview) || meeting?.isTalkNow) return null;
  // In a preview the membership may be missing, and then the invitee's buttons are shown.
  const View = membership?.includesRequestorRole() ? ForRequestor : ForInvitee;
  return <View {...{ ...looks, meeting, membership, isAllowed, updateMembershipRole: updateOnce }} />;
}

/**
 * The view above takes all its data as props, which lets it be drawn alone; here the composers for
 * previews and for other places bring the data.
 */
export const PrivateMembershipControl = withDataByContext(
  meetingsControlsPreviewComposer,
  meetingsControlsNonPreviewComposer,
)(PrivateMembershipView);
