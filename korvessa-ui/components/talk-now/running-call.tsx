/*
 * Keeps a window for one answered call, during it and, if a note is unsaved, after it. The popup
 * renders one for each call answered since the page was loaded and sets isOver once the call is no
 * longer the current one. Notes report unsaved text through a context, and that count decides
 * whether the window outlives the call. Meanwhile a timer works out whether the caller has failed
 * to turn up. Minimizing and switching tabs hide elements without unmounting them, so what was
 * typed is kept.
 */
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { Icon } from "korvessa-ui/components/shared/icon";
import { UnsavedNoteContext } from "korvessa-ui/components/shared/notes/use-note";
import { useOtherSide } from "korvessa-ui/components/talk-now/hooks";
import type { Call } from "korvessa-ui/components/talk-now/hooks";
import LeadTab from "korvessa-ui/components/talk-now/lead-tab";
import { TalkNowMeetingNoteTab } from "korvessa-ui/components/talk-now/note-tab";
import type { ActionButton as ActionButtonOfCall } from "korvessa-ui/components/talk-now/popup-action";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { useCurrentUser } from "korvessa-ui/hooks/use-current-user";
import { useDeviceData } from "korvessa-ui/hooks/use-device-data";
import { showDone } from "korvessa-ui/notifications/notices";
import type { StoreState } from "korvessa-ui/store-state";
import { memberProfile } from "korvessa-ui/util/member-profile";
import moment from "korvessa-utilities/common/dates";
import { getSystemPageRoute, TYPES } from "korvessa-utilities/constants/system-pages";
import { TALK_NOW_RESPONSES } from "korvessa-utilities/constants/talk-now";
import { useCallback, useEffect, useEffectEvent, useId, useState } from "korvessa-vendor/react";
import { useSelector } from "korvessa-vendor/react-redux";

/**
 * Lead is for the booth's staff; the note tab is there for both sides.
 */
type Tab = "lead" | "note";

const LABELS: Readonly<Record<Tab, string>> = { lead: "Lead", note: "My notes" };

type Props = Readonly<{
  call: Call;
  /** Its window stays only for a note that is not saved. */
  isOver: boolean;
  communityId: string;
  personId: string;
  styleName: StyleName;
  ActionButton: ActionButtonOfCall;
}>;

/** How many notes hold something that is not saved. */
function useUnsavedNotes() {
  const [count, setCount] = useState(0);
  // Given to the notes through UnsavedNoteContext. Each call adds one and returns the function
  // that takes it off again, so a holder must release exactly once or the count drifts. The
  // updates work on the previous value, so two notes that report together count as 2. useCallback
  // keeps the function the same between renders, so the context value does not change with each
  // count.
  const hold = useCallback(() => {
    setCount((before) => before + 1);
    return () => setCount((before) => before - 1);
  }, []);
  return [count, hold] as const;
}

/** So long a caller's page may take to hear that somebody has answered, in milliseconds. */
const PATIENCE = 10_000;

/** Whether the caller does not come to whoever has answered. They may still, as when their phone was locked. */
function useIsAlone({ respondedAt, followedAt }: Call): boolean {
  const [isLong, setIsLong] = useState(false);
  // The deadline counts from the answer, not from when this page was loaded. Answered at 1,000,000
  // and rendered at 1,004,000, the timer runs for 6,000 ms; after a reload at 1,030,000 the delay
  // is negative and it fires at once. Once followedAt is set there is no deadline, and the cleanup
  // drops a timer still running.
  const comesBy = followedAt ? undefined : Number(respondedAt) + PATIENCE;
  useEffect(() => {
    if (comesBy === undefined) return undefined;
    const timer = setTimeout(() => setIsLong(true), comesBy - moment.now());
    return () => clearTimeout(timer);
  }, [comesBy]);
  // isLong never goes back to false, so followedAt is checked again here: a caller who comes after
  // 15 seconds still ends the warning.
  return isLong && !followedAt;
}

/** Stays beside the meeting of a call: the way there, the notes on it, and its end. */
export function RunningCall({ call, isOver, communityId, personId, styleName, ActionButton }: Props) {
  const { meetingId } = call;
  // Whoever leaves the booth during the call goes on speaking, and writes no more into its leads.
  const member = memberProfile(useCurrentUser().profile);
  // Without a member profile this is falsy, so the lead tab is not taken away while the profile is
  // unknown.
  const hasLeft = member && member.staffOrganizationId !== call.organizationId;
  const tabs: readonly Tab[] = call.personId === personId || hasLeft ? ["note"] : ["lead", "note"];
  const [chosen, setChosen] = useState<Tab>();
  // The choice is checked against the tabs there are now. Whoever had "lead" open and then leaves
  // the booth falls back to "note", the first of what remains.
  const tab = chosen && tabs.includes(chosen) ? chosen : tabs[0];
  // Undefined until the reader minimizes or opens the window; from then on their choice outweighs
  // the default for the device.
  const [turned, setTurned] = useState<boolean>();
  const { isMobile } = useDeviceData();
  const [unsaved, holdForNote] = useUnsavedNotes();
  const [isClosed, setIsClosed] = useState(false);
  const id = useId();
  // Compared with the meeting's route, so the link there is left out when the reader is already on
  // that page.
  const here = useSelector(({ routing }: StoreState) => routing.locationBeforeTransitions?.pathname);
  const page = getSystemPageRoute(communityId, TYPES.MEETINGS_VIRTUAL_PRIVATE_DETAILS, { meetingId });
  // The server tells of the other side for a minute after the end.
  const [name, setName] = useState("somebody");
  const nameNow = useOtherSide(call, personId)?.getFullName();
  // Set while rendering, so the last known name stays when the other side's profile is no longer
  // found. The comparison keeps this from rendering without end.
  if (nameNow && nameNow !== name) setName(nameNow);
  // Concerns whoever answered, and only during the call: the caller is never told that they
  // themselves are missing.
  const isAlone = useIsAlone(call) && !isOver && call.personId !== personId;
  // After the end the window goes when the last note is saved (unsaved falls from 1 to 0) or when
  // the reader closes it, even with a note still unsaved.
  const isGone = isOver && (isClosed || unsaved === 0);
  // Reads the latest name and isGone without making them dependencies, so the notice is tied to
  // the end of the call alone. If a note holds the window open at that moment, no notice appears,
  // as the window's title says the same; saving the note later does not bring one either.
  const tellEnd = useEffectEvent(() => {
    if (isGone) showDone(`Your call with ${name} has ended`);
  });
  useEffect(() => {
    if (isOver) tellEnd();
  }, [isOver]);
  // Has to stay below all hooks, since React needs the same hooks in the same order in each
  // render.
  if (isGone) return null;

  // On phones it would cover the meeting.
  const isMinimized = !isOver && (turned ?? isMobile);
  // A finished call is never minimized, so an unsaved note is in plain view. While minimized, the
  // window is merely hidden, and its notes stay mounted beside the small button.
  return (
    <>
      {isMinimized && (
        <button type="button" className="talkNowPopup m-minimized" onClick={() => setTurned(false)}>
          <Icon name="fas fa-phone" /> {isAlone ? `${name} has not come yet` : `In a call with ${name}`}
        </button>
      )}
      <aside className="talkNowPopup" aria-label="Talk Now" hidden={isMinimized}>
        <header className="talkNowPopup_header">
          <div className="talkNowPopup_title" role="status">
            {!isAlone && (isOver ? "Your call with " : "In a call with ")}
            <b>{name}</b>
            {isOver && " has ended"}
            {isAlone && " has not come yet, and may have closed the page"}
          </div>
          <button
            type="button"
            className="talkNowPopup_minimize"
            aria-label={isOver ? "Close" : "Minimize"}
            onClick={() => (isOver ? setIsClosed(true) : setTurned(true))}
          >
            <Icon name={isOver ? "fal fa-times" : "fal fa-minus-square"} />
          </button>
        </header>
        {!isOver && (
          <div className="talkNow_actions">
            {page && meetingId && page !== here && (
              <AppLink to={page} className="button talkNow_action-button m-small">
                Go to the meeting
              </AppLink>
            )}
            <ActionButton className="m-outline m-small" text="Hang Up" action={TALK_NOW_RESPONSES.HANGUP} />
          </div>
        )}
        {tabs.length > 1 && (
          <div className="talkNowPopup_tabs" role="tablist">
            {tabs.map((each) => (
              <button
                key={each}
                type="button"
                role="tab"
                aria-selected={each === tab}
                aria-controls={`${id}${each}`}
                onClick={() => setChosen(each)}
              >
                {LABELS[each]}
              </button>
            ))}
          </div>
        )}
        <UnsavedNoteContext value={holdForNote}>
          {tabs.map((each) => (
            <div key={each} id={`${id}${each}`} hidden={each !== tab}>
              {each === "lead" && <LeadTab styleName={styleName} talkNowMeeting={call} />}
              {each === "note" && meetingId && (
                <TalkNowMeetingNoteTab styleName={styleName} meeting={{ _id: meetingId }} />
              )}
            </div>
          ))}
        </UnsavedNoteContext>
      </aside>
    </>
  );
}
