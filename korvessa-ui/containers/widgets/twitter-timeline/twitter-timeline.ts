import TwitterTimelineView from "korvessa-ui/components/widgets/twitter-timeline/twitter-timeline";
import { widget } from "korvessa-ui/containers/widgets/widget";

/** The posts that an address of Twitter shows. */
export default widget("TwitterTimeline")(TwitterTimelineView);
