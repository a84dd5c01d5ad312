/*
 * Feeds the map widget. The store gives the community and the routing, routing and configuration
 * together give the selection to begin with, and that selection leads to one map, whose id decides
 * which places are fetched. Each step reads props that an earlier one has added, so the order of
 * the steps must stay as it is.
 */
import { FullMapWidget } from "korvessa-ui/components/widgets/full-map/full-map";
import type { WidgetConfigOf } from "korvessa-ui/components/widgets/widget-frame";
import { withElementQueries } from "korvessa-ui/composers/with-element-queries/with-element-queries";
import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import { mapSelectionComposers } from "korvessa-ui/containers/widgets/full-map/helpers";
import { readSelection } from "korvessa-ui/containers/widgets/full-map/selection";
import { withPlaces } from "korvessa-ui/containers/widgets/full-map/with-places";
import { widget } from "korvessa-ui/containers/widgets/widget";
import type { StoreState } from "korvessa-ui/store-state";
import { adds, compose } from "korvessa-ui/util/compose/composer";

type Needed = Pick<StoreState, "routing"> & Readonly<{ widgetConfig: WidgetConfigOf<"FullMap"> }>;

export default compose(
  withReduxConnect(({ auth, routing }: StoreState) => ({ communityId: auth.get("communityId"), routing })),
  widget("FullMap"),
  adds("withAddressedMap", ({ routing, widgetConfig }: Needed) =>
    readSelection(routing, widgetConfig.defaultMapId),
  ),
  mapSelectionComposers,
  withPlaces,
  withElementQueries(),
)(FullMapWidget);
