/*
 * Renders the HTML held in the widget's settings inside the common frame. The markup comes
 * ready-made from `widgetConfig.value`, so rows and columns are not built here but passed on to
 * `RenderHtml`.
 */
import { RenderHtml } from "korvessa-ui/components/shared/render-html";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";

/** A table that administrators have written. */
const Table = styleNames()(({ widgetConfig, styleName, tagName, style }: WidgetViewProps<"Table">) => (
  <WidgetFrame styleName={styleName} tagName={tagName} style={style}>
    <RenderHtml {...styleName("value")} html={widgetConfig.value} />
  </WidgetFrame>
));

export default Table;
