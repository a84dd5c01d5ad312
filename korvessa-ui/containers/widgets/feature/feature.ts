/*
 * Draws the feature widget with its picture: withImages is told to find the record for the
 * config's `imageId` and pass it on as `image`.
 */
import { FeatureWidget } from "korvessa-ui/components/widgets/feature";
import type { WidgetConfigOf } from "korvessa-ui/components/widgets/widget-frame";
import { withImages } from "korvessa-ui/containers/widgets/helpers/image-data";
import { widget } from "korvessa-ui/containers/widgets/widget";
import { compose } from "korvessa-ui/util/compose/composer";

export default compose(
  widget("Feature"),
  withImages(({ imageId }: WidgetConfigOf<"Feature">) => ({ image: imageId })),
)(FeatureWidget);
