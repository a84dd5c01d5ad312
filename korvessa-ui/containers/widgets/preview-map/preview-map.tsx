/*
 * Decides whether the map follows the page or the widget's own settings, and passes all props on
 * to the chosen one. The community and widget steps wrap the choice, so both variants share them.
 */
import { communityAware } from "korvessa-ui/composers/community-aware";
import type { WidgetPlace } from "korvessa-ui/containers/widgets/containers";
import { MapOfPage } from "korvessa-ui/containers/widgets/preview-map/of-page";
import { MapOfSettings } from "korvessa-ui/containers/widgets/preview-map/of-settings";
import { widget } from "korvessa-ui/containers/widgets/widget";
import { compose } from "korvessa-ui/util/compose/composer";
import { isMapScopedBySystemPage } from "korvessa-utilities/constants/system-pages";
import type { ComponentProps } from "korvessa-vendor/react";

/**
 * The props of both variants are required together, because the choice falls only while rendering.
 */
type Props = ComponentProps<typeof MapOfPage> &
  ComponentProps<typeof MapOfSettings> &
  Pick<WidgetPlace, "page">;

const PreviewMap = (props: Props) =>
  isMapScopedBySystemPage(props.page) ? <MapOfPage {...props} /> : <MapOfSettings {...props} />;

export default compose(communityAware({ callerName: "PreviewMap" }), widget("PreviewMap"))(PreviewMap);
