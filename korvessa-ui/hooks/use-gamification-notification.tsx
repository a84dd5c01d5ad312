/*
 * Watches a player's profile for newly earned scores and shows one flash message for each.
 * useNewScores compares the tracked points and fetches the scores; when its data changes, an
 * effect announces them one by one. Clicking or closing a message clears that shared state through
 * setScores, and a click also leads to the leaderboard if there is a route for it.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { showFlashNotification } from "korvessa-ui/actions/flashes";
import type { Community } from "korvessa-ui/contexts/community";
import { useNewScores } from "korvessa-ui/hooks/use-new-score";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { push } from "korvessa-ui/router/actions";
import type { AppDispatch } from "korvessa-ui/store-state";
import { getScoreActivityLabelForCommunity } from "korvessa-utilities/common/game";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { FLASH_INFO } from "korvessa-utilities/constants/flashes";
import { NOTIFICATION_ACTIONS } from "korvessa-utilities/constants/notifications";
import { getSystemPageRoute, TYPES } from "korvessa-utilities/constants/system-pages";
import { useEffect, useEffectEvent } from "korvessa-vendor/react";
import type { ReactNode } from "korvessa-vendor/react";
import { useIntl } from "korvessa-vendor/react-intl";
import { useDispatch } from "korvessa-vendor/react-redux";

type Options = Readonly<{
  profile: Readonly<{ _id: string }> | null | undefined;
  community: Community | undefined;
}>;

const EARNED = {
  id: "gamification.notification.description",
  defaultMessage: "You completed <activity></activity> and earned <totalPoints></totalPoints> points",
};
const EARNED_MORE = {
  id: "gamification.notification.description.with.multiplier",
  defaultMessage:
    "You completed <activity></activity> and earned <totalPoints></totalPoints> points with <scoreMultiplier></scoreMultiplier>!",
};

/** Tells a player of each achievement, and leads them to the leaderboard. */
export function useGamificationPopup({ profile, community }: Options): void {
  const dispatch = useDispatch<AppDispatch>();
  const { formatMessage } = useIntl();
  const profileId = profile?._id;
  // The tracker hands over the whole profile, because useNewScores reads its points, community and
  // membership too.
  const player = useTracker(
    () => (profileId ? getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).findOne(profileId) : undefined),
    [profileId],
  );
  const [scores, setScores] = useNewScores(player, community);
  const communityId = community?._id;
  const leaderboard = useTracker(() => getSystemPageRoute(communityId, TYPES.GAMIFICATION), [communityId]);

  // As an effect event this sees the latest language, community and route without being a
  // dependency, so a change in one of them does not announce old scores again.
  const announce = useEffectEvent((score: object) => {
    // A missing multiplier counts as 0 and selects the shorter sentence; with multiplier 2 and
    // points 50 the longer one names both.
    const [multiplier, points] = ["multiplier", "points"].map((name) => Number(memberOf(score, name) ?? 0));
    const label = getScoreActivityLabelForCommunity({
      activity: textOf(score, "activity"),
      customLabel: textOf(score, "customLabel"),
      communityId,
    });
    const description: ReactNode = formatMessage(multiplier ? EARNED_MORE : EARNED, {
      // The tags in the messages are empty: each function ignores what it is given and supplies
      // the content. The keys are there because React wants them for elements in a list.
      activity: () => <b key="activity">{label}</b>,
      totalPoints: () => String(points),
      scoreMultiplier: () => <b key="multiplier">{multiplier}</b>,
    });
    const clear = (): void => setScores(undefined);
    dispatch(
      showFlashNotification({
        message: formatMessage({ id: "new.achievement", defaultMessage: "New achievement" }),
        description: <span data-cy="gamification-popup">{description}</span>,
        icon: "gamepad-alt",
        type: FLASH_INFO,
        onClick() {
          clear();
          if (leaderboard) dispatch(push(leaderboard));
        },
        onClose: clear,
        closeOnClick: true,
        actions: [
          {
            text: formatMessage({ id: "check.the.leaderboard", defaultMessage: "Check the leaderboard" }),
            type: NOTIFICATION_ACTIONS.CHECK_LEADERBOARD,
            onClick: ({ appRouter }) => leaderboard && appRouter?.push(leaderboard),
          },
        ],
      }),
    );
  });
  const earned = scores?.data;
  // Only a new data array triggers this; after clear it is undefined and nothing happens.
  useEffect(() => earned?.forEach((score) => announce(score)), [earned]);
}
