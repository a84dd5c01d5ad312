import { RenderHtml } from "korvessa-ui/components/shared/render-html";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import { membersOf, textOf } from "korvessa-utilities/common/operation";

/** Texts that stand beside each other. */
const HtmlColumns = ({ styleName, tagName, style, widgetConfig }: WidgetViewProps) => (
  <WidgetFrame styleName={styleName} tagName={tagName} style={style}>
    {membersOf(widgetConfig, "columns").map((column, position) => (
      // Columns have no ids: they are what stands at their place.
      <div key={position} {...styleName("text")}>
        <h3 {...styleName("title")}>{textOf(column, "header")}</h3>
        <RenderHtml {...styleName("body")} html={textOf(column, "body")} />
      </div>
    ))}
  </WidgetFrame>
);

export default styleNames()(HtmlColumns);
