/*
 * Defines the leads collection, registers its type under the key "leads" and exports the built
 * instance as the default. Storage and querying come from the mixins; the class itself adds one
 * reaction to removals. That reaction lives on the context shared by the removal hooks: it takes
 * the removed leads from there, works out which organisations they belonged to and hands these on
 * to be updated.
 */
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import { updateOrganization } from "korvessa-collections/collections/leads/helpers";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import { gamifiable } from "korvessa-collections/collections/mixins/gamifiable";
import hooks, { type AfterRemove } from "korvessa-collections/collections/mixins/hooks";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import trackRemoves from "korvessa-collections/collections/mixins/track-removes";
import trackable from "korvessa-collections/collections/mixins/virtual/trackable";
import { mix } from "korvessa-collections/helpers/mix";
import { Lead } from "korvessa-collections/models/lead";
import { leadsQueryBuilders } from "korvessa-collections/query-builders/leads/leads";
import { leadSchema } from "korvessa-schema/models/leads/lead";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { isEqual, pick, uniqWith } from "korvessa-vendor/lodash";

/** Who has shown interest in which organisation. */
class LeadsCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.LEADS,
    schema: leadSchema,
    record: Lead,
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  trackRemoves(),
  trackable(["personId"]),
  gamifiable(["REQUEST_INFORMATION"]),
  redisNamespaceble,
  queryable2(leadsQueryBuilders),
  persistable,
) {
  /** The organisations count who is left. */
  override afterRemove(...[selector, options, result, context]: AfterRemove): void {
    super.afterRemove(selector, options, result, context);
    // Once removed, the leads can no longer be found with the selector, so their keys come from
    // the context. Without removedItems the list is empty and no organisation is updated.
    const removed = (context.removedItems ?? []).map((lead) => pick(lead, ["organizationId", "communityId"]));
    // One call per pair, however many of its leads went: three leads of organisation A and one of
    // B in the same community make two calls. The comparison has to be isEqual, since pick makes a
    // new object for each lead and identity would never find two alike.
    for (const { organizationId, communityId } of uniqWith(removed, isEqual))
      updateOrganization({ organizationId: String(organizationId), communityId: String(communityId) });
  }
}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    leads: LeadsCollection;
  }
}

const Leads = builder(LeadsCollection, COLLECTIONS_NAMES.LEADS);

export default Leads;
