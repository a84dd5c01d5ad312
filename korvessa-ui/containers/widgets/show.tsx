/*
 * Finds a widget's configuration by its id, follows its changes and draws the container of its
 * type inside an error boundary. `Show` reads the record and decides by device; `Widget` then
 * looks up the container and hands it the place's props, joined by the configuration and its type.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { ErrorCatcher } from "korvessa-ui/composers/with-error-catcher/with-error-catcher";
import { findContainer } from "korvessa-ui/containers/widgets/containers";
import type { WidgetPlace } from "korvessa-ui/containers/widgets/containers";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { _console } from "korvessa-utilities/common/console";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import DEVICES from "korvessa-utilities/constants/devices";
import { createElement } from "korvessa-vendor/react";

function Widget(props: WidgetPlace) {
  const { widgetConfigId, widgetType, children } = props;
  const Container = widgetType && findContainer(widgetType);
  if (Container) {
    _console.debug(`show ${widgetType}`);
    return createElement(Container, props);
  }
  _console.warn(
    `Warning: Widget ${widgetConfigId} of type: ${widgetType} not found. Rendering empty element`,
  );
  // Without a container the children are still drawn, so whatever stands inside an unknown widget
  // is not lost.
  return <div>{children}</div>;
}

/**
 * Shows a widget: with the container of its type, and only on the devices for which it is meant. One that fails leaves
 * the rest of the page as it is.
 */
export function Show(props: Omit<WidgetPlace, "widgetConfig">) {
  const { widgetConfigId, isMobile = false } = props;
  const widgetConfig = useTracker(
    () => getCollection(COLLECTIONS_NAMES.WIDGET_CONFIGS).findOne(widgetConfigId),
    [widgetConfigId],
  );
  const { widgetType, onlyForDevice, updatedAt } = widgetConfig ?? {};
  if (!widgetType) _console.warn(`Warning: Widget type undefined for ${widgetConfigId}`);
  // Stands after the tracker, because a hook must run on each drawing. A widget for "mobile" is
  // compared with the laptop when `isMobile` is missing, and gives null.
  if (onlyForDevice && onlyForDevice !== (isMobile ? DEVICES.MOBILE : DEVICES.LAPTOP)) return null;
  // A later `updatedAt` hands the catcher another version, so a widget that failed is tried again
  // once its record changes. A record without a date counts as 0.
  return (
    <ErrorCatcher
      key={`widget-show-data-${widgetConfigId}`}
      name={`Widget ${widgetConfigId} of type ${widgetType}`}
      version={Number(updatedAt ?? 0)}
    >
      <Widget {...props} widgetConfig={widgetConfig} widgetType={widgetType} />
    </ErrorCatcher>
  );
}

export default Show;
