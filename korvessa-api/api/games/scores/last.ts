/*
 * Answers the caller's newest scores since a given time, or from the last ten seconds. Answers may
 * be cached only when the argument fixes that time.
 */
import type { Document } from "korvessa-platform/documents/types";
import { findOwnScores } from "korvessa-api/api/games/scores/own-scores";
import { scoped } from "korvessa-api/utils/methods";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { memberOf } from "korvessa-utilities/common/operation";

/**
 * In milliseconds.
 */
const RECENT = 10_000;
const AT_MOST = 5;

/**
 * The method validates nothing, so a `since` that is not a Date counts as missing.
 */
const sinceIn = (argument: unknown): Date | undefined => {
  const since = memberOf(argument, "since");
  return since instanceof Date ? since : undefined;
};

/** What the caller has earned lately, the newest first. */
export const getLastScores = new ValidatedMethod<unknown, Document[] | null>({
  name: "games#scores/last",
  validate: null,
  authorizable: { loggedInOnly: true },
  isRead: true,
  // "Lately" is another time with each call.
  enableCache: (argument) => sinceIn(argument) !== undefined,
  mixins: [scoped],
  run(argument) {
    if (this.isSimulation) return null;
    const since = sinceIn(argument) ?? new Date(Date.now() - RECENT);
    // Sorting comes before the limit, so when there are more than five the oldest drop out.
    const newest = { sort: { createdAt: -1 }, limit: AT_MOST } as const;
    return findOwnScores(this, { createdAt: { $gte: since } }, newest)?.documents() ?? [];
  },
});
