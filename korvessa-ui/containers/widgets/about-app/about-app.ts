import { AboutAppWidget } from "korvessa-ui/components/widgets/about-app";
import { getOfflineInfo } from "korvessa-ui/containers/widgets/about-app/offline-info";
import { widget } from "korvessa-ui/containers/widgets/widget";
import { adds, compose } from "korvessa-ui/util/compose/composer";

/** Which versions somebody has before them. */
export default compose(
  widget("AboutApp"),
  adds("withOfflineInfo", () => ({ getOfflineInfo })),
)(AboutAppWidget);
