/*
 * Defines the collection of labels and keeps the documents that refer to them in step. Its hooks
 * act on the server only: between them they recount the labels of a set, maintain the suggestions
 * of attributes, create permissions for new labels, and clear up roles and carriers after a
 * removal. They take changed ids, earlier values and removed documents from the hook context. The
 * functions below the class do the shared work on lists of labels, and some writes pass noHooks to
 * keep from setting off further hooks.
 */
import type { NewDocument, WriteOptions } from "korvessa-platform/collection/collection";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import type { Document } from "korvessa-platform/documents/types";
import type { Fields } from "korvessa-platform/ejson";
import { isServer } from "korvessa-platform/environment";
import builder from "korvessa-collections/collections/helpers/builder";
import { touch, updateRecords } from "korvessa-collections/collections/profiles/helpers";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import { collectionEnhanceable } from "korvessa-collections/collections/mixins/collection-enhanceable";
import common from "korvessa-collections/collections/mixins/common";
import countInvalidatable from "korvessa-collections/collections/mixins/count-invalidatable";
import hooks, {
  type AfterInsert,
  type AfterRemove,
  type AfterUpdate,
} from "korvessa-collections/collections/mixins/hooks";
import orderable from "korvessa-collections/collections/mixins/orderable";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import removable from "korvessa-collections/collections/mixins/removable";
import sampleable from "korvessa-collections/collections/mixins/sampleable";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import trackRemoves from "korvessa-collections/collections/mixins/track-removes";
import trackable from "korvessa-collections/collections/mixins/virtual/trackable";
import { mix } from "korvessa-collections/helpers/mix";
import Label, { LISTED_LABEL_FIELDS } from "korvessa-collections/models/labels/label";
import * as labelsQueries from "korvessa-collections/query-builders/labels";
import labelSchema, { type Label as LabelFields } from "korvessa-schema/models/labels/label";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { groupBy, pick, uniq } from "korvessa-vendor/lodash";

/**
 * The underscored field is an instruction to findOrCreate, which takes it out of the label and
 * passes it on under another name.
 */
type NewLabel = Pick<LabelFields, "name" | "communityId" | "collectionName"> &
  Partial<LabelFields> &
  Readonly<{ _addToSuggestedLabels?: boolean }>;

/** What is searched for by the names of its labels too. */
const FOUND_BY_LABELS: readonly string[] = [
  COLLECTIONS_NAMES.MEETINGS,
  COLLECTIONS_NAMES.PEOPLE_PROFILES,
  COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES,
];

/** The tags of people, organisations, meetings and answers. */
class Labels extends mix(
  stored({
    name: COLLECTIONS_NAMES.LABELS,
    schema: labelSchema,
    record: Label,
    associations: {
      labelSet: COLLECTIONS_NAMES.LABEL_SETS,
    },
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  orderable({ scopeTo: ["communityId", "labelSetId"] }),
  trackRemoves(),
  trackable(["name"]),
  sampleable,
  redisNamespaceble,
  queryable2(labelsQueries),
  persistable,
  removable,
  countInvalidatable(),
  collectionEnhanceable(),
) {
  static readonly FIELD_RESTRICTIONS = LISTED_LABEL_FIELDS;

  /** The id of the label of this name in its set. A new one may join those that its attribute suggests. */
  findOrCreate({ _addToSuggestedLabels = false, ...label }: NewLabel): string {
    // The null serves the look-up only, so that a label without a set is not taken for one of the
    // same name in some set. The insert gets the label as it was given.
    const { name, communityId, collectionName, labelSetId = null } = label;
    // Look-up and insert form one step, so two callers asking for the same name cannot both insert
    // it.
    return atomic(() => {
      const present = this.findOne({ name, communityId, collectionName, labelSetId });
      // The afterInsert hook reads this flag through suggestWhereAsked. A label that is already
      // present is returned untouched, whatever the flag says.
      return present?._id ?? this.insert({ ...label, addToAttributeSuggestedLabels: _addToSuggestedLabels });
    });
  }

  /** The labels that those receive who have one of these roles in a meeting. */
  findLabelsByMeetingRoles(communityId: string, keys: readonly string[]): Label[] {
    const roles = getCollection(COLLECTIONS_NAMES.MEETINGS_ROLES).find({ communityId, key: { $in: keys } });
    // Roles without a label fall out here, as flatMap flattens the empty array away: "a",
    // undefined, "b" becomes "a", "b".
    const ids = roles.fetch().flatMap(({ labelId }) => labelId ?? []);
    // With no ids there is nothing to find, and the query is spared. An id that occurs twice,
    // because two roles share a label, still gives one label.
    return ids.length > 0 ? this.find({ _id: { $in: ids } }).fetch() : [];
  }

  /** Copies keep the order in which they come. */
  protected override add(document: NewDocument, options: WriteOptions): string {
    // Translates the caller's option into the skipMove option, in a copy, so the object passed in
    // stays as it is.
    return super.add(document, options["ignoreOrdering"] ? { ...options, skipMove: true } : options);
  }

  /**
   * The count needs only the labelSetId of the document as written, whereas the suggestion needs
   * the label's _id and therefore reads the stored label. The count comes after the insert, so it
   * includes the new label.
   */
  override afterInsert(...[id, document, options, context]: AfterInsert): void {
    super.afterInsert(id, document, options, context);
    if (!isServer) return;
    countLabelsOf([document]);
    suggestWhereAsked(this.find(id).fetch(), document);
    const { communityId, collectionName } = document;
    getCollection(COLLECTIONS_NAMES.PERMISSIONS).createPermissionForLabel({
      labelId: id,
      communityId: String(communityId),
      collectionName: String(collectionName),
    });
  }

  /** Whoever carries a renamed label is found by its new name. */
  override afterUpdate(...[selector, modifier, options, result, context]: AfterUpdate): void {
    super.afterUpdate(selector, modifier, options, result, context);
    // When the context reports no changes, the defaults lead to an empty list of labels and the
    // rest does nothing.
    const { changedIds = [], prevValues = {} } = context;
    if (!isServer) return;
    // Read after the write, so label.name is the new name, while prevValues still holds the old
    // one.
    const labels = this.find({ _id: { $in: changedIds } }).fetch();
    suggestWhereAsked(labels, modifier.$set);
    for (const label of labels) {
      const before = prevValues[label._id];
      // Without an earlier value a rename cannot be told, and the label is passed over.
      const isRenamed = before && before["name"] !== label.name;
      // The conditions stop at the first that fails, so the attribute is looked up only for
      // renamed labels in one of the listed collections.
      if (
        isRenamed &&
        FOUND_BY_LABELS.includes(label.collectionName) &&
        label.profileAttribute()?.isSearchable
      )
        touch(label, { labelsIds: label._id });
    }
  }

  /** Who carried the label carries it no more, and has the roles of those without it. */
  override afterRemove(...[selector, options, result, context]: AfterRemove): void {
    super.afterRemove(selector, options, result, context);
    // The labels are gone from the table by now, so their ids, sets and owners have to come from
    // the documents kept in the context.
    const { removedItems: removed = [] } = context;
    if (!isServer || removed.length === 0) return;
    countLabelsOf(removed);
    const ids = { $in: removed.map(({ _id }) => _id) };
    // Hooks are left on for this removal, unlike for the two updates that follow.
    getCollection(COLLECTIONS_NAMES.PERMISSIONS_ROLES).remove({ labelId: ids });
    // One update covers all attributes of the sets concerned and pulls all removed ids at once.
    getCollection(COLLECTIONS_NAMES.PROFILES_ATTRIBUTES).update(
      { labelSetId: { $in: uniq(removed.map(({ labelSetId }) => labelSetId)) } },
      { $pull: { suggestedLabelsIds: ids } },
      { multi: true, noHooks: true },
    );
    // Else the next speaker would get a label that is no more.
    getCollection(COLLECTIONS_NAMES.MEETINGS_ROLES).update(
      { labelId: ids },
      { $unset: { labelId: "" } },
      { multi: true, noHooks: true },
    );
    // Comes last, when the roles tied to these labels are already removed, so that work on the
    // carriers starts from a state without them.
    takeFromCarriers(removed);
  }
}

const OWNER = ["communityId", "collectionName"] as const;

/**
 * Carriers are updated per owner, so the labels are grouped by community and collection. Two
 * labels of c1 for meetings and one of c1 for people's profiles give two calls, the first with two
 * ids.
 */
function takeFromCarriers(removed: readonly Document[]): void {
  const ownerSchema = labelSchema.pick(...OWNER);
  for (const labels of Object.values(groupBy(removed, (label) => Object.values(pick(label, OWNER)).join()))) {
    // A group has at least one label, and all its labels share these two values, so the first can
    // speak for them.
    const owner = pick(labels[0], OWNER);
    const labelsIds = { $in: labels.map(({ _id }) => _id) };
    // A group whose owner does not fit the schema is skipped without an error. The same condition
    // serves twice: it picks the records that carry the labels, and it says which ids to pull from
    // them.
    if (ownerSchema.accepts(owner)) updateRecords(owner, { $pull: { labelsIds } }, { labelsIds });
  }
}

/** A label can be written together with the wish that its attribute suggests it. */
function suggestWhereAsked(labels: readonly Label[], written: Fields = {}): void {
  // Only true itself counts. An update without $set arrives as undefined, becomes an empty object
  // and ends here.
  if (written["addToAttributeSuggestedLabels"] !== true) return;
  // $addToSet keeps a label that is suggested already from being listed twice. Labels outside any
  // set have no attribute to go to and are skipped.
  for (const { _id, communityId, labelSetId } of labels)
    if (labelSetId)
      getCollection(COLLECTIONS_NAMES.PROFILES_ATTRIBUTES).update(
        { communityId, labelSetId },
        { $addToSet: { suggestedLabelsIds: _id } },
      );
}

/** Label sets say how many labels they have. */
function countLabelsOf(labels: readonly (NewDocument | Document)[]): void {
  // Each set is counted once: three labels of one set and one label without a set lead to a single
  // count.
  for (const _id of uniq(labels.flatMap(({ labelSetId }) => labelSetId ?? []))) {
    // Counting the table anew, instead of adding or subtracting, gives the right number however
    // many labels came or went in one call.
    const labelsCount = getCollection(COLLECTIONS_NAMES.LABELS).table.count({
      selector: { labelSetId: _id },
    });
    getCollection(COLLECTIONS_NAMES.LABEL_SETS).update({ _id }, { $set: { labelsCount } }, { noHooks: true });
  }
}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    labels: Labels;
  }
}

export const LabelsCollection = builder(Labels, COLLECTIONS_NAMES.LABELS);

export default LabelsCollection;
