/*
 * Defines the collection of campaign runs and keeps their totals of sent and delivered. The totals
 * are derived: updateCampaignRunStats counts the matching entries in the campaign run logs and
 * writes the results onto each run. They are therefore as fresh as the last call, which has to
 * come after the logs have changed.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import hooks from "korvessa-collections/collections/mixins/hooks";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import { mix } from "korvessa-collections/helpers/mix";
import CampaignRun from "korvessa-collections/models/communication/campaign-run";
import * as campaignRunsQueries from "korvessa-collections/query-builders/communication/campaign-runs";
import campaignRunSchema from "korvessa-schema/models/communication/campaign-run/campaign-run";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** By which ways something has gone out to a recipient, and by which it has come to them. */
const SENT = ["emailSent", "pushSent", "bulletinSent", "notificationSent"];
/**
 * "notificationSent" stands in both lists, so a notification counts as delivered as soon as it is
 * sent.
 */
const DELIVERED = ["emailDelivered", "pushDelivered", "bulletinDelivered", "notificationSent"];

/** Each sending of a campaign. */
class CampaignRunsCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.COMMUNICATION_CAMPAIGN_RUNS,
    schema: campaignRunSchema,
    record: CampaignRun,
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  redisNamespaceble,
  queryable2(campaignRunsQueries),
  persistable,
) {
  /** Counts to how many recipients each run has gone, and come. */
  updateCampaignRunStats(runsIds: readonly string[]): void {
    // Looked up by name when the method runs, so this module does not import the logs collection
    // itself.
    const logs = getCollection(COLLECTIONS_NAMES.COMMUNICATION_CAMPAIGN_RUN_LOGS);
    for (const campaignRunId of runsIds) {
      // The $or counts a log once however many of its flags are set. If one log has emailSent and
      // pushSent, and another has emailSent and emailDelivered, sent is 2 and delivered is 1.
      const count = (flags: readonly string[]): number =>
        logs.find({ campaignRunId, $or: flags.map((flag) => ({ [flag]: true })) }).count();
      // Both totals are counted anew and overwrite the old ones, so calling this again with
      // unchanged logs gives the same numbers.
      this.update(campaignRunId, { $set: { sent: count(SENT), delivered: count(DELIVERED) } });
    }
  }
}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "communication-campaignRuns": CampaignRunsCollection;
  }
}

export default builder(CampaignRunsCollection, COLLECTIONS_NAMES.COMMUNICATION_CAMPAIGN_RUNS);
