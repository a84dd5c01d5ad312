import { RenderHtml } from "korvessa-ui/components/shared/render-html";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import { textOf } from "korvessa-utilities/common/operation";

/** A text that administrators have written. */
const TextWidget = styleNames()(({ widgetConfig, styleName, tagName }: WidgetViewProps) => (
  <WidgetFrame styleName={styleName} tagName={tagName}>
    <RenderHtml {...styleName("value")} html={textOf(widgetConfig, "value")} />
  </WidgetFrame>
));

export default TextWidget;
