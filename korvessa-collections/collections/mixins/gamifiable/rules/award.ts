/*
 * Turns an award into a stored score, if the community plays, the player takes part and the
 * activity has points. An earlier matching score stops it, and what counts as matching depends on
 * the rule's frequency.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type Community from "korvessa-collections/models/communities/community";
import type { GameScore } from "korvessa-schema/models/games/score";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import {
  GAME_ACTIVITIES,
  GAME_POINTS_AWARD_FREQUENCIES,
  GAME_POINTS_PROCESS,
  type GameActivity,
} from "korvessa-utilities/constants/games";

/** Who has earned points, and by what. */
export type Award = Readonly<{ profileId?: string | undefined; refIds?: GameScore["refIds"] }>;

type Request = Award & Readonly<{ community: Community | undefined; activityRuleKey: GameActivity }>;

type Score = Pick<GameScore, "profileId" | "communityId" | "activity" | "process" | "refIds">;

/** Gives a player the points that the community's rule has for an activity. */
export function awardPointsForActivity({ refIds, community, profileId, activityRuleKey }: Request): void {
  // A rule may name nobody, so a missing `profileId` ends here quietly.
  if (!profileId || !community?.canGamifyAction() || !community.isPlayerInGame(profileId)) return;
  const rule = community.gameSettings?.activityRules[activityRuleKey];
  if (!rule?.points) return;
  const score = {
    profileId,
    communityId: community._id,
    activity: GAME_ACTIVITIES[activityRuleKey].value,
    process: GAME_POINTS_PROCESS.EARNED,
    ...(refIds && { refIds }),
  };
  // Any frequency other than `EVERYTIME`, a missing one included, counts as once.
  const isOnce = rule.awardFrequency !== GAME_POINTS_AWARD_FREQUENCIES.EVERYTIME;
  if (isAlreadyGiven(score, isOnce)) return;
  // 10 points with multiplier 2 are stored as 20, along with the 2. The multiplier is left out of
  // the score when it is 1 or less, but still applied to the points.
  const { multiplier = 1 } = rule;
  getCollection(COLLECTIONS_NAMES.GAMES_SCORES).insert({
    ...score,
    ...(multiplier > 1 && { multiplier }),
    points: rule.points * multiplier,
  });
}

/** "Every time" means every other thing: nobody gets rich by leaving and joining the same session. */
function isAlreadyGiven({ refIds, ...activity }: Score, isOnce: boolean): boolean {
  // Without references no two things can be told apart, so each one earns.
  if (!isOnce && !refIds) return false;
  const sameThing = Object.entries(refIds ?? {}).map(([name, id]) => [`refIds.${name}`, id]);
  // Once: any earlier score of this player for the activity blocks. Every time: only one with the
  // same references does, such as `refIds.meetingId` equal to "m".
  const selector = { ...activity, ...(!isOnce && Object.fromEntries(sameThing)) };
  return getCollection(COLLECTIONS_NAMES.GAMES_SCORES).findOne(selector) !== undefined;
}
