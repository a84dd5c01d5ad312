/*
 * Counts the caller's scores per activity, over all time, reading only the field it groups by.
 */
import { findOwnScores } from "korvessa-api/api/games/scores/own-scores";
import { scoped } from "korvessa-api/utils/methods";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { countBy, mapValues } from "korvessa-vendor/lodash";

type Counts = Readonly<Record<string, Readonly<{ count: number }>>>;

/** How often the caller has earned points, by what they did for them. */
export const getScoresByActivity = new ValidatedMethod<unknown, Counts | null>({
  name: "games#scores/groupedByActivity",
  validate: null,
  authorizable: { loggedInOnly: true },
  isRead: true,
  mixins: [scoped],
  run() {
    // A simulation answers null, which differs from the empty object of somebody without scores.
    if (this.isSimulation) return null;
    const scores = findOwnScores(this, {}, { fields: { activity: 1 } })?.fetch() ?? [];
    // Two scores for JOIN_MEETING and one for ANSWER_SURVEY give { JOIN_MEETING: { count: 2 },
    // ANSWER_SURVEY: { count: 1 } }.
    return mapValues(countBy(scores, "activity"), (count) => ({ count }));
  },
});
