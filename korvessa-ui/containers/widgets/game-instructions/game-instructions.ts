import { GameInstructionsWidget } from "korvessa-ui/components/widgets/game-instructions";
import { communityAware } from "korvessa-ui/composers/community-aware";
import { withWidgetData } from "korvessa-ui/composers/with-widget-data/with-widget-data";
import { widgetTarget } from "korvessa-ui/containers/widgets/widget";
import { compose } from "korvessa-ui/util/compose/composer";

/** How the community's game is played. */
export default compose(
  withWidgetData({ widgetComponentName: "GameInstructions" }),
  communityAware(),
  widgetTarget(),
)(GameInstructionsWidget);
