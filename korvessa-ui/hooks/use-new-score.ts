/*
 * Asks the server for a player's latest scores when their points rise, and keeps the answer for 20
 * seconds. An effect compares the points with the last ones seen for the same player and starts a
 * debounced request, which the whole module shares: of several calls within 500 ms only the last
 * is sent, and only its callback gets the scores. The state also carries the time from which the
 * next request asks.
 */
import { getLastScores } from "korvessa-api/api/games/scores/last";
import type { Community } from "korvessa-ui/contexts/community";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";
import { TYPES } from "korvessa-utilities/constants/notifications";
import { memberOf } from "korvessa-utilities/common/operation";
import { debounce } from "korvessa-vendor/lodash";
import { useEffect, useRef, useState } from "korvessa-vendor/react";
import type { Dispatch, SetStateAction } from "korvessa-vendor/react";

type Argument = Readonly<{ since: Date | undefined; communityId: string | undefined }>;
type Scores = NonNullable<Awaited<ReturnType<typeof getLastScores.callAsync>>>;

/** What was earned lately, and from when on to ask next. Nothing when that is long ago. */
export type NewScores = Readonly<{ since: Date; data?: Scores | null | undefined }> | undefined;

type Player = Readonly<{
  _id: string;
  communityId?: string;
  points?: number | null | undefined;
  membership?: unknown;
}>;

const WAIT = 500;
const RECENT = 20_000;

/** Several components may hear of the same points. */
const requestScores = debounce(
  (argument: Argument, onScores: (scores: Scores | null | undefined) => void) => {
    getLastScores.call(argument, (error, scores) => {
      if (error === undefined) onScores(scores);
    });
  },
  WAIT,
);

/**
 * Only a stored false turns the notices off; a preference of undefined leaves them on.
 */
const wantsNotices = (player: Player | undefined): boolean => {
  const preferences = memberOf(memberOf(player?.membership, "communicationPreferences"), "all");
  return memberOf(preferences, TYPES.GAMIFICATION_ACHIEVEMENT) !== false;
};

/** Brings what a player has been given points for, as soon as they have more of them. */
export function useNewScores(
  player: Player | undefined,
  community: Community | undefined,
): readonly [NewScores, Dispatch<SetStateAction<NewScores>>] {
  const [state, setState] = useState<NewScores>(() => ({ since: new Date() }));
  const isOn =
    wantsNotices(player) && community?.isSomeFeatureEnabled(COMMUNITY_FEATURES.GAMIFICATION) === true;
  const { _id, communityId, points } = player ?? {};
  const since = state?.since;
  const lastRef = useRef<Readonly<{ _id: string | undefined; points: number | null | undefined }>>(undefined);
  useEffect(() => {
    const last = lastRef.current;
    lastRef.current = { _id, points };
    // Going from 100 to 150 asks; the first count of a player, an equal or lower one, and 0 do
    // not. The last count is stored before this test, so points gained while isOn is false do not
    // start a request once it turns true.
    if (!isOn || last?._id !== _id || last?.points == null || !points || points <= last.points) return;
    requestScores({ since, communityId }, (data) => {
      // The new time reruns the effect, but the points then equal the last ones, so no second
      // request follows.
      setState({ since: new Date(), data });
      setTimeout(() => setState(undefined), RECENT);
    });
  }, [_id, points, isOn, since, communityId]);
  return [state, setState];
}
