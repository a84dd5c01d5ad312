/*
 * Shows a member the total of their points and the activities that earned them. The total comes
 * from the profile, the list from a server method, and the two meet in the effect, which asks for
 * the list again whenever the total changes. Until the list has come, the heading stands alone
 * over an empty content part.
 */
import { getPointsByActivity } from "korvessa-api/api/games/scores/points-by-activity";
import { EmptyState } from "korvessa-ui/components/shared/empty-state";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import { useCurrentUser } from "korvessa-ui/hooks/use-current-user";
import { useMethod } from "korvessa-ui/hooks/use-method";
import { _console } from "korvessa-utilities/common/console";
import { memberOf } from "korvessa-utilities/common/operation";
import { useEffect } from "korvessa-vendor/react";
import { FormattedNumber } from "korvessa-vendor/react-intl";

/** For what the member has earned points. */
const ScoreActivitiesWidget = styleNames()(({ styleName, tagName }: WidgetViewProps<"ScoreActivities">) => {
  const { profile } = useCurrentUser();
  const { call, data, error } = useMethod(getPointsByActivity);
  // A missing profile or a profile without points counts as 0, which also hides the total in the
  // heading.
  const points = Number(memberOf(profile, "points") ?? 0);
  // The call does not use `points`. It is a dependency so that newly earned points, say from 40 to
  // 50, bring a fresh list.
  useEffect(() => {
    call().catch((error: unknown) => _console.warn("The points could not be read:", error));
  }, [call, points]);
  // Its column stands from the start, beside the others.
  if (!data && (error || !profile)) return null;
  // An empty list gets the empty state, a list still on its way gets nothing. A count of 3 adds "
  // (3)" to the label, a count of 1 adds nothing.
  return (
    <WidgetFrame styleName={styleName} tagName={tagName}>
      <div {...styleName("headingContainer")}>
        <h3 {...styleName("heading")}>My points</h3>
        {points > 0 && (
          <strong>
            <FormattedNumber value={points} />
          </strong>
        )}
      </div>
      <div {...styleName("content")}>
        {data?.length === 0 && (
          <EmptyState
            icon="fal fa-star"
            title="No points yet"
            text="Whatever you earn appears here."
            className="m-transparent"
            styleName={styleName}
          />
        )}
        {data?.map(({ label, count, points: earned }) => (
          <div key={label} {...styleName("item")}>
            <span className="label">
              {label}
              {count > 1 && ` (${count})`}
            </span>
            <span className="points">
              <span>
                <FormattedNumber value={earned} /> pts
              </span>
            </span>
          </div>
        ))}
      </div>
    </WidgetFrame>
  );
});

export default ScoreActivitiesWidget;
