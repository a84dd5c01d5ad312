/*
 * Puts the HTML from the widget's settings into the common frame. The content is passed on as it
 * stands, and `styleName` gives the element around it the class of the "value" part.
 */
import { RenderHtml } from "korvessa-ui/components/shared/render-html";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";

/** A text that administrators have written. */
const TextWidget = styleNames()(({ widgetConfig, styleName, tagName }: WidgetViewProps<"Text">) => (
  <WidgetFrame styleName={styleName} tagName={tagName}>
    <RenderHtml {...styleName("value")} html={widgetConfig.value} />
  </WidgetFrame>
));

export default TextWidget;
