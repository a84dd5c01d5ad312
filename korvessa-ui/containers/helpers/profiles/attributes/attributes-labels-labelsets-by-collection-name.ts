/*
 * Loads a community's added attributes together with the label sets and labels they refer to. One
 * subscription asks for all three; the attributes are then read first, because their labelSetIds
 * decide which sets and labels are picked. The three lists are passed on in a single call, so that
 * the view gets them from the same run.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { CommunityProps, RecordIn } from "korvessa-ui/containers/helpers/container";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";

const { LABEL_SETS, LABELS, PROFILES_ATTRIBUTES } = COLLECTIONS_NAMES;

type Options = Readonly<{
  /** What the attributes belong to. Without it the property of that name says so. */
  collectionName?: string;
  /**
   * When false, the lists are passed on while still loading and may be incomplete.
   */
  shouldBlock?: boolean;
  /**
   * This goes only into the subscription's terms; the query below doesn't use it.
   */
  ignoreIsSortAlphaOnFilter?: boolean;
  ignoreLabels?: boolean;
  /** Only those by which lists are grouped and sorted. */
  onlyGroupAndSortAttribute?: boolean;
}>;

type Flag = boolean | null | undefined;
type Needed = CommunityProps &
  Readonly<{
    collectionName?: string;
    meeting?: Readonly<{ isPrivate?: Flag }> | null | undefined;
    isPrivate?: Flag;
    ignoreAttributeNames?: readonly string[] | undefined;
  }>;

export type AttributesWithLabels = Readonly<{
  attributes: RecordIn<typeof PROFILES_ATTRIBUTES>[];
  labelSets: RecordIn<typeof LABEL_SETS>[];
  labels: RecordIn<typeof LABELS>[];
}>;

/** Brings the fields that a community has added to its people, organisations or meetings, with their choices. */
const attributesLabelsLabelSetsByCollectionName = ({
  collectionName: ownName,
  shouldBlock = false,
  ignoreIsSortAlphaOnFilter,
  ignoreLabels,
  onlyGroupAndSortAttribute,
}: Options = {}) =>
  composeWithTracker(
    (props: Needed, onData: OnData<AttributesWithLabels>) => {
      const { communityId, meeting, ignoreAttributeNames: ignoreNames = [] } = props;
      // The option wins over the property, and the same name serves both the subscription and the
      // query.
      const collectionName = ownName ?? props.collectionName;
      const subscription = subscribe("profiles/attributes#byCollectionName(withLabelSetsLabels)", {
        collectionName,
        communityId,
        ignoreIsSortAlphaOnFilter,
        ignoreLabels,
        ignoreNames,
        onlyGroupAndSortAttribute,
      });
      if (shouldBlock && subscription.isLoading()) return;

      // Each condition is spread in only when it holds, so an unset flag doesn't narrow the
      // search. The meeting's own isPrivate goes before the property even when it is false: false
      // with a property of true adds no condition, while a meeting without the flag leaves the
      // choice to the property.
      const attributes = getCollection(PROFILES_ATTRIBUTES)
        .find(
          {
            collectionName,
            ...((meeting?.isPrivate ?? props.isPrivate) && { isUsedForPrivateItems: true }),
            ...(ignoreNames.length > 0 && { name: { $nin: ignoreNames } }),
            ...(onlyGroupAndSortAttribute && { isForGroupingAndSorting: true }),
          },
          { sort: { position: 1, name: 1 } },
        )
        .fetch();
      // Attributes without a label set drop out here; if none has one, the list is empty and
      // matches nothing.
      const labelSetsIds = { $in: attributes.flatMap(({ labelSetId }) => labelSetId || []) };
      onData(null, {
        attributes,
        labelSets: getCollection(LABEL_SETS).find({ _id: labelSetsIds }).fetch(),
        labels: ignoreLabels ? [] : getCollection(LABELS).find({ labelSetId: labelSetsIds }).fetch(),
      });
    },
    { propsToWatch: "collectionName" },
  );

export default attributesLabelsLabelSetsByCollectionName;
