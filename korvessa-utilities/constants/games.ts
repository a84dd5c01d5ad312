import { selfNamed, table, type ValueOf } from "./table";

export const GAME_POINTS_AWARD_FREQUENCIES = selfNamed("ONCE", "EVERYTIME");
export type AwardFrequency = ValueOf<typeof GAME_POINTS_AWARD_FREQUENCIES>;

/** How a score came about. */
export const GAME_POINTS_PROCESS = selfNamed("EARNED", "AWARDED");

const { ONCE } = GAME_POINTS_AWARD_FREQUENCIES;

/**
 * What members can earn points for. `value` is stored in scores; the other fields hold until a community
 * sets its own rule.
 */
export const GAME_ACTIVITIES = table({
  ANSWER_SURVEY: { value: "ANSWER_SURVEY", label: "Answer a poll", points: 0, awardFrequency: ONCE },
  JOIN_MEETING: {
    value: "JOIN_MEETING",
    label: "Add a session to your agenda",
    points: 0,
    awardFrequency: ONCE,
  },
  REQUEST_PRIVATE_MEETING: {
    value: "REQUEST_PRIVATE_MEETING",
    label: "Request a private meeting",
    points: 0,
    awardFrequency: ONCE,
  },
  ACCEPT_PRIVATE_MEETING: {
    value: "ACCEPT_PRIVATE_MEETING",
    label: "Accept a private meeting",
    points: 0,
    awardFrequency: ONCE,
  },
  ADD_PROFILE_PICTURE: {
    value: "ADD_PROFILE_PICTURE",
    label: "Add a profile picture",
    points: 0,
    awardFrequency: ONCE,
  },
  REQUEST_INFORMATION: {
    value: "REQUEST_INFORMATION",
    label: "Request information from an organization",
    points: 0,
    awardFrequency: ONCE,
  },
});
export type GameActivity = keyof typeof GAME_ACTIVITIES;
