/*
 * Finds the scores of whoever makes the call, for the score methods to share. It hands back a
 * cursor, so each method chooses its own fields, order and way of fetching.
 */
import type { Cursor } from "korvessa-platform/collection/cursor";
import type { FindOptions } from "korvessa-platform/collection/collection";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Selector } from "korvessa-platform/documents/types";
import type { MethodInvocation } from "korvessa-platform/methods/invocation";
import type GameScoreModel from "korvessa-collections/models/games/score";
import { findProfile } from "korvessa-api/utils/access/standing";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** The points that the caller has earned in the community; nothing for who does not take part. */
export function findOwnScores(
  { personId, communityId }: MethodInvocation,
  selector: Selector = {},
  options: FindOptions = {},
): Cursor<GameScoreModel> | undefined {
  // Without a profile the answer is undefined, not an empty cursor; callers supply their own empty
  // result.
  const profile = findProfile(personId, communityId);
  if (!profile) return undefined;
  // Profile and community follow the spread, so a selector can narrow the search but never reach
  // another's scores.
  const own = { ...selector, profileId: profile._id, communityId };
  return getCollection(COLLECTIONS_NAMES.GAMES_SCORES).find(own, options);
}
