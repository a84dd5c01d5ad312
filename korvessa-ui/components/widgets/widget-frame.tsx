import type { Collections } from "korvessa-platform/collection/registry";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import type * as schemas from "korvessa-schema/models/widget-configs";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { ClassValue } from "korvessa-vendor/clsx";
import { createElement } from "korvessa-vendor/react";
import type { CSSProperties, PropsWithChildren } from "korvessa-vendor/react";

type Type = keyof typeof schemas;
type Common = Collections["widgetConfigs"]["record"];

/** A widget with the settings of its type. It may lack any of them: the widget may be older than the setting. */
export type WidgetConfigOf<Of extends Type> = Common &
  Readonly<Partial<Omit<DocumentOf<(typeof schemas)[Of]>, keyof Common>>>;

/**
 * What the view of a widget gets from its container and from `styleNames`: `WidgetViewProps<"CtaBar">`. Without a type
 * it knows what all widgets have in common.
 */
export type WidgetViewProps<Of extends Type = Type> = Readonly<{
  widgetConfig: WidgetConfigOf<Of>;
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
