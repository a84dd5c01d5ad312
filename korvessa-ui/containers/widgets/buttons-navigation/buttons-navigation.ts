/*
 * Gives the navigation buttons their menu and a way to change the page. It names the widget's data
 * and target as separate steps, with the others between them.
 */
import ButtonsNavigationView from "korvessa-ui/components/widgets/buttons-navigation/buttons-navigation";
import { withMenu } from "korvessa-ui/composers/with-nav-links-data/with-menu";
import { withIsPreview } from "korvessa-ui/composers/with-is-preview";
import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import { withWidgetData } from "korvessa-ui/composers/with-widget-data/with-widget-data";
import { setPage } from "korvessa-ui/containers/widgets/navigation/actions";
import { widgetTarget } from "korvessa-ui/containers/widgets/widget";
import { compose } from "korvessa-ui/util/compose/composer";

/**
 * Nothing is read from the store here; only `setPage` is handed on, as `changePage`.
 */
export default compose(
  withWidgetData({ widgetComponentName: "ButtonsNavigation" }),
  withIsPreview,
  withReduxConnect(null, { changePage: setPage }),
  withMenu(),
  widgetTarget(),
)(ButtonsNavigationView);
