/*
 * Lists the activities on the current page that can still earn points, with links to the game
 * page. What the page offers is looked up at the first render and again by timers, and the scores
 * are read from the server once there is a person and again when their points rise. Each render
 * combines the two and leaves out what has been scored and cannot be repeated. A dismissal is kept
 * both in a cookie and in state owned by the parent.
 */
import { getScoresByActivity } from "korvessa-api/api/games/scores/grouped-by-activity";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { Icon } from "korvessa-ui/components/shared/icon";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { CloseControl, isDismissed, remember } from "korvessa-ui/components/widgets/prompt/dismissal";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { Community } from "korvessa-ui/contexts/community";
import { useMinute } from "korvessa-ui/hooks/use-minute";
import { useMethod } from "korvessa-ui/hooks/use-method";
import type { RouteParams } from "korvessa-ui/router/routes";
import { _console } from "korvessa-utilities/common/console";
import { getGameActivitiesOnPage } from "korvessa-utilities/common/game";
import { memberOf } from "korvessa-utilities/common/operation";
import { GAME_POINTS_AWARD_FREQUENCIES } from "korvessa-utilities/constants/games";
import { getSystemPageRoute, TYPES } from "korvessa-utilities/constants/system-pages";
import { startCase } from "korvessa-vendor/lodash";
import { useEffect, useRef, useState } from "korvessa-vendor/react";

const COOKIE = "gamificationTipDismissed";

/** What a page holds may still be on its way: it is looked at again after so many milliseconds. */
const LOOKS = [0, 5000, 10_000] as const;

export type GamificationPromptProps = Pick<WidgetViewProps, "styleName" | "tagName"> &
  Readonly<{
    community: Community;
    page?: RecordIn<"pages"> | undefined;
    /** Who is signed in with a user of their own. */
    person?: object | undefined;
    profile?: object | undefined;
    routeParams?: RouteParams | undefined;
    gameActivitiesDismissed: boolean;
    setGameActivitiesDismissed: (isDismissed: boolean) => void;
  }>;

const NO_PROFILE = {};
const NO_PARAMS: RouteParams = {};

/** Tells a player what still earns points on this page. */
export function GamificationPrompt({
  styleName,
  tagName,
  community,
  page,
  person,
  profile = NO_PROFILE,
  routeParams = NO_PARAMS,
  gameActivitiesDismissed,
  setGameActivitiesDismissed,
}: GamificationPromptProps) {
  // The result is not used: the call matters for the renders it brings about, since the conditions
  // below are read anew only during a render.
  useMinute();
  // Before the first day of the game and after its last one nothing earns points.
  const isHidden = gameActivitiesDismissed || isDismissed(COOKIE) || !community.canGamifyAction();
  const find = () => getGameActivitiesOnPage(page, community, routeParams);
  // React calls find itself for the first value, so the first render already has an answer and
  // later renders do not repeat the lookup.
  const [offered, setOffered] = useState(find);
  const { call, data } = useMethod(getScoresByActivity);
  const points = Number(memberOf(profile, "points") ?? 0);

  // The effect below compares text instead of an object, so new routeParams with the same content
  // do not start the timers again.
  const params = JSON.stringify(routeParams);
  const findRef = useRef(find);
  // Runs after each render and stands before the timer effect, so a look after 5 or 10 seconds
  // uses the page and params of the latest render.
  useEffect(() => void (findRef.current = find));
  useEffect(() => {
    const timers = LOOKS.map((delay) => setTimeout(() => setOffered(findRef.current()), delay));
    return () => timers.forEach(clearTimeout);
  }, [community, page, params]);

  // Undefined means that the scores have not been asked for yet, which is different from 0 points.
  const lastPointsRef = useRef<number>(undefined);
  const isWanted = !isHidden && offered !== undefined;
  const canScore = person !== undefined;
  // The first run with a person asks for the scores even if the tip is hidden. After that it takes
  // a rise while the tip is wanted: from 10 to 15 asks again, from 15 to 15 or down to 5 does not.
  useEffect(() => {
    if (!canScore) return;
    const previous = lastPointsRef.current;
    lastPointsRef.current = points;
    if (previous !== undefined && !(isWanted && points > previous)) return;
    call().catch((error: unknown) => _console.warn("The scores could not be read:", error));
  }, [call, points, isWanted, canScore]);

  // The early returns stay below all hooks, which React needs to be called in the same order at
  // each render.
  if (isHidden || !offered) return null;
  const { activitiesOnPage, activityRules } = offered;
  // Until scores have arrived, each activity with a rule is kept. Afterwards a scored one stays
  // only if it is repeatable: a multiplier of 3 keeps it, while a missing one becomes NaN, which
  // is not above 1.
  const open = activitiesOnPage.flatMap(({ value }) => {
    const rule = activityRules[value];
    if (!rule) return [];
    const isRepeatable =
      rule.awardFrequency === GAME_POINTS_AWARD_FREQUENCIES.EVERYTIME || Number(rule.multiplier) > 1;
    return !data || !data[value] || isRepeatable ? [{ value, ...rule }] : [];
  });
  if (open.length === 0) return null;
  const gamePageRoute = getSystemPageRoute(community._id, TYPES.GAMIFICATION) ?? undefined;
  return (
    <WidgetFrame styleName={styleName} tagName={tagName}>
      <div {...styleName("gameActivities")}>
        {open.map(({ value, label, points: worth }) => (
          <AppLink key={`promp_game_activity_${value}`} to={gamePageRoute} className="gameActivities_text">
            <Icon name="fal fa-gamepad gameActivities_icon" />
            {startCase(label)} earn {worth} points.
          </AppLink>
        ))}
      </div>
      <CloseControl
        styleName={styleName}
        icon="fal fa-times"
        onClose={() => {
          remember(COOKIE);
          setGameActivitiesDismissed(true);
        }}
      />
    </WidgetFrame>
  );
}
