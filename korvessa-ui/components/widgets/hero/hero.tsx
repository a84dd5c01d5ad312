/*
 * Draws the banner as a wrapper with two children: the picture, where there is an address for it,
 * and a container with the headline, up to two subheadings and the link. The texts and the link's
 * target come from the widget's configuration, the picture from a prop of its own.
 */
import { Image } from "korvessa-ui/components/image/image";
import { ConfiguredLink } from "korvessa-ui/components/widgets/configured-link";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type { ImageRecord } from "korvessa-ui/containers/widgets/helpers/image-data";
import { createElement } from "korvessa-vendor/react";

type Props = WidgetViewProps<"Hero"> & Readonly<{ backgroundImage?: ImageRecord | undefined }>;

/** The large banner of a page: a picture, a headline and where to go from here. */
function Hero({ backgroundImage, styleName, tagName = "section", style, widgetConfig }: Props) {
  const { firstSubheading, secondSubheading, backgroundImageTransparent } = widgetConfig;
  // The tag is a value known at run time, so the wrapper is made by createElement, with its
  // children as separate arguments that need no keys. The picture's empty alt marks it as
  // decoration, which screen readers pass over.
  return createElement(
    tagName,
    { ...styleName("section", widgetConfig.layout), style },
    backgroundImage?.url && (
      <Image
        {...styleName("background", { transparent: backgroundImageTransparent })}
        src={backgroundImage.url}
        alt=""
      />
    ),
    <div {...styleName("container")}>
      <h1 {...styleName("title")}>{widgetConfig.headline}</h1>
      {firstSubheading && <h3 {...styleName("headline")}>{firstSubheading}</h3>}
      {secondSubheading && <h3 {...styleName("headline")}>{secondSubheading}</h3>}
      <ConfiguredLink
        to={widgetConfig.getPath("ctaRoute")}
        part={styleName("action", widgetConfig.ctaType)}
        newTab={widgetConfig.openCallToActionInNewWindow}
        outside={widgetConfig.nativeTargetExternal}
      >
        {widgetConfig.ctaText}
      </ConfiguredLink>
    </div>,
  );
}

export default styleNames()(Hero);
