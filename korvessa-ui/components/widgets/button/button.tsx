/*
 * Draws a single configured link in the widget's frame. The address, the label and the two
 * settings for how it opens come from the configuration and pass straight to ConfiguredLink, which
 * chooses the browser target on phones.
 */
import { ConfiguredLink } from "korvessa-ui/components/widgets/configured-link";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";

/** A button that leads somewhere. */
const Button = ({ styleName, tagName, widgetConfig }: WidgetViewProps<"Button">) => (
  <WidgetFrame styleName={styleName} tagName={tagName}>
    <ConfiguredLink
      part={styleName("action")}
      to={widgetConfig.url}
      newTab={widgetConfig.blank}
      outside={widgetConfig.nativeTargetExternal}
    >
      {widgetConfig.label}
    </ConfiguredLink>
  </WidgetFrame>
);

export default styleNames()(Button);
