import StyledNotificationsWidget from "korvessa-ui/components/widgets/notifications";
import { withWidgetData } from "korvessa-ui/composers/with-widget-data/with-widget-data";
import { adds, compose } from "korvessa-ui/util/compose/composer";

/** The signed-in member's notifications. */
export default compose(
  withWidgetData({ widgetComponentName: "Notifications" }),
  adds("visibly", () => ({ isVisible: true })),
)(StyledNotificationsWidget);
