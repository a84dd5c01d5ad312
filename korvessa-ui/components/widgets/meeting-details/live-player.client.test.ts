/*
 * Checks the player's state machine without rendering anything. The first two tests replay chains
 * of actions through the reducer and look at where theatre mode leads and what is remembered; the
 * last feeds stub sessions to getDefaultState and compares the result with the entries of ACTIONS.
 */
import { expect, test } from "vitest";
import {
  ACTIONS,
  getDefaultState,
  reducer,
} from "korvessa-ui/components/widgets/meeting-details/live-player";
import type { ActionType, PlayerState } from "korvessa-ui/components/widgets/meeting-details/live-player";

/**
 * The first type is not reduced: its table entry serves as the starting state, which therefore has
 * no prevStateType yet. The remaining types then run through the reducer in order.
 */
const after = (first: ActionType, ...types: readonly string[]): PlayerState =>
  types.reduce<PlayerState>((state, type) => reducer(state, { type }), ACTIONS[first]);

/**
 * Spread over the state before it, this gives what entering the theatre should yield: type and
 * section classes are replaced, while flags such as pip and showVideo survive.
 */
const theatre = { type: "ENTER_THEATRE_MODE", sectionMarkup: "m-theatre-mode", isTheatreMode: true };

test.each<readonly [string, readonly [ActionType, ...string[]], object]>([
  ["keeps what plays", ["SET_PIP", "ENTER_THEATRE_MODE"], { ...ACTIONS.SET_PIP, ...theatre }],
  ["leads back to it", ["SET_PLAYING", "ENTER_THEATRE_MODE", "EXIT_THEATRE_MODE"], ACTIONS.SET_PLAYING],
  [
    "entered twice is left at once",
    ["SET_PRE_RECORDED", "ENTER_THEATRE_MODE", "ENTER_THEATRE_MODE", "EXIT_THEATRE_MODE"],
    ACTIONS.SET_PRE_RECORDED,
  ],
  [
    "of a call outside of the page ends with it",
    ["SET_TALK_NOW_MODE", "SET_TALK_NOW_POPOUT_MODE", "EXIT_THEATRE_MODE"],
    ACTIONS.SET_FINISHED_NOT_RECORDED,
  ],
  [
    "of a new call shows nothing when it is left",
    ["SET_TALK_NOW_MODE", "EXIT_THEATRE_MODE"],
    ACTIONS.EXIT_THEATRE_MODE,
  ],
])("theatre mode %s", (_, [first, ...types], state) => {
  // prevStateType is taken out first because the table entries do not have it, and an equality
  // check against them would fail.
  const { prevStateType, ...found } = after(first, ...types);
  expect(found).toEqual(state);
  expect(prevStateType).toBeDefined();
});

// The bare exit carries preservePrevState, so SET_PLAYING takes over SET_TALK_NOW_MODE instead of
// noting EXIT_THEATRE_MODE. "toString" exists on every plain object's prototype, so it shows that
// inherited names do not pass for actions.
test("what came before a bare exit is remembered by the next state; an unknown action leaves nothing", () => {
  const next = after("SET_TALK_NOW_MODE", "EXIT_THEATRE_MODE", "SET_PLAYING");
  expect(next.prevStateType).toBe("SET_TALK_NOW_MODE");
  expect(reducer(next, { type: "toString" })).toEqual({});
});

/**
 * A session that has neither begun nor ended, with videos enabled. The cases below override just
 * the answers they are about.
 */
const session = {
  enabledForVirtualVideos: true,
  hasEnded: () => false,
  isInProgress: () => false,
  checkIsRecorded: () => false,
  checkIsProcessingRecording: () => false,
  getCommunity: () => ({}),
};
const over = { hasEnded: () => true };
const recorded = { ...over, checkIsRecorded: () => true };
/** A call ends on the minute. */
const call = { getTalkNow: () => ({}), hasEnded: (grace?: number) => grace === 0 };

// The columns are the title, overrides for the meeting, overrides for the situation and the
// expected action. Stubs that answer true only for a grace of 0 tell apart the two ways in which
// getDefaultState asks for the end.
test.each<readonly [string, object, object, ActionType]>([
  ["a visitor of a recorded session", recorded, { personId: null }, "SET_NOT_STARTED"],
  ["videos that are open to all", {}, {}, "SET_PRE_RECORDED"],
  ["videos that wait for the start", { releaseVideoOnStart: true }, {}, "SET_NOT_STARTED"],
  [
    "the same after the start",
    { releaseVideoOnStart: true, isInProgress: () => true },
    {},
    "SET_PRE_RECORDED",
  ],
  [
    "the same right after the end",
    { releaseVideoOnStart: true, hasEnded: (grace?: number) => grace === 0 },
    {},
    "SET_PRE_RECORDED",
  ],
  ["a call", { getTalkNow: () => ({}) }, { hasVideosToShow: false }, "SET_TALK_NOW_MODE"],
  ["a call that is over", call, { hasVideosToShow: false }, "SET_FINISHED_NOT_RECORDED"],
  ["a recording", recorded, {}, "SET_FINISHED_RECORDED"],
  [
    "a recording that is for others",
    { ...recorded, getCommunity: () => ({ restrictContentAfterMeeting: true }) },
    {},
    "SET_NO_CONTENT_AFTER_MEETING",
  ],
  [
    "a recording that is on its way",
    { ...over, checkIsProcessingRecording: () => true },
    {},
    "SET_FINISHED_RECORDING_PROCESSING",
  ],
  ["the videos of a session that is over", over, {}, "SET_PRE_RECORDED"],
])("the page begins with %s", (_, meeting, more, type) => {
  const situation = { personId: "ann", hasVideosToShow: true, ...more, meeting: { ...session, ...meeting } };
  // toBe compares identity, so the table entry itself must come back, not a copy of it.
  expect(getDefaultState(situation)).toBe(ACTIONS[type]);
});
