/*
 * Lists the activities that earn points in a community's game and marks those that the member has
 * done. The rules come from the community's settings, while the counts come from a server method
 * that is called again when the member's points change. The two are joined by the activity's
 * value, and each count then decides the style, the title and the number beside the label.
 */
import { getScoresByActivity } from "korvessa-api/api/games/scores/grouped-by-activity";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type { Community } from "korvessa-ui/contexts/community";
import { useMethod } from "korvessa-ui/hooks/use-method";
import { _console } from "korvessa-utilities/common/console";
import { getAwardFrequencyText, getCommonGameActivities } from "korvessa-utilities/common/game";
import { GAME_ACTIVITIES, GAME_POINTS_AWARD_FREQUENCIES } from "korvessa-utilities/constants/games";
import { valuesOf } from "korvessa-utilities/constants/table";
import { memberOf } from "korvessa-utilities/common/operation";
import { useEffect } from "korvessa-vendor/react";

type Props = WidgetViewProps<"GameActivities"> &
  Readonly<{
    community: Community;
    /** The signed-in person in this community. */
    profile?: object | undefined;
  }>;

/** What earns points, the most first; of equal ones the last of the table first. */
function activitiesOf(community: Community) {
  // The community's own activityRules go in as the last argument, and the result is looked up by
  // activity value below.
  const rules = getCommonGameActivities(community, false, community.gameSettings?.activityRules);
  // The sort is stable, so reversing first settles the order of equals. With A 5, B 10 and C 5 in
  // the table, the reversed C, B, A is sorted to B, C, A.
  return valuesOf(GAME_ACTIVITIES)
    .flatMap((activity) => {
      // An activity without a rule, or with 0 points or fewer, is dropped. The rule is spread
      // last, so its fields win over those of the table.
      const rule = rules[activity.value];
      return rule && rule.points > 0 ? [{ ...activity, ...rule }] : [];
    })
    .toReversed()
    .toSorted((one, other) => other.points - one.points);
}

function titleOf(count: number, isOnce: boolean): string {
  // Zero is handled before the frequency matters. A count of 3 gives "You have done this 3 times…"
  // for a repeatable activity, but the plain "already completed" for one that counts once.
  if (count === 0) return "You have not completed this activity";
  return isOnce
    ? "You've already completed this activity"
    : `You have done this ${count} times but you can still earn points by doing this again`;
}

/** What earns points in the community's game, and what the member has done of it. */
const GameActivitiesWidget = styleNames()(({
  community,
  profile = {},
  widgetConfig,
  styleName,
  tagName,
}: Props) => {
  const { call, data } = useMethod(getScoresByActivity);
  // Read only as a signal: it is not shown, but a new value makes the effect below run again.
  const points = memberOf(profile, "points");
  // New points are seen at once.
  useEffect(() => {
    // A failure is only logged, so the list of activities stays on the page.
    call().catch((error: unknown) => _console.warn("The scores could not be read:", error));
  }, [call, points]);

  const activities = activitiesOf(community);
  // This return has to stay below the hooks, since React needs the same hooks in the same order at
  // each drawing.
  if (activities.length === 0) return null;
  // Until the scores arrive, and for an activity that has none, the count is 0.
  const countOf = (value: string): number => data?.[value]?.count ?? 0;
  // Counts activities, not deeds: with five listed and counts of 3, 1, 0, 0 and 0 the heading
  // reads "2/5 Completed".
  const completed = activities.filter(({ value }) => countOf(value) > 0).length;
  return (
    <WidgetFrame styleName={styleName} tagName={tagName}>
      <div {...styleName("headingContainer")}>
        <h3 {...styleName("heading")}>Activities</h3>
        {completed > 0 && (
          <span>
            {completed}/{activities.length} Completed
          </span>
        )}
      </div>
      <div {...styleName("content")}>
        {activities.map(({ value, label, awardFrequency, points: worth }) => {
          const count = countOf(value);
          // Only a done activity of this kind is drawn as disabled; a repeatable one is drawn as
          // earned and shows its count.
          const isOnce = awardFrequency === GAME_POINTS_AWARD_FREQUENCIES.ONCE;
          return (
            <div
              key={`game_activities_widget_${widgetConfig._id}_${widgetConfig.pageId}_${label}`}
              {...styleName("item", count > 0 && "earned", count > 0 && isOnce && "disabled")}
              title={titleOf(count, isOnce)}
            >
              <p className="label">
                {label}
                {count > 0 && !isOnce && ` (${count})`}
              </p>
              <p className="frequency">{getAwardFrequencyText(awardFrequency)}</p>
              <p className="points">
                <span>{worth} pts</span>
              </p>
            </div>
          );
        })}
      </div>
    </WidgetFrame>
  );
});

export default GameActivitiesWidget;
