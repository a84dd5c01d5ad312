import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import hooks from "korvessa-collections/collections/mixins/hooks";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import removable from "korvessa-collections/collections/mixins/removable";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import trackRemoves from "korvessa-collections/collections/mixins/track-removes";
import trackable from "korvessa-collections/collections/mixins/virtual/trackable";
import { webhookable } from "korvessa-collections/collections/mixins/webhookable";
import { mix } from "korvessa-collections/helpers/mix";
import Membership from "korvessa-collections/models/meetings/membership";
import * as membershipsQueries from "korvessa-collections/query-builders/meetings/memberships";
import membershipSchema from "korvessa-schema/models/meetings/membership";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Who takes part in which meeting, and as what. */
class MembershipsCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS,
    schema: membershipSchema,
    record: Membership,
    associations: {
      meeting: COLLECTIONS_NAMES.MEETINGS,
      person: COLLECTIONS_NAMES.PEOPLE,
      roles: COLLECTIONS_NAMES.MEETINGS_ROLES,
    },
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  trackRemoves(),
  trackable(),
  webhookable(),
  redisNamespaceble,
  queryable2(membershipsQueries),
  persistable,
  removable,
) {}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "meetings-memberships": MembershipsCollection;
  }
}

export const Memberships = builder(MembershipsCollection, COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS);

export default Memberships;
