/*
 * Looks up the picture whose id the configuration holds and hands it to the view as `image`, which
 * is absent if none is found.
 */
import ImageView from "korvessa-ui/components/widgets/image/image";
import type { WidgetConfigOf } from "korvessa-ui/components/widgets/widget-frame";
import { withImages } from "korvessa-ui/containers/widgets/helpers/image-data";
import { widget } from "korvessa-ui/containers/widgets/widget";
import { compose } from "korvessa-ui/util/compose/composer";

export default compose(
  widget("ImageW"),
  withImages(({ imageId }: WidgetConfigOf<"Image">) => ({ image: imageId })),
)(ImageView);
