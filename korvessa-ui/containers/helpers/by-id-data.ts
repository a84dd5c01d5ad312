import { getCollection } from "korvessa-platform/collection/registry";
import { dataComposer } from "korvessa-ui/containers/helpers/container";
import type { FromProps, May, Props, RecordIn, RouteProps } from "korvessa-ui/containers/helpers/container";
import { getFromRouteParamsOrProps } from "korvessa-ui/containers/helpers/helpers";
import type { Composer } from "korvessa-ui/util/compose/composer";
import { _console } from "korvessa-utilities/common/console";
import { logTrackers } from "korvessa-utilities/common/logs/trackers";
import type { CollectionName } from "korvessa-utilities/constants/collections-names";
import { SUBSCRIBE_DEFAULT_EXPIRES } from "korvessa-utilities/constants/performance";
import { subscribeExpireIn } from "korvessa-utilities/lib/ddp/subscribe-expire-in";
import { RegEx } from "korvessa-vendor/simpl-schema/patterns";

/** An address may name anything. The server refuses to look for what cannot be an id, and nobody waits for it. */
const isNoId = (id: unknown): boolean => typeof id === "string" && !RegEx.Id.test(id);

type FactoryOptions<Name extends CollectionName, Prop, IdProp, More, Needed> = Readonly<{
  collection: Name;
  /** The property that the view gets; the collection's name without one. */
  propName?: Prop;
  publicationName: string;
  /** The property or route parameter that holds the id. */
  idPropName?: IdProp;
  /** Finds the id instead. */
  idPropFilter?: FromProps<Needed, unknown> | undefined;
  /** The field that holds the id, when that is not the document's own. */
  idAttributeName?: string;
  getDefaultTerms?: FromProps<Needed, object>;
  /** Further properties, made of the document that was found. */
  moreResults?: (found: RecordIn<Name> | undefined) => More;
  /** The view waits for the id and for the subscription. */
  shouldBlock?: boolean;
  warnNoId?: boolean;
  shouldRequireId?: boolean;
  /** Nothing is brought while this answers false. */
  shouldRun?: FromProps<Needed, unknown>;
  expireIn?: number | null;
  getExpireIn?: FromProps<Needed, number | null>;
  propsToWatch?: readonly string[];
  shouldSubscribe?: (props: Props, next: Props) => boolean;
  enableLogging?: boolean;
}>;

type CallOptions<Needed> = Readonly<{
  propsToWatch?: readonly string[];
  idPropFilter?: FromProps<Needed, unknown>;
  /** Further terms of the subscription. */
  terms?: object;
}>;

/** Makes the composer of one screen. */
export type ByIdDataMaker<Added extends object, Needed extends object> = <More extends object = object>(
  call?: CallOptions<More>,
) => Composer<Added, RouteProps & Needed & More>;

/** Brings one document. */
export default function byIdData<
  const Name extends CollectionName,
  const Prop extends string = Name,
  const IdProp extends string = "id",
  More extends object = object,
  Needed extends object = object,
>(
  options: FactoryOptions<Name, Prop, IdProp, More, Needed>,
): ByIdDataMaker<Readonly<Partial<Record<Prop, RecordIn<Name>>>> & More, May<IdProp> & Needed>;
export default function byIdData({
  collection,
  propName = collection,
  publicationName,
  idPropName = "id",
  idPropFilter,
  idAttributeName,
  getDefaultTerms = () => ({}),
  moreResults = () => ({}),
  shouldBlock = false,
  warnNoId = true,
  shouldRequireId = true,
  shouldRun = () => true,
  expireIn = SUBSCRIBE_DEFAULT_EXPIRES,
  getExpireIn = () => expireIn,
  propsToWatch = [idPropName],
  shouldSubscribe,
  enableLogging = false,
}: FactoryOptions<CollectionName, string, string, object, Props>) {
  const displayName = `${propName}ByIdData`;
  return ({
    propsToWatch: moreToWatch = [],
    idPropFilter: ownFilter = idPropFilter,
    terms = {},
  }: CallOptions<Props> = {}) =>
    dataComposer(
      (props, onData) => {
        if (shouldRun(props) === false) return onData(null, {});
        const id = ownFilter ? ownFilter(props) : getFromRouteParamsOrProps(props, idPropName);
        if (shouldRequireId && !id) {
          if (warnNoId)
            _console.warn(`[${displayName}] No ID found for lookup:`, {
              id,
              idPropName,
              idPropFilter: ownFilter,
            });
          return shouldBlock ? undefined : onData(null, {});
        }
        const subscription = isNoId(id)
          ? undefined
          : subscribeExpireIn(getExpireIn(props), publicationName, {
              [idAttributeName ?? "id"]: id,
              ...getDefaultTerms(props),
              ...terms,
            });
        if (shouldBlock && subscription?.isLoading())
          return logTrackers(`[${displayName}] shouldBlock and isLoading`, { id, idPropName });
        const result = id ? getCollection(collection).findOne({ [idAttributeName ?? "_id"]: id }) : undefined;
        if (enableLogging) logTrackers(`[${displayName}]`, { id, idPropName, result });
        onData(null, { [propName]: result, ...moreResults(result) });
      },
      {
        displayName,
        composerName: "byIdDataTrackerMapper",
        propsToWatch: [...propsToWatch, "routeParams", ...moreToWatch],
        shouldSubscribe,
      },
    );
}
