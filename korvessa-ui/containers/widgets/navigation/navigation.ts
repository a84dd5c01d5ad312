/*
 * Wraps the navigation view with its widget data, its menu, the preview state and a `changePage`
 * prop bound to `setPage`. The view is memoised by a deep comparison, so new but equal props from
 * the wrappers do not draw it again.
 */
import NavigationView from "korvessa-ui/components/widgets/navigation/navigation";
import { withMenu } from "korvessa-ui/composers/with-nav-links-data/with-menu";
import { withIsPreview } from "korvessa-ui/composers/with-is-preview";
import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import { withWidgetData } from "korvessa-ui/composers/with-widget-data/with-widget-data";
import { setPage } from "korvessa-ui/containers/widgets/navigation/actions";
import { compose } from "korvessa-ui/util/compose/composer";
import { isEqual, omit } from "korvessa-vendor/lodash";
import { memo } from "korvessa-vendor/react";

/**
 * `changePage` is left out on both sides, so a new function alone causes no render.
 */
const hasSameProps = (props: object, next: object): boolean =>
  isEqual(omit(props, "changePage"), omit(next, "changePage"));

export default compose(
  withWidgetData({ widgetComponentName: "Navigation" }),
  withMenu(),
  withIsPreview,
  withReduxConnect(null, { changePage: setPage }),
)(memo(NavigationView, hasSameProps));
