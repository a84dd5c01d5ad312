import { AppLink } from "korvessa-ui/components/shared/app-link";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { CORDOVA_BROWSER_TARGETS } from "korvessa-utilities/lib/cordova/cordova";

/** A button that leads somewhere. */
const Button = ({ styleName, tagName, widgetConfig }: WidgetViewProps) => (
  <WidgetFrame styleName={styleName} tagName={tagName}>
    <AppLink
      {...styleName("action")}
      to={textOf(widgetConfig, "url")}
      openInNewTab={memberOf(widgetConfig, "blank") === true}
      cordovaTarget={
        memberOf(widgetConfig, "nativeTargetExternal") === true
          ? CORDOVA_BROWSER_TARGETS.EXTERNAL
          : CORDOVA_BROWSER_TARGETS.INTERNAL
      }
    >
      {textOf(widgetConfig, "label")}
    </AppLink>
  </WidgetFrame>
);

export default styleNames()(Button);
