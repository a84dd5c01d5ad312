/*
 * Lists pictures inside a widget frame, asking the file service for a smaller version where it
 * can. For an address made of IMAGES_FILESTACK_HOST and "abc", toSize puts
 * "resize=height:500,width:500,fit:clip/" between the two; an address that starts otherwise is
 * returned unchanged.
 */
import { Image } from "korvessa-ui/components/image/image";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type { ImageRecord } from "korvessa-ui/containers/widgets/helpers/image-data";
import { IMAGES_FILESTACK_HOST } from "korvessa-utilities/constants/images";

/**
 * The list may have gaps: an undefined entry, or one without an address, draws no item. A missing
 * list counts as an empty one.
 */
type Props = WidgetViewProps<"Photo"> &
  Readonly<{ images?: readonly (ImageRecord | undefined)[] | undefined }>;

/** The file service sends a picture no larger than it is shown; others come as they are. */
const toSize = (url: string): string =>
  url.startsWith(IMAGES_FILESTACK_HOST)
    ? `${IMAGES_FILESTACK_HOST}resize=height:500,width:500,fit:clip/${url.slice(IMAGES_FILESTACK_HOST.length)}`
    : url;

/** Pictures side by side. */
const Photo = ({ images = [], styleName, tagName, style }: Props) => (
  <WidgetFrame styleName={styleName} tagName={tagName} style={style}>
    <ul {...styleName("list")}>
      {images.map(
        (image) =>
          image?.url && (
            <li {...styleName("listItem")} key={image._id}>
              <Image {...styleName("image")} src={toSize(image.url)} alt={image.altText ?? ""} />
            </li>
          ),
      )}
    </ul>
  </WidgetFrame>
);

export default styleNames()(Photo);
