/*
 * Defines the collection of campaign run logs, built from a stored base with its schema and record
 * class and from the listed mixins. queryable2 is given the query builders made for these logs.
 * The campaign runs collection reads the logs by campaignRunId and by flags such as emailSent to
 * work out its totals, so a change to those fields affects its counts as well.
 */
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
import CampaignRunLog from "korvessa-collections/models/communication/campaign-run-log";
import * as campaignRunLogsQueries from "korvessa-collections/query-builders/communication/campaign-run-logs";
import campaignRunLogSchema from "korvessa-schema/models/communication/campaign-run/campaign-run-log";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** What each recipient of a campaign got. */
class CampaignRunLogsCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.COMMUNICATION_CAMPAIGN_RUN_LOGS,
    schema: campaignRunLogSchema,
    record: CampaignRunLog,
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  redisNamespaceble,
  queryable2(campaignRunLogsQueries),
  persistable,
) {}

/**
 * Adds the class to the registry's types. The key needs its quotes because of the hyphen.
 */
declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "communication-campaignRunLogs": CampaignRunLogsCollection;
  }
}

/**
 * The name constant is the one given to the stored base above; the two must stay the same.
 */
export default builder(CampaignRunLogsCollection, COLLECTIONS_NAMES.COMMUNICATION_CAMPAIGN_RUN_LOGS);
