import { getCollection } from "korvessa-platform/collection/registry";
import { dataComposer } from "korvessa-ui/containers/helpers/container";
import type { FromProps, May, Props, RecordIn } from "korvessa-ui/containers/helpers/container";
import type { Composer } from "korvessa-ui/util/compose/composer";
import { _console } from "korvessa-utilities/common/console";
import { logTrackers } from "korvessa-utilities/common/logs/trackers";
import type { CollectionName } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";

type FactoryOptions<Name, Prop, IdsProp> = Readonly<{
  collection: Name;
  /** The property that the view gets. */
  propName: Prop;
  publicationName: string;
  /** The property that holds the ids, and the name under which they are asked for. */
  idPropName?: IdsProp | undefined;
  propsToWatch?: readonly string[];
  /** The view waits for ids and for the subscription. */
  shouldBlock?: boolean;
  enableLogging?: boolean;
}>;

type CallOptions<Needed> = Readonly<{
  /** Finds the ids instead. */
  idsPropFilter?: FromProps<Needed, readonly unknown[] | null | undefined>;
  /** Keeps the documents that the parent has given already, after those that were found. */
  accumulate?: boolean;
}>;

/** Makes the composer of one screen. */
export type ByIdsDataMaker<Added extends object, Needed extends object> = <More extends object = object>(
  call?: CallOptions<More>,
) => Composer<Added, Needed & More>;

const listOf = (value: unknown): readonly unknown[] | undefined => (Array.isArray(value) ? value : undefined);

/** Brings the documents of a list of ids. */
export default function byIdsData<
  const Name extends CollectionName,
  const Prop extends string,
  const IdsProp extends string = "ids",
>(
  options: FactoryOptions<Name, Prop, IdsProp>,
): ByIdsDataMaker<Readonly<Partial<Record<Prop, RecordIn<Name>[]>> & { isLoading?: boolean }>, May<IdsProp>>;
export default function byIdsData({
  collection,
  propName,
  publicationName,
  idPropName = "ids",
  propsToWatch = [idPropName],
  shouldBlock = false,
  enableLogging = false,
}: FactoryOptions<CollectionName, string, string>) {
  if (!collection) throw new Error("collection is required");
  const displayName = `${propName}ByIdsData`;
  return ({ idsPropFilter, accumulate = false }: CallOptions<Props> = {}) =>
    dataComposer(
      (props, onData) => {
        const ids = idsPropFilter ? idsPropFilter(props) : listOf(props[idPropName]);
        if (!ids) {
          _console.warn(`[${displayName}] No IDs found for lookup:`, { ids, idAttribute: idPropName, props });
          return shouldBlock ? undefined : onData(null, {});
        }
        const isLoading = subscribe(publicationName, { [idPropName]: ids }).isLoading();
        if (shouldBlock && isLoading) return;
        const found = getCollection(collection)
          .find({ _id: { $in: ids } })
          .fetch();
        const result = accumulate ? [...found, ...(listOf(props[propName]) ?? [])] : found;
        if (enableLogging) logTrackers(`[${displayName}]`, { ids, result });
        onData(null, { [propName]: result, isLoading });
      },
      { displayName, composerName: "byIdsDataTrackerMapper", propsToWatch },
    );
}
