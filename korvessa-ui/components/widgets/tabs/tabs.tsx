/*
 * Turns each child group of the widget into a tab. The ids come from the widget's settings, the
 * names from the tracked collection, and the content from `Group`, which gets the id and the place
 * it is in. A context tells the groups that they are inside tabs.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import Tabs from "korvessa-ui/components/shared/kit/tabs";
import { TabsContext } from "korvessa-ui/components/widgets/tabs/context";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type { WidgetPlace } from "korvessa-ui/containers/widgets/containers";
import Group from "korvessa-ui/containers/widgets/group/group";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

export { TabsContext };

/**
 * One constant object, so that rendering the tabs again does not make the context's readers render
 * too.
 */
const IN_TABS = { isWithinTabsWidget: true };
const NONE: readonly string[] = [];

type Props = WidgetViewProps<"Tabs"> & Omit<WidgetPlace, "widgetConfig" | "children">;

/** Groups of widgets of which one is seen at a time. */
function TabsWidget({ styleName, tagName, style, ...place }: Props) {
  const { childrenIds = NONE } = place.widgetConfig;
  // The joined ids are the dependency, so a new array with the same ids in the same order does not
  // set the tracker up again.
  const groups = useTracker(
    () =>
      childrenIds.map((id) => ({
        id,
        widgetConfig: getCollection(COLLECTIONS_NAMES.WIDGET_CONFIGS).findOne(id),
      })),
    [childrenIds.join()],
  );
  // The number in a fallback label counts from one: a second group without a name becomes "Tab 2".
  return (
    <WidgetFrame styleName={styleName} tagName={tagName} style={style}>
      <TabsContext value={IN_TABS}>
        <Tabs
          animated={false}
          items={groups.map(({ id, widgetConfig }, index) => ({
            key: id,
            // A tab without a word could not be seen. One whose group is on its way gets its own.
            label: widgetConfig && (widgetConfig.widgetName || `Tab ${index + 1}`),
            children: <Group {...place} widgetConfigId={id} />,
          }))}
        />
      </TabsContext>
    </WidgetFrame>
  );
}

export default styleNames()(TabsWidget);
