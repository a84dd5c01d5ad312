/*
 * Wraps the content of a page in a WidgetFrame and gives that content the id "main-content-div".
 * The height hook is called with the page and its result is not used here, so it matters for what
 * it does when run.
 */
import "korvessa-ui/components/widgets/page-layout/page-layout.css";
import { useHeightFixStylesFromViewport } from "korvessa-ui/components/widgets/helpers";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type { ClassValue } from "korvessa-vendor/clsx";
import type { PropsWithChildren } from "korvessa-vendor/react";

/**
 * Takes the type of page from the hook's own parameter, so the two cannot disagree.
 */
type Props = PropsWithChildren<
  Omit<WidgetViewProps, "widgetConfig"> &
    Parameters<typeof useHeightFixStylesFromViewport>[0] &
    Readonly<{ sectionClassName?: ClassValue }>
>;

/** The frame of a page. */
function PageLayout({ styleName, tagName, style, sectionClassName, page, children }: Props) {
  useHeightFixStylesFromViewport({ page });
  return (
    <WidgetFrame
      styleName={styleName}
      tagName={tagName}
      style={style}
      className={sectionClassName}
      contentId="main-content-div"
    >
      {children}
    </WidgetFrame>
  );
}

export default styleNames()(PageLayout);
