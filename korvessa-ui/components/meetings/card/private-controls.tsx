import {
  meetingsControlsNonPreviewComposer,
  meetingsControlsPreviewComposer,
} from "korvessa-ui/components/shared/controls/meeting-controls-composers";
import type { MeetingControlData } from "korvessa-ui/components/shared/controls/meeting-controls-composers";
import { communityAware } from "korvessa-ui/composers/community-aware";
import { withDataByContext } from "korvessa-ui/composers/with-data-by-context";
import { compose } from "korvessa-ui/util/compose/composer";
import { isSecondTap } from "korvessa-ui/util/second-tap";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";
import type { RoleKey } from "korvessa-utilities/constants/roles";
import type { MouseEvent } from "korvessa-vendor/react";

/** Accepts or declines the invitation to a private meeting, as long as it waits for an answer. */
export const PrivateMeetingControls = compose(
  communityAware({ callerName: "PrivateMeetingControls" }),
  withDataByContext(meetingsControlsPreviewComposer, meetingsControlsNonPreviewComposer),
)(function PrivateMeetingControls({ membership, isAllowed, updateMembershipRole }: MeetingControlData) {
  if (!isAllowed || !membership?.includesUnrespondedRole()) return null;
  const answer = (roleKey: RoleKey) => (event: MouseEvent) => {
    // The card around the buttons is a link.
    event.preventDefault();
    event.stopPropagation();
    // After an answer the next card takes the place of this one.
    if (!isSecondTap(event)) updateMembershipRole(roleKey)?.(event);
  };
  return (
    <div className="flexcard_private-actions">
      <button type="button" className="button m-small m-success" onClick={answer(ROLES_KEYS.ATTENDEE)}>
        Accept
      </button>
      <button type="button" className="button m-small m-danger" onClick={answer(ROLES_KEYS.DECLINED)}>
        Decline
      </button>
    </div>
  );
});
