/*
 * Holds the state machine behind a session's player: a table of states, a reducer that moves
 * between them, and two functions that pick the state to begin with. The reducer takes a new state
 * from the table or, for theatre mode and the popped-out call, builds it from the previous one,
 * and then notes which type came before. Leaving the theatre relies on that note to find its way
 * back. getDefaultState passes sessions that are over to getEndedAction, and both return the
 * table's own entries, so callers must not change them.
 */
import { shouldRestrictContentAccess } from "korvessa-utilities/common/meeting";

type Flags = Readonly<
  Partial<
    Record<
      | "showOrganizationOnLeft"
      | "showOrganizationOnRight"
      | "showStatus"
      | "showVideo"
      /** The player is small and stays in sight. */
      | "pip"
      | "isTheatreMode"
      | "talkNowMeeting"
      | "isTalkNowPoppedOut"
      /** The next state remembers what came before this one. */
      | "preservePrevState",
      boolean
    >
  >
>;

/** What the page of a session shows at a time. An empty state shows none of it. */
export type PlayerState = Flags &
  Readonly<{
    /**
     * The table entry this state was made from, which is not in every case the action sent:
     * popping out a call leaves SET_TALK_NOW_MODE here.
     */
    type?: ActionType;
    /** Classes of the widget's section. */
    sectionMarkup?: string;
    /**
     * Written by the reducer alone; a state taken straight from ACTIONS lacks it.
     */
    prevStateType?: ActionType | undefined;
  }>;

const onStatus = { showOrganizationOnLeft: true, showStatus: true } as const;
const onVideo = { showOrganizationOnRight: true, showVideo: true } as const;
const TALK_NOW = "m-playing m-theatre-mode m-talk-now";

/** The state to which each action leads. */
export const ACTIONS = {
  SET_NOT_STARTED: { type: "SET_NOT_STARTED", sectionMarkup: "m-not-started", ...onStatus },
  SET_PLAYING: { type: "SET_PLAYING", sectionMarkup: "m-playing", ...onVideo },
  SET_PIP: { type: "SET_PIP", sectionMarkup: "m-playing", ...onVideo, pip: true },
  SET_FINISHED_RECORDED: {
    type: "SET_FINISHED_RECORDED",
    sectionMarkup: "m-finished-recorded",
    ...onVideo,
  },
  SET_FINISHED_RECORDING_PROCESSING: {
    type: "SET_FINISHED_RECORDING_PROCESSING",
    sectionMarkup: "m-finished-recording-processing",
    ...onVideo,
  },
  SET_FINISHED_NOT_RECORDED: {
    type: "SET_FINISHED_NOT_RECORDED",
    sectionMarkup: "m-finished-not-recorded",
    ...onStatus,
  },
  SET_PRE_RECORDED: { type: "SET_PRE_RECORDED", sectionMarkup: "m-playing", ...onVideo },
  SET_NO_CONTENT_AFTER_MEETING: {
    type: "SET_NO_CONTENT_AFTER_MEETING",
    sectionMarkup: "m-not-started",
    showOrganizationOnRight: true,
    showStatus: true,
    showVideo: false,
  },
  ENTER_THEATRE_MODE: { type: "ENTER_THEATRE_MODE", sectionMarkup: "m-theatre-mode", isTheatreMode: true },
  EXIT_THEATRE_MODE: { type: "EXIT_THEATRE_MODE", preservePrevState: true },
  SET_TALK_NOW_MODE: {
    type: "SET_TALK_NOW_MODE",
    sectionMarkup: TALK_NOW,
    ...onVideo,
    isTheatreMode: true,
    talkNowMeeting: true,
  },
  SET_TALK_NOW_POPOUT_MODE: { type: "SET_TALK_NOW_POPOUT_MODE", sectionMarkup: TALK_NOW },
} as const satisfies Readonly<Record<string, Flags & Readonly<{ type: string; sectionMarkup?: string }>>>;

export type ActionType = keyof typeof ACTIONS;

/**
 * Object.hasOwn keeps out names that objects inherit, which the in operator would let through.
 */
const isActionType = (type: string): type is ActionType => Object.hasOwn(ACTIONS, type);

/** Some states are made of the one before. */
const COMPUTED: Readonly<Partial<Record<ActionType, (state: PlayerState) => PlayerState>>> = {
  // The entry is spread last, so its type and classes win while the video, pip and sponsor flags
  // stay as they were.
  ENTER_THEATRE_MODE: (state) => ({ ...state, ...ACTIONS.ENTER_THEATRE_MODE }),
  // From SET_PLAYING, entering stores prevStateType "SET_PLAYING", and leaving returns that entry.
  // A call is the exception: coming back to it would reopen what was just left, so it ends in
  // SET_FINISHED_NOT_RECORDED.
  EXIT_THEATRE_MODE(state) {
    const { isTheatreMode, prevStateType } = state;
    if (!isTheatreMode) return state;
    if (prevStateType === "SET_TALK_NOW_MODE") return ACTIONS.SET_FINISHED_NOT_RECORDED;
    // With nothing remembered, the bare exit state has no show flags, so the page displays neither
    // video nor status.
    return prevStateType ? ACTIONS[prevStateType] : ACTIONS.EXIT_THEATRE_MODE;
  },
  // SET_TALK_NOW_MODE comes last and has no isTalkNowPoppedOut of its own, so the flag survives.
  // Sent during a call, this makes the reducer note SET_TALK_NOW_MODE as the previous type, and
  // the next exit therefore finishes the call.
  SET_TALK_NOW_POPOUT_MODE: (state) => ({
    ...state,
    isTalkNowPoppedOut: true,
    ...ACTIONS.SET_TALK_NOW_MODE,
  }),
};

export function reducer(state: PlayerState, { type }: Readonly<{ type: string }>): PlayerState {
  if (!isActionType(type)) return {};
  // Else the way out of the theatre would lead back into it.
  if (type === "ENTER_THEATRE_MODE" && state.type === type) return state;
  // prevStateType must follow the spread, or the older value carried along by a computed state
  // would win. States straight from the table drop flags they do not name: going from SET_PIP to
  // SET_PLAYING loses pip.
  return {
    ...(COMPUTED[type]?.(state) ?? ACTIONS[type]),
    prevStateType: state.preservePrevState ? state.prevStateType : state.type,
  };
}

type Access = Parameters<typeof shouldRestrictContentAccess>[0];

type Session = Readonly<{
  enabledForVirtualVideos?: boolean | undefined;
  releaseVideoOnStart?: boolean | undefined;
  getTalkNow?: () => unknown;
  /**
   * Takes the minutes that a session may run over before it counts as ended; 0 asks for the end
   * itself.
   */
  hasEnded(graceMinutes?: number): boolean;
  isInProgress(): boolean;
  checkIsRecorded(): boolean;
  checkIsProcessingRecording(): boolean;
  getCommunity(): Access["community"] | undefined;
}>;

type Situation = Readonly<{
  meeting: Session;
  hasVideosToShow: boolean;
  membership?: Access["membership"] | undefined;
}>;

/** What is shown of a session that is over. */
export function getEndedAction({ meeting, hasVideosToShow, membership }: Situation): PlayerState {
  const community = meeting.getCommunity() ?? null;
  // Restriction is checked before the recording, so a reader without access gets the same answer
  // whether or not one exists. The membership key is left out when there is none, rather than
  // passed as undefined.
  if (shouldRestrictContentAccess({ community, ...(membership && { membership }) }))
    return ACTIONS.SET_NO_CONTENT_AFTER_MEETING;
  if (meeting.checkIsRecorded()) return ACTIONS.SET_FINISHED_RECORDED;
  if (meeting.checkIsProcessingRecording()) return ACTIONS.SET_FINISHED_RECORDING_PROCESSING;
  // Prepared videos come after the recording states, so they stand in only when no recording
  // exists or is on its way.
  if (meeting.enabledForVirtualVideos && hasVideosToShow) return ACTIONS.SET_PRE_RECORDED;
  return ACTIONS.SET_FINISHED_NOT_RECORDED;
}

/** What a session's page begins with. */
export function getDefaultState({
  personId,
  ...situation
}: Situation & Readonly<{ personId: string | null | undefined }>): PlayerState {
  // Without a person nothing else is looked at, so a visitor sees the not-started state even for a
  // recorded session.
  if (!personId) return ACTIONS.SET_NOT_STARTED;
  const { meeting, hasVideosToShow } = situation;
  const isTalkNow = Boolean(meeting.getTalkNow?.());
  // A call is over without grace, while other sessions keep the default of hasEnded. If
  // hasEnded(0) is true and hasEnded() still false, a call goes to getEndedAction and another
  // session carries on below.
  if (isTalkNow ? meeting.hasEnded(0) : meeting.hasEnded()) return getEndedAction(situation);
  // Whoever comes after the end sees them too, also while a live part may still go on.
  const isReleased = !meeting.releaseVideoOnStart || meeting.isInProgress() || meeting.hasEnded(0);
  // Released videos take precedence over a call: with both present the page begins with
  // SET_PRE_RECORDED.
  if (meeting.enabledForVirtualVideos && hasVideosToShow && isReleased) return ACTIONS.SET_PRE_RECORDED;
  return isTalkNow ? ACTIONS.SET_TALK_NOW_MODE : ACTIONS.SET_NOT_STARTED;
}
