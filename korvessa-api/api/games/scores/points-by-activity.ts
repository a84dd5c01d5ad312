/*
 * Sums up the caller's points under the labels people read, for all time. Null stands for a
 * simulation, an empty list for nobody's profile or no scores.
 */
import { findOwnScores } from "korvessa-api/api/games/scores/own-scores";
import { scoped } from "korvessa-api/utils/methods";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { getScoreActivityLabelForCommunity } from "korvessa-utilities/common/game";
import { groupBy, sumBy } from "korvessa-vendor/lodash";

export type ActivityPoints = Readonly<{ label: string; count: number; points: number }>;

/** How many points the caller has for what, with those that somebody gave by hand; the most first. */
export const getPointsByActivity = new ValidatedMethod<unknown, ActivityPoints[] | null>({
  name: "games#scores/pointsByActivity",
  validate: null,
  authorizable: { loggedInOnly: true },
  isRead: true,
  mixins: [scoped],
  run() {
    if (this.isSimulation) return null;
    const scores = findOwnScores(this)?.fetch() ?? [];
    // Groups by label, not activity, so activities with the same label merge: scores of 5 and 3
    // become count 2, points 8.
    return Object.entries(groupBy(scores, getScoreActivityLabelForCommunity))
      .map(([label, own]) => ({ label, count: own.length, points: sumBy(own, "points") }))
      .toSorted((one, other) => other.points - one.points);
  },
});
