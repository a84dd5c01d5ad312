/*
 * Frames a column of widgets and works out how much room it takes among its neighbours. The width
 * comes from the group's style setting, unless the group is within tabs.
 */
import { TabsContext } from "korvessa-ui/components/widgets/tabs/context";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type { StyleSetting } from "korvessa-utilities/common/styles";
import { memo, useContext, useMemo } from "korvessa-vendor/react";
import type { PropsWithChildren } from "korvessa-vendor/react";

type Props = PropsWithChildren<
  Omit<WidgetViewProps, "widgetConfig"> &
    Readonly<{ styleSetting?: Pick<StyleSetting, "styles"> | undefined }>
>;

/** Widgets below each other. Beside other groups it is as wide as its own style says. */
function Group({ styleName, tagName, style, styleSetting, children }: Props) {
  // Within tabs the configured width is ignored, so the group takes the flexible style.
  const { isWithinTabsWidget } = useContext(TabsContext);
  const width = isWithinTabsWidget ? undefined : styleSetting?.styles?.widgetWidth;
  // A widgetWidth of "30%" sets both flexBasis and width to it; without one the group grows and
  // shrinks with the free room. These values are spread last and win over style. The memo keeps
  // the same object while neither input changes.
  const ownStyle = useMemo(
    () => ({ ...style, ...(width ? { flexBasis: width, width } : { flex: "1 1 auto" }) }),
    [style, width],
  );
  return (
    <WidgetFrame styleName={styleName} tagName={tagName} style={ownStyle}>
      {children}
    </WidgetFrame>
  );
}

export default styleNames()(memo(Group));
