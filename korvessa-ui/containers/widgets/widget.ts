import type { Collections } from "korvessa-platform/collection/registry";
import scrollTarget from "korvessa-ui/composers/scroll-target/scroll-target";
import { withWidgetData } from "korvessa-ui/composers/with-widget-data/with-widget-data";
import { compose } from "korvessa-ui/util/compose/composer";

type Config = Collections["widgetConfigs"]["record"];

/** Lets the page scroll to a widget by the name "widget-" and its id. */
export const widgetTarget = () =>
  scrollTarget({
    getName: ({ widgetConfig }: Readonly<{ widgetConfig?: Pick<Config, "_id"> | undefined }>) =>
      `widget-${widgetConfig?._id}`,
  });

/**
 * What the container of a widget begins with: the widget's configuration and style, and a name by which the page
 * scrolls to it. The name given here stands in warnings.
 */
export const widget = (widgetComponentName: string, options: Readonly<{ shouldGetFilter?: boolean }> = {}) =>
  compose(withWidgetData({ widgetComponentName, ...options }), widgetTarget());
