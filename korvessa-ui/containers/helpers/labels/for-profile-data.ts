/*
 * Turns the label ids on a record into label documents, then keeps those whose set belongs to a
 * profile attribute. Data runs from the record's labelsIds to the labels, from their sets to the
 * attributes, and back to filter and group the labels. Only labels are subscribed to here; the
 * attributes must have been loaded by another container, or the result is empty.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { Selector } from "korvessa-platform/documents/types";
import type { CommunityProps, May, Props, RecordIn } from "korvessa-ui/containers/helpers/container";
import type { Composer } from "korvessa-ui/util/compose/composer";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { mapBy } from "korvessa-utilities/common/entities";
import { memberOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";
import { sortBy } from "korvessa-vendor/lodash";

const { LABELS, PROFILES_ATTRIBUTES } = COLLECTIONS_NAMES;

type Label = RecordIn<typeof LABELS>;
type Attribute = RecordIn<typeof PROFILES_ATTRIBUTES>;

type Options<Field> = Readonly<{
  collection?: typeof LABELS;
  /** The property that holds the profile, or any other record with labels. */
  profileField?: Field;
  /** Only the labels of these attributes. */
  attributeSelector?: Selector;
}>;

type Added = Readonly<{
  labels: Label[];
  /**
   * Keyed by the label set, because that is the field which a label and its attribute share.
   */
  attributesByLabelSetId?: Readonly<Record<string, Attribute>>;
  /**
   * This list and the next are subsets of labels. A label is in both if its attribute has both
   * flags.
   */
  ribbonLabels?: Label[];
  colorCodingLabels?: Label[];
}>;

/**
 * With skipLabelsSubscription the labels are still read locally, so something else must have
 * loaded them.
 */
type Needed = CommunityProps & Readonly<{ skipLabelsSubscription?: boolean | undefined }>;

/** Brings the labels of a record that are choices of an attribute, as the record orders them, and those that mark it by a ribbon or a colour. */
export default function labelsForProfile<const Field extends string = "profile">(
  options?: Options<Field>,
): () => Composer<Added, Needed & May<Field>>;
export default function labelsForProfile({
  collection = LABELS,
  profileField = "profile",
  attributeSelector = {},
}: Options<string> = {}) {
  return () =>
    composeWithTracker(
      (props: Needed & Props, onData: OnData<Added>) => {
        const ids = memberOf(props[profileField], "labelsIds");
        // A record without labels gets an empty list and none of the optional properties, so views
        // must cope with their absence.
        if (!Array.isArray(ids) || ids.length === 0) return onData(null, { labels: [] });
        const { communityId, skipLabelsSubscription } = props;
        if (!skipLabelsSubscription) subscribe(`${collection}/labels#byIds`, { communityId, ids });

        const stored = getCollection(collection)
          .find({ _id: { $in: ids } })
          .fetch();
        // A query by ids does not keep the order of the ids. For ids [red, blue] and stored [blue,
        // red] the sort keys are 1 and 0, which gives red, then blue.
        const found = sortBy(stored, ({ _id }) => ids.indexOf(_id));
        const labelSetId = { $in: found.map((label) => label.labelSetId) };
        // The caller's selector is spread last and narrows the attributes, and through them the
        // labels.
        const attributes = getCollection(PROFILES_ATTRIBUTES)
          .find({ labelSetId, ...attributeSelector })
          .fetch();
        const attributesByLabelSetId = mapBy(attributes, (attribute) => attribute.labelSetId);
        const attributeOf = (label: Label) => attributesByLabelSetId[label.labelSetId ?? ""];
        // A label goes if no attribute found above uses its set, even though the record lists it.
        const labels = found.filter(attributeOf);
        onData(null, {
          labels,
          attributesByLabelSetId,
          ribbonLabels: labels.filter((label) => attributeOf(label)?.isRibbons),
          colorCodingLabels: labels.filter((label) => attributeOf(label)?.isColorCoding),
        });
      },
      { propsToWatch: ["profile", profileField] },
      { composerName: `${collection}ByCurrentCommunityData` },
    );
}
