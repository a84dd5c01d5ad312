import type { FieldChoice } from "korvessa-platform/documents/types";
import { getCollection } from "korvessa-platform/collection/registry";
import { mix } from "korvessa-collections/helpers/mix";
import type LabelSet from "korvessa-collections/models/labels/label-set";
import hasAssociatedCollection from "korvessa-collections/models/mixins/has-associated-collection";
import type PermissionRole from "korvessa-collections/models/permissions/role";
import type Attribute from "korvessa-collections/models/profiles/attribute";
import { recordOf } from "korvessa-collections/models/record";
import labelSchema from "korvessa-schema/models/labels/label";
import { buildNoopThrow } from "korvessa-utilities/common/noop";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** What lists of labels leave out. */
export const LISTED_LABEL_FIELDS: FieldChoice = { needsToBeCounted: 0, isSample: 0 };

/** Their records stand for one label each; all others carry a list of them. */
const STAND_FOR_LABEL: ReadonlySet<string> = new Set([
  COLLECTIONS_NAMES.MEETINGS_ROLES,
  COLLECTIONS_NAMES.PERMISSIONS_ROLES,
]);

/** A tag. Its `collectionName` says what it tags. */
export default class Label extends mix(recordOf(labelSchema.omit("labelSet")), hasAssociatedCollection()) {
  /** The role of all who carry the label. */
  getRole(): PermissionRole | undefined {
    return getCollection(COLLECTIONS_NAMES.PERMISSIONS_ROLES).findOne({ labelId: this._id });
  }

  getLabelSet(): LabelSet | undefined {
    return this.labelSetId ? getCollection(COLLECTIONS_NAMES.LABEL_SETS).findOne(this.labelSetId) : undefined;
  }

  labelSet(): LabelSet | undefined {
    return this.getLabelSet();
  }

  /** The attribute whose choices the label is one of. */
  profileAttribute(): Attribute | undefined {
    const { labelSetId } = this;
    return labelSetId
      ? getCollection(COLLECTIONS_NAMES.PROFILES_ATTRIBUTES).findOne({ labelSetId })
      : undefined;
  }

  /** Nobody may have two meetings with the label on their agenda. */
  hasRestrictions(): boolean {
    return Boolean(this.isExclusiveOnMyAgenda);
  }

  override toString(): string {
    return this.name;
  }

  /** Stores how many records carry the label. */
  updateCounts(): void {
    const { _id, communityId, collectionName } = this;
    const carrying = { communityId, [STAND_FOR_LABEL.has(collectionName) ? "labelId" : "labelsIds"]: _id };
    const usedCount = this.associatedCollection()?.find(carrying).count();
    if (usedCount === undefined || usedCount === this.usedCount) return;
    const options = { noHooks: true, communityId };
    getCollection(COLLECTIONS_NAMES.LABELS).update(_id, { $set: { usedCount } }, options, buildNoopThrow());
  }
}
