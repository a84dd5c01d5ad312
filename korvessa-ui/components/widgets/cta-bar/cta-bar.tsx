import { AppLink } from "korvessa-ui/components/shared/app-link";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import type { CurrentProfile } from "korvessa-ui/composers/current-person-aware";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import { compose } from "korvessa-ui/util/compose/composer";
import { memberProfile } from "korvessa-ui/util/member-profile";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { interpolateUrl } from "korvessa-utilities/common/url/interpolated-url";
import { CORDOVA_BROWSER_TARGETS } from "korvessa-utilities/lib/cordova/cordova";
import { CTA_BAR_LAYOUTS } from "korvessa-utilities/constants/widgets";

type Props = WidgetViewProps &
  Readonly<{ communityId: string | null | undefined; profile?: CurrentProfile | undefined }>;

/** A few words, and what to do about them. */
function CtaBar({ styleName, widgetConfig, communityId, profile, tagName }: Props) {
  const path = widgetConfig.getPath("ctaRoute");
  const member = memberProfile(profile);
  const subheading = textOf(widgetConfig, "subheading");
  const isExternal = memberOf(widgetConfig, "ctaNativeTargetExternal") === true;
  return (
    <WidgetFrame
      styleName={styleName}
      tagName={tagName}
      className={textOf(widgetConfig, "layout") ?? CTA_BAR_LAYOUTS.LEFT}
    >
      <div {...styleName("content")}>
        <h2 {...styleName("heading", "t-h1")}>{textOf(widgetConfig, "heading")}</h2>
        {subheading && <h3 {...styleName("subheading")}>{subheading}</h3>}
      </div>
      <div {...styleName("ctaWrap")}>
        <AppLink
          {...styleName("cta")}
          to={path && interpolateUrl(path, { communityId: communityId ?? undefined, profile: member })}
          openInNewTab={memberOf(widgetConfig, "ctaTargetBlank") === true}
          cordovaTarget={isExternal ? CORDOVA_BROWSER_TARGETS.EXTERNAL : CORDOVA_BROWSER_TARGETS.INTERNAL}
        >
          {textOf(widgetConfig, "ctaText") || "Call to action"}
        </AppLink>
      </div>
    </WidgetFrame>
  );
}

export default compose(currentPersonAware(), styleNames())(CtaBar);
