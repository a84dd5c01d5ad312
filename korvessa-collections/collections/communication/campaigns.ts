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
import { mix } from "korvessa-collections/helpers/mix";
import Campaign from "korvessa-collections/models/communication/campaign";
import * as campaignsQueries from "korvessa-collections/query-builders/communication/campaigns";
import campaignSchema from "korvessa-schema/models/communication/campaign/campaign";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** What a community sends to its members. */
class CampaignsCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.COMMUNICATION_CAMPAIGNS,
    schema: campaignSchema,
    record: Campaign,
    associations: {
      notificationImage: COLLECTIONS_NAMES.IMAGES,
    },
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  trackRemoves(),
  redisNamespaceble,
  queryable2(campaignsQueries),
  removable,
  persistable,
  trackable(),
) {}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "communication-campaigns": CampaignsCollection;
  }
}

export default builder(CampaignsCollection, COLLECTIONS_NAMES.COMMUNICATION_CAMPAIGNS);
