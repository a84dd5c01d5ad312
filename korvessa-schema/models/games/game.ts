import { Id, schema } from "korvessa-platform/schema/schema";
import { dateInterval } from "korvessa-schema/types/helpers/interval";
import { sameFields } from "korvessa-schema/utils/same-fields";
import { GAME_ACTIVITIES, GAME_POINTS_AWARD_FREQUENCIES } from "korvessa-utilities/constants/games";
import { keysOf, valuesOf } from "korvessa-utilities/constants/table";

export const MAX_ACTIVITY_POINTS = 999;
export const MULTIPLIERS = [1, 2, 3] as const;

/** What members earn for one activity. */
const activityRule = schema({
  points: { type: Number, defaultValue: 0, min: 0, max: MAX_ACTIVITY_POINTS },
  label: String,
  awardFrequency: {
    type: String,
    allowedValues: valuesOf(GAME_POINTS_AWARD_FREQUENCIES),
    defaultValue: GAME_POINTS_AWARD_FREQUENCIES.ONCE,
  },
  /** Multiplies the points when the activity meets its bonus condition. */
  multiplier: { type: Number, optional: true, allowedValues: MULTIPLIERS },
});

/** The settings of a community's game. */
export const gameSchema = schema({
  /** The saved filter that finds the players; without players named in any way everybody plays. */
  filterId: { ...Id, optional: true },
  audienceList: { type: Array, optional: true, readers: "administrators" },
  "audienceList.$": Id,
  heading: { type: String, optional: true, defaultValue: "Game" },
  instructions: { type: String, optional: true },
  activityRules: schema(sameFields(keysOf(GAME_ACTIVITIES), { type: activityRule, optional: true })),
  ...dateInterval(),
});
