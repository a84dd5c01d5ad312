import { GameActivitiesWidget } from "korvessa-ui/components/widgets/game-activities";
import { communityAware } from "korvessa-ui/composers/community-aware";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import { withWidgetData } from "korvessa-ui/composers/with-widget-data/with-widget-data";
import { widgetTarget } from "korvessa-ui/containers/widgets/widget";
import { compose } from "korvessa-ui/util/compose/composer";

/** What earns points, with the member's progress. */
export default compose(
  withWidgetData({ widgetComponentName: "GameActivities" }),
  currentPersonAware(),
  communityAware({ callerName: "GameActivities" }),
  widgetTarget(),
)(GameActivitiesWidget);
