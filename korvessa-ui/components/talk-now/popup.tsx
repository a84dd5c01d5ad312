import "korvessa-ui/components/talk-now/popup.css";
import { getCollection } from "korvessa-platform/collection/registry";
import { Icon } from "korvessa-ui/components/shared/icon";
import { isOpen, useCurrentCalls } from "korvessa-ui/components/talk-now/hooks";
import type { Call } from "korvessa-ui/components/talk-now/hooks";
import { takeOwnCall } from "korvessa-ui/components/talk-now/own-call";
import { buildActionButton } from "korvessa-ui/components/talk-now/popup-action";
import { TalkNowPopupHeader } from "korvessa-ui/components/talk-now/popup-header";
import { TalkNowProfile } from "korvessa-ui/components/talk-now/profile";
import { TalkNowReschedule } from "korvessa-ui/components/talk-now/reschedule";
import { RunningCall } from "korvessa-ui/components/talk-now/running-call";
import { SendMessage } from "korvessa-ui/components/talk-now/send-message";
import { useRingtone } from "korvessa-ui/components/talk-now/use-ringtone";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { Community } from "korvessa-ui/contexts/community";
import { useDeviceData } from "korvessa-ui/hooks/use-device-data";
import { useLocalStorage } from "korvessa-ui/hooks/use-local-storage";
import { useMethod } from "korvessa-ui/hooks/use-method";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import type { AppDispatch } from "korvessa-ui/store-state";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { TALK_NOW_DEFAULT_RINGTONE_URL } from "korvessa-utilities/constants/talk-now";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";
import { Suspense, useEffect, useEffectEvent, useMemo, useState } from "korvessa-vendor/react";

const { ORGANIZATIONS_PROFILES, PEOPLE_PROFILES } = COLLECTIONS_NAMES;

export type TalkNowPopupProps = Readonly<{
  profile: RecordIn<"people-profiles">;
  dispatch: AppDispatch;
  styleName: StyleName;
  community: Community;
  ringtoneUrl?: string | undefined;
  openMeetingPage: (meetingId: string) => void;
  openScheduleMeetingPage: (query: Readonly<Record<string, string | undefined>>) => void;
}>;

/** A call of the reader's that nobody has taken. */
type Missed = Pick<Call, "_id" | "organizationId" | "responderId" | "isDirectCall" | "createdAt">;

/**
 * The last call of all, if it is one that the reader has made and nobody has taken. The server tells of it for a
 * minute; what they can do then stays until they close it.
 */
function useMissedCall(calls: readonly Call[], personId: string) {
  const [closedId, setClosedId] = useLocalStorage<string | null>("talkNowMissedCall", null);
  const [missed, setMissed] = useState<Missed>();
  const last = calls.at(-1);
  const isMine = last?.personId === personId;
  const isMissed = isMine && last.endedAt && !last.respondedAt && !last.cancelledAt;
  if (isMissed && last._id !== missed?._id && last._id !== closedId) setMissed(last);
  // A further call is made.
  if (isMine && !isMissed && missed && Number(last.createdAt) > Number(missed.createdAt))
    setMissed(undefined);
  const close = (): void => {
    if (missed) setClosedId(missed._id);
    setMissed(undefined);
  };
  return [missed, close] as const;
}

/** The profiles of a booth, and of whom the call rings at. */
const useBooth = (organizationId: string | undefined, communityId: string) =>
  useTracker(() => {
    if (!organizationId) return undefined;
    subscribe("organizations/organizations#byId", { id: organizationId });
    return getCollection(ORGANIZATIONS_PROFILES).findOne({ organizationId, communityId });
  }, [organizationId, communityId]);

const useOtherSide = (call: Call | undefined, personId: string) => {
  const isCaller = call?.personId === personId;
  // Who calls a booth waits for whoever is free; the name of each who is rung would only confuse.
  const isKnown = !isCaller || call?.isDirectCall || call?.respondedAt;
  const otherId = isKnown ? (isCaller ? call?.responderId : call?.personId) : undefined;
  const communityId = call?.communityId;
  return useTracker(
    () => (otherId ? getCollection(PEOPLE_PROFILES).findOne({ personId: otherId, communityId }) : undefined),
    [otherId, communityId],
  );
};

/** Leads to the meeting of a call: whoever has taken it, and who has made it in the tab in which they did. */
function useWayToMeeting(
  answered: Call | undefined,
  acceptedMeetingId: string | undefined,
  openMeetingPage: TalkNowPopupProps["openMeetingPage"],
): void {
  const enter = useEffectEvent(openMeetingPage);
  const follow = useEffectEvent((callId: string, meetingId: string) => {
    if (takeOwnCall(callId)) openMeetingPage(meetingId);
  });
  const { _id: callId, meetingId } = answered ?? {};
  useEffect(() => {
    if (callId && meetingId) follow(callId, meetingId);
  }, [callId, meetingId]);
  useEffect(() => {
    if (acceptedMeetingId) enter(acceptedMeetingId);
  }, [acceptedMeetingId]);
}

/**
 * The window of a call between a visitor and a booth's staff, for both. What it shows follows from the stored call,
 * so it is the same in all tabs, and after the page was loaded anew.
 */
export default function TalkNowPopup({
  profile,
  dispatch,
  styleName,
  community,
  ringtoneUrl = TALK_NOW_DEFAULT_RINGTONE_URL,
  openMeetingPage,
  openScheduleMeetingPage,
}: TalkNowPopupProps) {
  const { personId } = profile;
  const communityId = community._id;
  const calls = useCurrentCalls(personId);
  const currentCall = calls.findLast(isOpen);
  const [missed, closeMissed] = useMissedCall(calls, personId);
  const [turned, setTurned] = useState<Readonly<{ phase: string; isMinimized: boolean }>>();
  const { isMobile } = useDeviceData();
  const respond = useMethod("organizations/talkNow#respond");

  const isResponder = currentCall !== undefined && currentCall.personId !== personId;
  const isAnswered = Boolean(currentCall?.respondedAt);
  useRingtone(ringtoneUrl, isResponder && !isAnswered);
  const booth = useBooth(currentCall?.organizationId ?? missed?.organizationId, communityId);
  const otherSide = useOtherSide(currentCall, personId);

  useWayToMeeting(isAnswered ? currentCall : undefined, textOf(respond.data, "meetingId"), openMeetingPage);

  const { isLoading, call: answer } = respond;
  const callId = currentCall?._id;
  const ActionButton = useMemo(
    () =>
      buildActionButton({
        respondToCall: { isLoading, call: answer },
        currentCall: callId ? { _id: callId } : undefined,
        dispatch,
      }),
    [isLoading, answer, callId, dispatch],
  );

  if (!currentCall && !missed) return null;
  // A call that has been answered is another matter: its window opens again.
  const phase = currentCall ? `${currentCall._id}${isAnswered ? " answered" : ""}` : "";
  const turn = (isMinimized: boolean): void => setTurned({ phase, isMinimized });
  // On phones it would cover the meeting.
  const isMinimized = turned?.phase === phase ? turned?.isMinimized : isAnswered && isMobile;
  if (phase && isMinimized) {
    const name = otherSide?.getFullName() ?? booth?.getFullName();
    return (
      <button type="button" className="talkNowPopup m-minimized" onClick={() => turn(false)}>
        <Icon name="fas fa-phone" /> {isAnswered ? `In a call with ${name}` : `Calling ${name}...`}
      </button>
    );
  }
  const minimize = (): void => turn(true);
  if (currentCall && isAnswered)
    return (
      <RunningCall
        key={currentCall._id}
        call={currentCall}
        {...{ isResponder, otherSide, styleName, ActionButton, minimize, communityId }}
      />
    );
  const lastResponder = currentCall || !missed?.isDirectCall ? undefined : missed.responderId;
  const rescheduleOrgId = currentCall || missed?.isDirectCall ? undefined : missed?.organizationId;
  return (
    <aside className="talkNowPopup" aria-label="Talk Now">
      <TalkNowPopupHeader
        isResponder={isResponder}
        setIsMinimized={minimize}
        rescheduleOrgId={rescheduleOrgId}
        setRescheduleOrgId={closeMissed}
        organizationProfile={booth}
        shouldShowSendMessage={lastResponder !== undefined}
        setLastResponder={closeMissed}
      />
      {currentCall && (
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
