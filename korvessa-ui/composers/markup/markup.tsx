import { getCollection } from "korvessa-platform/collection/registry";
import { nonreactive } from "korvessa-platform/reactivity/computation";
import { Delayed } from "korvessa-ui/components/shared/delayed";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { Show } from "korvessa-ui/containers/widgets/show";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { composeWhileDrawn } from "korvessa-ui/util/compose/compose-while-drawn";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { logStyleSettings } from "korvessa-utilities/common/logs/style-settings";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { uniq } from "korvessa-vendor/lodash";
import { Suspense } from "korvessa-vendor/react";
import type { ReactNode } from "korvessa-vendor/react";

type WidgetConfig = RecordIn<"widgetConfigs">;
type Holder = Readonly<{ childrenIds?: readonly string[] | undefined }>;

type Needed = Readonly<{
  /** The widget that holds others. */
  widgetConfig?: Holder | undefined;
  widgetConfigId: string;
  isMobile?: boolean | undefined;
  openIds?: readonly string[] | undefined;
}>;

type Found = Readonly<{
  childrenIds: readonly string[] | undefined;
  /** Those that have not arrived are missing in their place. */
  subscribedChildren: (WidgetConfig | undefined)[];
}>;

const find = (id: string): WidgetConfig | undefined =>
  getCollection(COLLECTIONS_NAMES.WIDGET_CONFIGS).findOne(id);

type Around = Readonly<{
  widgetConfigId: string;
  widgetConfig?: Holder | undefined;
  openIds?: readonly string[] | undefined;
}>;

/**
 * The widgets that one holds, each with those that it holds itself. Only the first ones get all that it was given. A
 * widget is never drawn inside itself, whatever its configuration says.
 */
function renderChildren(props: Around): ReactNode[] {
  const { childrenIds = [] } = props.widgetConfig ?? {};
  const openIds = [...(props.openIds ?? []), props.widgetConfigId];
  return childrenIds.map((id, index) => {
    const widgetConfig = openIds.includes(id) ? undefined : nonreactive(() => find(id));
    const isRepeated = childrenIds.indexOf(id) < index;
    return (
      widgetConfig && (
        <Show {...props} key={isRepeated ? `${id} ${index}` : id} widgetConfigId={id} openIds={openIds}>
          {renderChildren({ widgetConfigId: id, widgetConfig, openIds })}
        </Show>
      )
    );
  });
}

/** Gives a widget that holds others these as its children. */
export const markup = () =>
  compose(
    composeWhileDrawn(
      ({ widgetConfig }: Needed, onData: OnData<Found>) => {
        const childrenIds = widgetConfig?.childrenIds;
        onData(null, { childrenIds, subscribedChildren: uniq(childrenIds).map(find) });
      },
      { propsToWatch: ["widgetConfigId", "isMobile", "widgetConfig"] },
      { composerName: "withMarkupTrackerMapper" },
    ),
    adds("markup", (props: Needed & Found) => {
      logStyleSettings("renderMarkup");
      return { children: <Suspense fallback={<Delayed />}>{renderChildren(props)}</Suspense> };
    }),
  );

export default markup;
