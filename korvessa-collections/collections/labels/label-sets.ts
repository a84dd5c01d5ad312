/*
 * Defines the collection of label sets on top of a stack of mixins and makes it known to the
 * registry under its name. Finding or creating a set is one atomic step. Removing sets first
 * removes their labels through the labels collection, so the hooks of that collection run as well.
 * The labels collection is reached through the registry at call time, which spares an import
 * between the two modules.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { MethodError } from "korvessa-platform/errors";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import { collectionEnhanceable } from "korvessa-collections/collections/mixins/collection-enhanceable";
import common from "korvessa-collections/collections/mixins/common";
import emitEvent from "korvessa-collections/collections/mixins/emit-event";
import hooks, { type BeforeRemove } from "korvessa-collections/collections/mixins/hooks";
import { methodCacheable } from "korvessa-collections/collections/mixins/method-cacheable";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import removable from "korvessa-collections/collections/mixins/removable";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import trackRemoves from "korvessa-collections/collections/mixins/track-removes";
import { mix } from "korvessa-collections/helpers/mix";
import LabelSet from "korvessa-collections/models/labels/label-set";
import * as labelSetsQueries from "korvessa-collections/query-builders/labels/label-sets";
import labelSetSchema, { type LabelSet as NewLabelSet } from "korvessa-schema/models/labels/label-set";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { NOT_ALLOWED_ERROR } from "korvessa-utilities/constants/errors";

/** The lists of choices of each community: tracks, ribbons, the answers to its questions. */
class LabelSets extends mix(
  stored({ name: COLLECTIONS_NAMES.LABEL_SETS, schema: labelSetSchema, record: LabelSet }),
  hooks,
  common,
  timestampable,
  aggregatable,
  persistable,
  redisNamespaceble,
  queryable2(labelSetsQueries),
  removable,
  trackRemoves(),
  collectionEnhanceable(),
  methodCacheable({ ttl: 30_000 }, "findFetch"),
  methodCacheable({ ttl: 30_000 }, "findOne"),
  emitEvent,
) {
  /** The id of the set of this name, also when two ask for it at once. */
  findOrCreate(labelSet: Omit<NewLabelSet, "key">): string {
    // These three fields alone decide whether a set is present. Other fields count only for an
    // insert: a set that is found is not changed to match them.
    const { name, collectionName, communityId } = labelSet;
    // Without the atomic step, a second caller could insert the same set between the look-up and
    // the insert.
    return atomic(() => this.findOne({ name, collectionName, communityId })?._id ?? this.insert(labelSet));
  }

  /** Labels go with their set. Sets that must stay are kept, and then all others too, unless `force` is given. */
  override beforeRemove(...[selector, options, context]: BeforeRemove): boolean | void {
    // Read before anything is removed, because the ids and communities found here lead to the
    // labels.
    const labelSets = this.find(selector).fetch();
    // Only an explicit false protects a set; a missing isRemovable does not. One protected set
    // among ten makes the whole call throw, and since this happens before the loop, no label has
    // been removed by then.
    const kept = options["force"] ? undefined : labelSets.find(({ isRemovable }) => isRemovable === false);
    if (kept)
      throw new MethodError(NOT_ALLOWED_ERROR, "This label set is not removable.", [
        { labelSetId: kept._id },
      ]);
    // The sets themselves are still stored at this point, so the labels' own hook can still write
    // the new count to them.
    for (const { _id: labelSetId, communityId } of labelSets)
      getCollection(COLLECTIONS_NAMES.LABELS).remove({ labelSetId, communityId });
    return super.beforeRemove(selector, options, context);
  }
}

/**
 * This merges a type into the registry's interface, so that getCollection knows what it returns
 * for this name. It creates nothing at run time; the builder call does that.
 */
declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "labels-labelSets": LabelSets;
  }
}

export const LabelSetsCollection = builder(LabelSets, COLLECTIONS_NAMES.LABEL_SETS);

export default LabelSetsCollection;
