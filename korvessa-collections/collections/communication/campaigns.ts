/*
 * Defines the stored collection of campaigns: its schema, its record class and the mixins that
 * give it queries, hooks, timestamps and removal. Each insert or update that passes through its
 * hooks also gets a sortable number derived from the status, so that status and number change
 * together. The two getters divide the waiting campaigns by whether they have a schedule, and a
 * campaign is never in both answers.
 */
import type { NewDocument } from "korvessa-platform/collection/collection";
import type { Modifier, Selector } from "korvessa-platform/documents/types";
import type { Fields } from "korvessa-platform/ejson";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import hooks, { type BeforeInsert, type BeforeUpdate } from "korvessa-collections/collections/mixins/hooks";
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
import campaignSchema, { STATUSES } from "korvessa-schema/models/communication/campaign/campaign";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CAMPAIGN_STATUS } from "korvessa-utilities/constants/communication/campaign-status";

/** Lists show campaigns by status: what is going out first, what has failed last. */
function withPlace<Given extends Readonly<Fields>>(fields: Given): Given {
  // The number is the status's index in STATUSES: the third status there gets 2. It is stored with
  // the document, so a change to the order of STATUSES leaves the old numbers in campaigns already
  // written.
  const place = STATUSES.findIndex((status) => status === fields["status"]);
  // Without a known status the fields go back as they came. An update of the title alone therefore
  // leaves the stored number as it is.
  return place === -1 ? fields : { ...fields, orderableStatus: place };
}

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
) {
  /** What is to go out now, in all communities. */
  getQueuedCampaigns(among: Selector = {}): Campaign[] {
    // Status and schedule stand after the spread, so a caller can narrow the search but not widen
    // it to other statuses or to scheduled campaigns.
    return this.find({ ...among, status: CAMPAIGN_STATUS.QUEUED, schedule: null }).fetch();
  }

  /** What goes out at its times, as long as any are left. */
  getScheduledCampaigns(): Campaign[] {
    // A campaign with a schedule still counts while it is being sent, whereas one without leaves
    // the queue above as soon as its status is no longer queued.
    const status = { $in: [CAMPAIGN_STATUS.QUEUED, CAMPAIGN_STATUS.SENDING] };
    return this.find({ status, schedule: { $ne: null } }).fetch();
  }

  /**
   * The number is added before the call to super, so the rest of the hook chain gets the document
   * with it.
   */
  override beforeInsert(...[document, options, context]: BeforeInsert): NewDocument {
    return super.beforeInsert(withPlace(document), options, context);
  }

  /**
   * Looks at $set alone; other operators pass unchanged. The modifier is copied rather than
   * altered, because the caller may still hold it.
   */
  override beforeUpdate(...[selector, modifier, options, context]: BeforeUpdate): Modifier {
    const { $set } = modifier;
    const ordered = $set ? { ...modifier, $set: withPlace($set) } : modifier;
    return super.beforeUpdate(selector, ordered, options, context);
  }
}

/**
 * For the type checker only: with this entry getCollection answers this class for the name, and
 * with it the getters above.
 */
declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "communication-campaigns": CampaignsCollection;
  }
}

export default builder(CampaignsCollection, COLLECTIONS_NAMES.COMMUNICATION_CAMPAIGNS);
