/*
 * Draws a horizontal rule inside the common widget frame, which takes the element name and the
 * style, while the rule gets its class from `styleName`.
 */
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";

/** A line between widgets. */
const Separator = styleNames()(({ styleName, tagName, style }: WidgetViewProps<"Separator">) => (
  <WidgetFrame styleName={styleName} tagName={tagName} style={style}>
    <hr {...styleName("separator")} />
  </WidgetFrame>
));

export default Separator;
