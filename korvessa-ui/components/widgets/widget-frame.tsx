import type { Collections } from "korvessa-platform/collection/registry";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { ClassValue } from "korvessa-vendor/clsx";
import { createElement } from "korvessa-vendor/react";
import type { CSSProperties, PropsWithChildren } from "korvessa-vendor/react";

/** What the view of every widget gets from its container and from `styleNames`. */
export type WidgetViewProps = Readonly<{
  widgetConfig: Collections["widgetConfigs"]["record"];
  styleName: StyleName;
  /** The name of the widget's outer element. */
  tagName?: string | undefined;
  style?: CSSProperties | undefined;
}>;

type Props = PropsWithChildren<
  Omit<WidgetViewProps, "widgetConfig"> & Readonly<{ className?: ClassValue; contentId?: string }>
>;

/** What all widgets have in common: the outer element, its part "section", around the part "container". */
export const WidgetFrame = ({
  styleName,
  tagName = "section",
  style,
  className,
  contentId,
  children,
}: Props) =>
  createElement(
    tagName,
    { ...styleName("section", className), style },
    <div {...styleName("container")} id={contentId}>
      {children}
    </div>,
  );
