import { RenderHtml } from "korvessa-ui/components/shared/render-html";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";

/** Texts that stand beside each other. */
const HtmlColumns = ({ styleName, tagName, style, widgetConfig }: WidgetViewProps<"HtmlColumns">) => (
  <WidgetFrame styleName={styleName} tagName={tagName} style={style}>
    {widgetConfig.columns?.map((column, position) => (
      // Columns have no ids: they are what stands at their place.
      <div key={position} {...styleName("text")}>
        <h3 {...styleName("title")}>{column.header}</h3>
        <RenderHtml {...styleName("body")} html={column.body} />
      </div>
    ))}
  </WidgetFrame>
);

export default styleNames()(HtmlColumns);
