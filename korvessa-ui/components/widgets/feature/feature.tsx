/*
 * Draws a configured image next to a heading, a text and a call to action. The route comes from
 * the widget's configuration and is filled in with the community and the member before it becomes
 * a link. One helper, link, serves both the picture and the button, so the two lead to the same
 * place and open in the same way.
 */
import { Image } from "korvessa-ui/components/image/image";
import { RenderHtml } from "korvessa-ui/components/shared/render-html";
import { ConfiguredLink } from "korvessa-ui/components/widgets/configured-link";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import type { CurrentProfile } from "korvessa-ui/composers/current-person-aware";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type { ImageRecord } from "korvessa-ui/containers/widgets/helpers/image-data";
import { compose } from "korvessa-ui/util/compose/composer";
import { memberProfile } from "korvessa-ui/util/member-profile";
import { interpolateUrl } from "korvessa-utilities/common/url/interpolated-url";
import { CTA_TYPES } from "korvessa-utilities/constants/widgets";
import type { ReactNode } from "korvessa-vendor/react";

type Props = WidgetViewProps<"Feature"> &
  Readonly<{
    image?: ImageRecord | undefined;
    communityId: string | null | undefined;
    profile?: CurrentProfile | undefined;
  }>;

/** A picture beside a few words, and what to do about them. */
function Feature({ image, communityId, profile, styleName, tagName, style, widgetConfig }: Props) {
  // May be without a value; link then passes it on as it is and does no interpolation.
  const path = widgetConfig.getPath("ctaRoute");
  const member = memberProfile(profile);
  const { heading, text } = widgetConfig;
  // A missing type counts as NONE, which hides the button. The picture can still be a link, as
  // that depends on ctaWrapGraphic.
  const ctaType = widgetConfig.ctaType ?? CTA_TYPES.NONE;
  // The button passes its type as look, the picture passes none, so only the button is styled by
  // type. A communityId of null becomes undefined before it goes into the address.
  const link = (content: ReactNode, look?: string) => (
    <ConfiguredLink
      to={path && interpolateUrl(path, { communityId: communityId ?? undefined, profile: member })}
      part={styleName("cta", look)}
      newTab={widgetConfig.ctaTargetBlank}
      outside={widgetConfig.ctaNativeTargetExternal}
    >
      {content}
    </ConfiguredLink>
  );
  // Without a url this has no element, and the check further down then leaves out the link too, so
  // that no empty link is drawn.
  const picture = image?.url && <Image src={image.url} alt={heading ?? ""} />;
  return (
    <WidgetFrame styleName={styleName} tagName={tagName} style={style} className={widgetConfig.layout}>
      <div {...styleName("image")}>{picture && widgetConfig.ctaWrapGraphic ? link(picture) : picture}</div>
      <div {...styleName("content")}>
        {heading && <h3 {...styleName("heading", "t-h1")}>{heading}</h3>}
        {text && <RenderHtml {...styleName("text")} html={text} />}
        {ctaType !== CTA_TYPES.NONE && link(widgetConfig.ctaText || "Call to action", ctaType)}
      </div>
    </WidgetFrame>
  );
}

export default compose(currentPersonAware(), styleNames())(Feature);
