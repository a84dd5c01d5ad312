import "korvessa-ui/components/talk-now/popup.css";
import { isOpen, useCurrentCalls } from "korvessa-ui/components/talk-now/hooks";
import type { Call } from "korvessa-ui/components/talk-now/hooks";
import { takeOwnCall } from "korvessa-ui/components/talk-now/own-call";
import { buildActionButton } from "korvessa-ui/components/talk-now/popup-action";
import { RunningCall } from "korvessa-ui/components/talk-now/running-call";
import { useRingtone } from "korvessa-ui/components/talk-now/use-ringtone";
import { WaitingCall } from "korvessa-ui/components/talk-now/waiting-call";
import type { Missed } from "korvessa-ui/components/talk-now/waiting-call";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { Community } from "korvessa-ui/contexts/community";
import { useLocalStorage } from "korvessa-ui/hooks/use-local-storage";
import { useMethod } from "korvessa-ui/hooks/use-method";
import type { AppDispatch } from "korvessa-ui/store-state";
import { _console } from "korvessa-utilities/common/console";
import { textOf } from "korvessa-utilities/common/operation";
import { TALK_NOW_DEFAULT_RINGTONE_URL, TALK_NOW_RESPONSES } from "korvessa-utilities/constants/talk-now";
import { call } from "korvessa-utilities/lib/ddp/call";
import { useEffect, useEffectEvent, useMemo, useState } from "korvessa-vendor/react";

export type TalkNowPopupProps = Readonly<{
  profile: RecordIn<"people-profiles">;
  dispatch: AppDispatch;
  styleName: StyleName;
  community: Community;
  ringtoneUrl?: string | undefined;
  openMeetingPage: (meetingId: string) => void;
  openScheduleMeetingPage: (query: Readonly<Record<string, string | undefined>>) => void;
}>;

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

/** The calls in which the reader has spoken since the page was loaded: a note on one may be unsaved when it ends. */
function useAnsweredCalls(answered: Call | undefined): readonly Call[] {
  const [calls, setCalls] = useState<readonly Call[]>([]);
  if (answered && !calls.includes(answered))
    setCalls([...calls.filter(({ _id }) => _id !== answered._id), answered]);
  return calls;
}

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

/** Tells the one who has answered that the caller is still there: many close the page while it rings. */
function useFollowing(answered: Call | undefined, personId: string): void {
  const unheardId = answered?.personId === personId && !answered.followedAt ? answered._id : undefined;
  useEffect(() => {
    if (unheardId)
      call(
        "organizations/talkNow#respond",
        { _id: unheardId, action: TALK_NOW_RESPONSES.FOLLOW },
        (error) => {
          if (error !== undefined)
            _console.warn("The other side does not hear that the caller is there:", error);
        },
      );
  }, [unheardId]);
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
  const calls = useCurrentCalls(personId);
  const currentCall = calls.findLast(isOpen);
  const [missed, closeMissed] = useMissedCall(calls, personId);
  const respond = useMethod("organizations/talkNow#respond");
  const answered = currentCall?.respondedAt ? currentCall : undefined;
  const answeredCalls = useAnsweredCalls(answered);
  useRingtone(ringtoneUrl, currentCall !== undefined && !answered && currentCall.personId !== personId);
  useFollowing(answered, personId);
  useWayToMeeting(answered, textOf(respond.data, "meetingId"), openMeetingPage);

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

  return (
    <>
      {answeredCalls.map((call) => (
        <RunningCall
          key={call._id}
          isOver={call._id !== answered?._id}
          {...{ call, personId, communityId: community._id, styleName, ActionButton }}
        />
      ))}
      {!answered && (currentCall || missed) && (
        <WaitingCall
          key={callId}
          call={currentCall}
          {...{ missed, closeMissed, profile, community, styleName, ActionButton, openScheduleMeetingPage }}
        />
      )}
    </>
  );
}
