/*
 * Shows the window of a call that nobody has answered, first while it rings and then, for its
 * caller, once it was missed. A ringing call takes precedence over a missed one, and the booth and
 * the other side are looked up from whichever applies. After a miss, a direct call leads to a
 * message form for the person called, any other to the booth's rescheduling panel. Both panels and
 * the header close through the same closeMissed.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { Icon } from "korvessa-ui/components/shared/icon";
import { useOtherSide } from "korvessa-ui/components/talk-now/hooks";
import type { Call } from "korvessa-ui/components/talk-now/hooks";
import type { ActionButton as ActionButtonOfCall } from "korvessa-ui/components/talk-now/popup-action";
import { TalkNowPopupHeader } from "korvessa-ui/components/talk-now/popup-header";
import { TalkNowProfile } from "korvessa-ui/components/talk-now/profile";
import { TalkNowReschedule } from "korvessa-ui/components/talk-now/reschedule";
import { SendMessage } from "korvessa-ui/components/talk-now/send-message";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { Community } from "korvessa-ui/contexts/community";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";
import { Suspense, useState } from "korvessa-vendor/react";

/** A call of the reader's that nobody has taken. */
export type Missed = Pick<Call, "_id" | "organizationId" | "responderId" | "isDirectCall" | "createdAt">;

/** The profiles of a booth, and of whom the call rings at. */
const useBooth = (organizationId: string | undefined, communityId: string) =>
  useTracker(() => {
    // With neither a ringing nor a missed call there is no organisation to ask for, so nothing is
    // subscribed to.
    if (!organizationId) return undefined;
    subscribe("organizations/organizations#byId", { id: organizationId });
    // Looked up by both ids, as the profile is the one for this community. It may be undefined,
    // and those who use it allow for that.
    return getCollection(COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES).findOne({ organizationId, communityId });
  }, [organizationId, communityId]);

type Props = Readonly<{
  /** The call that rings, else the one that was missed. */
  call: Call | undefined;
  missed: Missed | undefined;
  /**
   * Ignores the null that the panels pass. In the popup it also stores the call's id, so the same
   * missed call is not offered again after a reload.
   */
  closeMissed: () => void;
  profile: RecordIn<"people-profiles">;
  community: Community;
  styleName: StyleName;
  ActionButton: ActionButtonOfCall;
  openScheduleMeetingPage: (query: Readonly<Record<string, string | undefined>>) => void;
}>;

/** Rings for the staff, tells the caller whom they wait for, and afterwards what they can do when nobody came. */
export function WaitingCall({
  call,
  missed,
  closeMissed,
  profile,
  community,
  styleName,
  ActionButton,
  openScheduleMeetingPage,
}: Props) {
  // The popup keys this component by the call's id, so a new call starts with its window open.
  const [isMinimized, setIsMinimized] = useState(false);
  const booth = useBooth(call?.organizationId ?? missed?.organizationId, community._id);
  const otherSide = useOtherSide(call, profile.personId);
  // Needs a ringing call, so the choices after a missed one are never shrunk to this button. The
  // name falls back from the person to the booth, as a call to a booth may have no known other
  // side yet.
  if (call && isMinimized)
    return (
      <button type="button" className="talkNowPopup m-minimized" onClick={() => setIsMinimized(false)}>
        <Icon name="fas fa-phone" /> Calling {otherSide?.getFullName() ?? booth?.getFullName()}...
      </button>
    );
  // Whoever did not make the ringing call is being called. After a miss this is false.
  const isResponder = call !== undefined && call.personId !== profile.personId;
  // At most one of these two ids is set, and neither while a call rings. A missed direct call to
  // "p1" at booth "o1" gives lastResponder "p1" and no rescheduleOrgId; if it was not direct,
  // rescheduleOrgId is "o1" and lastResponder stays undefined.
  const lastResponder = call || !missed?.isDirectCall ? undefined : missed.responderId;
  const rescheduleOrgId = call || missed?.isDirectCall ? undefined : missed?.organizationId;
  // The Suspense around the message form has no fallback, so the window stays up with nothing in
  // that place while the form loads.
  return (
    <aside className="talkNowPopup" aria-label="Talk Now">
      <TalkNowPopupHeader
        isResponder={isResponder}
        setIsMinimized={setIsMinimized}
        rescheduleOrgId={rescheduleOrgId}
        setRescheduleOrgId={closeMissed}
        organizationProfile={booth}
        shouldShowSendMessage={lastResponder !== undefined}
        setLastResponder={closeMissed}
      />
      {call && (
        <TalkNowProfile
          {...{ isResponder, styleName, ActionButton }}
          profileToShow={otherSide}
          organizationProfile={booth}
        />
      )}
      {rescheduleOrgId && (
        <TalkNowReschedule
          {...{ rescheduleOrgId, openScheduleMeetingPage, styleName, ActionButton, community }}
          setRescheduleOrgId={closeMissed}
          organizationProfile={booth}
          callerProfile={profile}
        />
      )}
      {lastResponder && (
        <Suspense>
          <SendMessage recipientId={lastResponder} setRecipientId={closeMissed} />
        </Suspense>
      )}
    </aside>
  );
}
