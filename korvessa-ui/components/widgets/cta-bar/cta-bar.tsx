/*
 * Draws a heading, an optional subheading and one link that calls for action. The link's path
 * comes from the configured route, and interpolateUrl fills it with the community's id and the
 * current person's member profile before ConfiguredLink receives it. The layout setting becomes
 * the frame's class, with the left layout as the default.
 */
import { ConfiguredLink } from "korvessa-ui/components/widgets/configured-link";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import type { CurrentProfile } from "korvessa-ui/composers/current-person-aware";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import { compose } from "korvessa-ui/util/compose/composer";
import { memberProfile } from "korvessa-ui/util/member-profile";
import { interpolateUrl } from "korvessa-utilities/common/url/interpolated-url";
import { CTA_BAR_LAYOUTS } from "korvessa-utilities/constants/widgets";

type Props = WidgetViewProps<"CtaBar"> &
  Readonly<{ communityId: string | null | undefined; profile?: CurrentProfile | undefined }>;

/** A few words, and what to do about them. */
function CtaBar({ styleName, widgetConfig, communityId, profile, tagName }: Props) {
  // Where the route gives no path, this value goes to the link as it is and nothing is
  // interpolated. A null communityId is turned into undefined first, and a missing or empty link
  // text is replaced by a standard one.
  const path = widgetConfig.getPath("ctaRoute");
  const member = memberProfile(profile);
  return (
    <WidgetFrame
      styleName={styleName}
      tagName={tagName}
      className={widgetConfig.layout ?? CTA_BAR_LAYOUTS.LEFT}
    >
      <div {...styleName("content")}>
        <h2 {...styleName("heading", "t-h1")}>{widgetConfig.heading}</h2>
        {widgetConfig.subheading && <h3 {...styleName("subheading")}>{widgetConfig.subheading}</h3>}
      </div>
      <div {...styleName("ctaWrap")}>
        <ConfiguredLink
          part={styleName("cta")}
          to={path && interpolateUrl(path, { communityId: communityId ?? undefined, profile: member })}
          newTab={widgetConfig.ctaTargetBlank}
          outside={widgetConfig.ctaNativeTargetExternal}
        >
          {widgetConfig.ctaText || "Call to action"}
        </ConfiguredLink>
      </div>
    </WidgetFrame>
  );
}

export default compose(currentPersonAware(), styleNames())(CtaBar);
