/*
 * Gives a record the labels whose ids it holds: all of them, those of one label set, or those of
 * sets chosen through profile attributes. Each of these ways ends in one private lookup, which
 * reads the ids from the configured field and keeps their order; the way through attributes then
 * sorts by position instead. Nothing is kept between calls, so each one queries again.
 */
import { findCollection, getCollection } from "korvessa-platform/collection/registry";
import type { FieldChoice, Selector } from "korvessa-platform/documents/types";
import type { StoredDocument } from "korvessa-collections/collections/helpers/stored";
import {
  withColorCodingAttributeData,
  withGroupingAttributeData,
} from "korvessa-collections/collections/labels/helpers/helpers";
import type { ClassOf } from "korvessa-collections/helpers/mix";
import type Label from "korvessa-collections/models/labels/label";
import type Attribute from "korvessa-collections/models/profiles/attribute";
import type { LabelSet } from "korvessa-schema/models/labels/label-set";
import { textsIn } from "korvessa-utilities/common/operation";
import {
  ATTRIBUTE_TYPE_LABELS,
  ATTRIBUTE_TYPE_LABELS_FIELD,
} from "korvessa-utilities/constants/attribute-types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { compact, sortBy, uniq } from "korvessa-vendor/lodash";

type Identified = Readonly<{ _id: string }>;

/** Chooses among label sets by what their attributes say, and tells it with them. */
type LabelSetPicker = (
  found: Readonly<{ labelSets: StoredDocument<LabelSet>[]; attributes: Attribute[] }>,
) => readonly Identified[];

/** Records that carry labels: their ids stand in the field of that name. */
const hasLabels =
  ({ labelsKey = ATTRIBUTE_TYPE_LABELS_FIELD }: Readonly<{ labelsKey?: string }> = {}) =>
  <Base extends ClassOf<{ communityId: string }>>(base: Base) =>
    class HasLabels extends base {
      #labelsIds(): string[] {
        return textsIn(Reflect.get(this, labelsKey));
      }

      /** In the order that the record gives them. */
      #findLabels(selector: Selector, fields?: FieldChoice): Label[] {
        const ids = this.#labelsIds();
        if (ids.length === 0) return [];
        const labels = getCollection(COLLECTIONS_NAMES.LABELS);
        // The ids stand after the selector and so replace any _id in it: no selector can reach
        // labels that the record does not carry.
        const found = labels.find({ ...selector, _id: { $in: ids } }, { fields }).fetch();
        // The collection need not return labels in the order of the ids. With ids c, a and labels
        // found as a, c, their ranks are 1 and 0, so c comes first.
        return sortBy(found, ({ _id }) => ids.indexOf(_id));
      }

      getLabels(fields?: FieldChoice): Label[] {
        return this.#findLabels({}, fields);
      }

      /** One for each id, in that order; nothing stands where a label is gone. */
      getLabelsAndSortByLabelsIds(): (Label | undefined)[] {
        // The map lets an id that is listed twice yield its label twice: ids a, x, a with x gone
        // give a, undefined, a, where getLabels gives a once.
        const byId = new Map(this.getLabels().map((label) => [label._id, label]));
        return this.#labelsIds().map((id) => byId.get(id));
      }

      labelsInLabelSetId(labelSetId: string): Label[] {
        return this.#findLabels({ labelSetId });
      }

      labelsInLabelSet({ _id }: Identified): Label[] {
        return this.labelsInLabelSetId(_id);
      }

      /** The record's labels that are choices of certain attributes, in their order. */
      labelsByAttributeSelector(selector: Selector, pick: LabelSetPicker): Label[] {
        // Label sets may be absent from the registry, and the record then has no labels to show
        // here, without an error.
        const collection = findCollection(COLLECTIONS_NAMES.LABEL_SETS);
        if (!collection) return [];
        const attributes = getCollection(COLLECTIONS_NAMES.PROFILES_ATTRIBUTES).findFetch(selector);
        // Attributes can share a label set or have none: s, undefined, s leaves just s. If no id
        // is left, the query is skipped, but pick still runs with an empty list of sets.
        const ids = compact(uniq(attributes.map(({ labelSetId }) => labelSetId)));
        const labelSets = ids.length > 0 ? collection.findFetch({ _id: { $in: ids } }) : [];
        const labels = pick({ labelSets, attributes }).flatMap((labelSet) => this.labelsInLabelSet(labelSet));
        // The sort is stable, so labels with equal positions keep the order in which pick returned
        // their sets.
        return sortBy(labels, "position");
      }

      getLabelsForGroupingAndSorting(): Label[] {
        const { communityId } = this;
        return this.labelsByAttributeSelector(
          { communityId, isForGroupingAndSorting: true, type: ATTRIBUTE_TYPE_LABELS },
          withGroupingAttributeData,
        );
      }

      /** Those whose colours mark the record. */
      labelsInTrackLabelSet(): Label[] {
        const { communityId } = this;
        return this.labelsByAttributeSelector(
          { communityId, isColorCoding: true, type: ATTRIBUTE_TYPE_LABELS },
          withColorCodingAttributeData,
        );
      }
    };

export default hasLabels;
