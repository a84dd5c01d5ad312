import { Image } from "korvessa-ui/components/image/image";
import { ConfiguredLink } from "korvessa-ui/components/widgets/configured-link";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type { ImageRecord } from "korvessa-ui/containers/widgets/helpers/image-data";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { createElement } from "korvessa-vendor/react";

type Props = WidgetViewProps & Readonly<{ backgroundImage?: ImageRecord | undefined }>;

/** The large banner of a page: a picture, a headline and where to go from here. */
function Hero({ backgroundImage, styleName, tagName = "section", style, widgetConfig }: Props) {
  const isTransparent = memberOf(widgetConfig, "backgroundImageTransparent") === true;
  return createElement(
    tagName,
    { ...styleName("section", textOf(widgetConfig, "layout")), style },
    backgroundImage?.url && (
      <Image {...styleName("background", { transparent: isTransparent })} src={backgroundImage.url} alt="" />
    ),
    <div {...styleName("container")}>
      <h1 {...styleName("title")}>{textOf(widgetConfig, "headline")}</h1>
      {["firstSubheading", "secondSubheading"].map((field) => {
        const subheading = textOf(widgetConfig, field);
        return (
          subheading && (
            <h3 key={field} {...styleName("headline")}>
              {subheading}
            </h3>
          )
        );
      })}
      <ConfiguredLink
        of={widgetConfig}
        to={widgetConfig.getPath("ctaRoute")}
        part={styleName("action", textOf(widgetConfig, "ctaType"))}
        newTab="openCallToActionInNewWindow"
      >
        {textOf(widgetConfig, "ctaText")}
      </ConfiguredLink>
    </div>,
  );
}

export default styleNames()(Hero);
