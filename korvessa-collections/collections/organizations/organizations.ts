/*
 * Defines the collection of organisations that belong to an account, as distinct from the profiles
 * that describe them in a single community. The class adds one lookup to what the mixins supply.
 * No hook is overridden here: an organisation's details are brought up to date from outside, when
 * one of its profiles is inserted or updated, and the removal of its last profile can take it
 * away.
 */
import type { Cursor } from "korvessa-platform/collection/cursor";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import { collectionEnhanceable } from "korvessa-collections/collections/mixins/collection-enhanceable";
import common from "korvessa-collections/collections/mixins/common";
import hooks from "korvessa-collections/collections/mixins/hooks";
import { normalizable } from "korvessa-collections/collections/mixins/normalizable";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import sampleable from "korvessa-collections/collections/mixins/sampleable";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import trackRemoves from "korvessa-collections/collections/mixins/track-removes";
import { mix } from "korvessa-collections/helpers/mix";
import Organization from "korvessa-collections/models/organizations/organization";
import organizationSchema from "korvessa-schema/models/organizations/organization";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** The companies of an account's events. */
class OrganizationsCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.ORGANIZATIONS,
    schema: organizationSchema,
    record: Organization,
    associations: {
      labels: COLLECTIONS_NAMES.LABELS,
      files: COLLECTIONS_NAMES.FILES,
    },
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  normalizable(),
  trackRemoves(),
  sampleable,
  redisNamespaceble,
  queryable2(),
  persistable,
  collectionEnhanceable(),
) {
  /**
   * Answers a cursor, so the caller decides whether to fetch, map or count. Ids that match nothing
   * are left out without an error, an empty list gives an empty result, and the order of the ids
   * is not guaranteed in the answer.
   */
  findByIds(ids: readonly string[]): Cursor<Organization> {
    return this.find({ _id: { $in: ids } });
  }
}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    organizations: OrganizationsCollection;
  }
}

/**
 * Exported by name and as the default; both are the same collection.
 */
export const Organizations = builder(OrganizationsCollection, COLLECTIONS_NAMES.ORGANIZATIONS);

export default Organizations;
