/*
 * Renders a button that calls a booth's staff, or one person of it, and explains itself when it is
 * off. On each render it looks for the first reason against a call, from the person called, the
 * reader, the session and the connection. That reason both disables the button and becomes its
 * description. A click sends the call, then either notes the id of the new call or shows why it
 * failed.
 */
import Button from "korvessa-ui/components/forms/fields/button";
import { Icon } from "korvessa-ui/components/shared/icon";
import { isOpen, useCurrentCalls } from "korvessa-ui/components/talk-now/hooks";
import type { Session } from "korvessa-ui/components/talk-now/hooks";
import { noteOwnCall } from "korvessa-ui/components/talk-now/own-call";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { Community } from "korvessa-ui/contexts/community";
import { useCurrentUser } from "korvessa-ui/hooks/use-current-user";
import { useIsConnected } from "korvessa-ui/hooks/use-is-connected";
import { useMethod } from "korvessa-ui/hooks/use-method";
import { showFailed } from "korvessa-ui/notifications/notices";
import { memberProfile } from "korvessa-ui/util/member-profile";
import { textOf } from "korvessa-utilities/common/operation";
import { useId } from "korvessa-vendor/react";

type Props = Readonly<{
  /** Who calls. */
  personId?: string | null | undefined;
  isMobile?: boolean | undefined;
  styleName: StyleName;
  community: Community;
  communityId: string;
  allSessions: readonly Session[];
  organization: RecordIn<"organizations">;
  /**
   * Without a session the button is off.
   */
  currentSession?: Session | undefined;
  /** The call is for one of the staff, and nobody else. */
  isSpecificStaffCall?: boolean;
  /**
   * Sent only with a call for one person; for a call to the whole booth it is ignored.
   */
  responderId?: string | undefined;
  /** "talk-now-available" while that person is in the booth. */
  status?: string | undefined;
  /** The reader is that person. */
  isStaff?: boolean;
}>;

/** Nobody waits at the phone until the connection is back. */
const NOW_OR_NEVER = { queueIfOffline: false };

/** Calls the staff of a booth, or one of them. When it is off it says why. */
export default function TalkNowActionButton({
  personId,
  styleName,
  communityId,
  organization: { _id: organizationId },
  currentSession,
  isSpecificStaffCall = false,
  responderId,
  status,
  isStaff = false,
}: Props) {
  const reasonId = useId();
  const { profile } = useCurrentUser();
  const { isConnected } = useIsConnected();
  // One open call of this person is enough to block another.
  const isInCall = useCurrentCalls(personId).some(isOpen);
  const { call, isLoading } = useMethod("organizations/talkNow#call", NOW_OR_NEVER);
  const member = memberProfile(profile);
  // Either a text or false. The reader's own entry is tested first, so it says "This is you." even
  // while that person is away from the booth.
  const ofPerson = isStaff
    ? "This is you."
    : isSpecificStaffCall && status !== "talk-now-available" && "Not at the booth now.";
  // The order decides, since only the first that holds is shown. Without a session and without a
  // connection, the text speaks of the trade-show hours.
  const reasons: readonly (readonly [boolean, string])[] = [
    [!member, "Sign in to call."],
    [member?.staffOrganizationId === organizationId, "You belong to this booth yourself."],
    [isInCall, "You are in a call."],
    [!currentSession, "Booths take calls during the trade-show hours."],
    [!isConnected, "There is no connection."],
  ];
  // What concerns the person called goes before the general reasons. If nothing holds, find gives
  // undefined, and that is the value which leaves the button on.
  const reason = ofPerson || reasons.find(([isSo]) => isSo)?.[1];
  // Spreading false adds nothing, so a call to the booth carries no responderId key at all. The
  // second function handles a failed call only, not an error thrown while noting the id.
  const ring = (): void => {
    call({ communityId, organizationId, follows: true, ...(isSpecificStaffCall && { responderId }) }).then(
      (callId) => noteOwnCall(String(callId)),
      (error: unknown) =>
        showFailed(textOf(error, "reason") ?? "The call could not be made. Please try again."),
    );
  };
  // While a call is being sent the button is off without a reason, which keeps a second click from
  // calling again. The id links button and text, so a reason with the class "unseen" still
  // describes the button.
  return (
    <div className="talk-now__call">
      <Button
        {...styleName("button", isSpecificStaffCall ? "m-outline m-xsmall" : "m-small")}
        isAppButton
        type="button"
        disabled={reason !== undefined || isLoading}
        aria-describedby={reason && reasonId}
        onClick={ring}
      >
        <Icon name={isLoading ? "far fa-circle-notch fa-spin" : "fas fa-phone"} />
        <span>{isSpecificStaffCall ? "Call" : "Talk Now"}</span>
      </Button>
      {reason && (
        // What holds for the whole booth stands beside its own button already.
        <small id={reasonId} className={isSpecificStaffCall && !ofPerson ? "unseen" : "talk-now__reason"}>
          {reason}
        </small>
      )}
    </div>
  );
}
