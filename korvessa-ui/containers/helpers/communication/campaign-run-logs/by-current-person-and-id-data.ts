/*
 * Gets one log by its id through byIdData and then follows the ids from the log to its run and
 * from the run to its campaign. Those two steps only look among the documents in the browser and
 * subscribe to nothing themselves.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import byIdData from "korvessa-ui/containers/helpers/by-id-data";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { COMMUNICATION_CAMPAIGN_RUN_LOGS, COMMUNICATION_CAMPAIGN_RUNS, COMMUNICATION_CAMPAIGNS } =
  COLLECTIONS_NAMES;

type Sent = Readonly<{
  campaignRun?: RecordIn<typeof COMMUNICATION_CAMPAIGN_RUNS> | undefined;
  campaign?: RecordIn<typeof COMMUNICATION_CAMPAIGNS> | undefined;
}>;

/** Brings what a campaign has sent to the reader, and the campaign. */
export const campaignRunLogsByCurrentPersonAndIdData = byIdData({
  collection: COMMUNICATION_CAMPAIGN_RUN_LOGS,
  propName: "campaignRunLog",
  publicationName: "communication/campaignRunLogs#byCurrentPersonAndId",
  idPropName: "campaignRunLogId",
  propsToWatch: ["campaignRunLogId", "id"],
  shouldBlock: true,
  moreResults: (log): Sent => {
    // Each lookup needs the id from the one before. Without a log, or with a run that is not
    // found, the rest is undefined.
    const campaignRun = log?.campaignRunId
      ? getCollection(COMMUNICATION_CAMPAIGN_RUNS).findOne(log.campaignRunId)
      : undefined;
    const campaignId = campaignRun?.campaignId;
    return {
      campaignRun,
      campaign: campaignId ? getCollection(COMMUNICATION_CAMPAIGNS).findOne(campaignId) : undefined,
    };
  },
});
