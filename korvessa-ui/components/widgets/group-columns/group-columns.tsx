/*
 * Frames a row of groups, handed in as children, and chooses the classes that say how they are
 * laid out.
 */
import "korvessa-ui/components/widgets/group-columns/group-columns.css";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import { memo } from "korvessa-vendor/react";
import type { PropsWithChildren } from "korvessa-vendor/react";

type Props = PropsWithChildren<
  WidgetViewProps<"GroupColumns"> &
    Readonly<{
      className?: string | undefined;
      /** It is a section of the page itself, not a row somewhere in it. */
      rootColumns?: boolean | undefined;
    }>
>;

/** Groups side by side. */
function GroupColumnsWidget({
  styleName,
  tagName,
  style,
  className,
  rootColumns = false,
  widgetConfig,
  children,
}: Props) {
  // Used only for its length; what is drawn comes from children.
  const { childrenIds = [] } = widgetConfig;
  // The first class needs at least two ids and a row that is not a root section: one id gives no
  // class, two give it. Stacking is set by the configuration alone.
  const classes = {
    "multi-columns": !rootColumns && childrenIds.length > 1,
    "stack-columns": widgetConfig.stackColumns,
  };
  return (
    <WidgetFrame styleName={styleName} tagName={tagName} style={style} className={[className, classes]}>
      {children}
    </WidgetFrame>
  );
}

/**
 * With memo the row is drawn again only if a prop differs by shallow comparison, and new children
 * count as a difference.
 */
export default styleNames()(memo(GroupColumnsWidget));
