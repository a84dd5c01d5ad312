import { getCollection } from "korvessa-platform/collection/registry";
import { widgetContainers } from "korvessa-ui/containers/widgets/containers";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { _console } from "korvessa-utilities/common/console";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import DEVICES from "korvessa-utilities/constants/devices";
import type { PropsWithChildren } from "korvessa-vendor/react";

type Props = PropsWithChildren<
  Readonly<{ widgetConfigId: string; isMobile?: boolean | undefined; [property: string]: unknown }>
>;

/** Shows a widget: with the container of its type, and only on the devices for which it is meant. */
export function Show(props: Props) {
  const { widgetConfigId, isMobile = false, children } = props;
  const { widgetType, onlyForDevice } =
    useTracker(
      () => getCollection(COLLECTIONS_NAMES.WIDGET_CONFIGS).findOne(widgetConfigId),
      [widgetConfigId],
    ) ?? {};
  if (onlyForDevice && onlyForDevice !== (isMobile ? DEVICES.MOBILE : DEVICES.LAPTOP)) return null;

  const Container = widgetContainers[widgetType ?? ""];
  if (Container) return <Container {...props} widgetType={widgetType} />;
  _console.warn(`Widget ${widgetConfigId} of type "${widgetType}" not found. Rendering empty element`);
  return <div>{children}</div>;
}

export default Show;
