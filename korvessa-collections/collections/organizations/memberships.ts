import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import { collectionEnhanceable } from "korvessa-collections/collections/mixins/collection-enhanceable";
import common from "korvessa-collections/collections/mixins/common";
import hooks from "korvessa-collections/collections/mixins/hooks";
import { methodCacheable } from "korvessa-collections/collections/mixins/method-cacheable";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import trackable from "korvessa-collections/collections/mixins/virtual/trackable";
import { mix } from "korvessa-collections/helpers/mix";
import OrganizationMembership from "korvessa-collections/models/organizations/membership";
import { organizationsMembershipsQueryBuilders } from "korvessa-collections/query-builders/organizations/memberships/memberships";
import { organizationMembershipSchema } from "korvessa-schema/models/organizations/membership";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Who stands at which company's booth. */
class OrganizationMemberships extends mix(
  stored({
    name: COLLECTIONS_NAMES.ORGANIZATIONS_MEMBERSHIPS,
    schema: organizationMembershipSchema,
    record: OrganizationMembership,
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  persistable,
  redisNamespaceble,
  collectionEnhanceable(),
  trackable(["personId"]),
  methodCacheable({}, "findFetch"),
  queryable2(organizationsMembershipsQueryBuilders),
) {}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "organizations-memberships": OrganizationMemberships;
  }
}

export const OrganizationMembershipsCollection = builder(
  OrganizationMemberships,
  COLLECTIONS_NAMES.ORGANIZATIONS_MEMBERSHIPS,
);

export default OrganizationMembershipsCollection;
