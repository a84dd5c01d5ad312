/*
 * Keeps a version and a time of last change for each bundle of a community, so that holders of
 * copies can tell whether these still hold. Readers go through getFor, which begins a missing
 * bundle at version 0, and renew moves the version on by one. Bundle and communityId together pick
 * the record in every method.
 */
import { atomic } from "korvessa-platform/collection/tables";
import type { FieldChoice } from "korvessa-platform/documents/types";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import common from "korvessa-collections/collections/mixins/common";
import { mix } from "korvessa-collections/helpers/mix";
import TimestampBundle from "korvessa-collections/models/meta/timestamp-bundle";
import { TimestampBundleSchema } from "korvessa-schema/models/meta/timestamp-bundle";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { ValueOf } from "korvessa-utilities/constants/table";
import type { TIMESTAMP_BUNDLES } from "korvessa-utilities/constants/timestamp-bundles";

export type BundleName = ValueOf<typeof TIMESTAMP_BUNDLES>;
type Key = Readonly<{ bundle: BundleName; communityId: string }>;

/** When a group of a community's data has last changed, and how often: copies are good as long as that holds. */
class TimestampBundlesCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.TIMESTAMP_BUNDLES,
    schema: TimestampBundleSchema,
    record: TimestampBundle,
  }),
  common,
) {
  /** A bundle of which nobody has asked before begins now. */
  getFor(
    { bundle, communityId }: Key,
    { fields = { version: 1, updatedAt: 1 } }: Readonly<{ fields?: FieldChoice }> = {},
  ): Partial<Pick<TimestampBundle, "version" | "updatedAt">> {
    // Looking up and inserting belong together: apart, two first calls could both find nothing and
    // both insert.
    return atomic(() => {
      const present = this.findOne({ bundle, communityId }, { fields });
      if (present) return present;
      const begun = { version: 0, updatedAt: new Date() };
      this.insert({ bundle, communityId, ...begun });
      // Holds both fields whichever were asked for, whereas a record that was present comes back
      // with the chosen fields.
      return begun;
    });
  }

  getVersionFor(key: Key): number | undefined {
    // Asks for the version alone; getLastUpdateFor does the same with the time.
    return this.getFor(key, { fields: { version: 1 } }).version;
  }

  getLastUpdateFor(key: Key): Date | undefined {
    return this.getFor(key, { fields: { updatedAt: 1 } }).updatedAt;
  }

  /** Notes that a collection has changed. */
  renew({ bundle, communityId }: Key, lastCollection: string): void {
    // The version grows by a step instead of being set, so two changes within the same millisecond
    // still differ. A bundle begun at 0 stands at 1 after its first change.
    const changed = { $inc: { version: 1 }, $set: { updatedAt: new Date(), lastCollection } };
    // An upsert, because a change may come before anyone has asked for the bundle.
    this.upsert({ bundle, communityId }, changed);
  }
}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "timestamp-bundles": TimestampBundlesCollection;
  }
}

export const TimestampBundles = builder(TimestampBundlesCollection, COLLECTIONS_NAMES.TIMESTAMP_BUNDLES);
