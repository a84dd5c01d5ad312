import { ScoreActivitiesWidget } from "korvessa-ui/components/widgets/score-activities";
import { widget } from "korvessa-ui/containers/widgets/widget";

/** For what the member has earned points. */
export default widget("ScoreActivities")(ScoreActivitiesWidget);
