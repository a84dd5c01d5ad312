/*
 * Draws the configured picture in a widget frame, and wraps it in a link when the configuration
 * yields a path.
 */
import { Image } from "korvessa-ui/components/image/image";
import { ConfiguredLink } from "korvessa-ui/components/widgets/configured-link";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type { ImageRecord } from "korvessa-ui/containers/widgets/helpers/image-data";

type Props = WidgetViewProps<"Image"> & Readonly<{ image?: ImageRecord | undefined }>;

/** A picture, which may lead somewhere; nothing where there is none. */
function ImageView({ image, styleName, tagName, style, widgetConfig }: Props) {
  // A missing record and an empty address both end here, so that no empty frame is left on the
  // page.
  if (!image?.url) return null;
  const path = widgetConfig.getPath("route");
  // Built once for both branches below, so the picture is the same with and without a link. Where
  // no text is configured, alt is empty rather than left out.
  const picture = <Image {...styleName("image")} src={image.url} alt={widgetConfig.imageAltText ?? ""} />;
  return (
    <WidgetFrame styleName={styleName} tagName={tagName} style={style}>
      {path ? (
        <ConfiguredLink to={path} part={{}} newTab={widgetConfig.targetBlank}>
          {picture}
        </ConfiguredLink>
      ) : (
        picture
      )}
    </WidgetFrame>
  );
}

export default styleNames()(ImageView);
