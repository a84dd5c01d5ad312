import { getCollection } from "korvessa-platform/collection/registry";
import { mix } from "korvessa-collections/helpers/mix";
import type CampaignRun from "korvessa-collections/models/communication/campaign-run";
import communityOwned from "korvessa-collections/models/mixins/community-owned";
import { recordOf } from "korvessa-collections/models/record";
import campaignSchema from "korvessa-schema/models/communication/campaign/campaign";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CAMPAIGN_STATUS } from "korvessa-utilities/constants/communication/campaign-status";
import { JOB_STATUS } from "korvessa-utilities/constants/jobs/status";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";

const { WAITING, PAUSE, READY, RUNNING } = JOB_STATUS;
const INCOMPLETE = [WAITING, PAUSE, READY, RUNNING].map(({ value }) => value);

/** A message to many members, sent once, again and again, or on an event. */
export default class Campaign extends mix(
  recordOf(campaignSchema.omit("notificationImage")),
  communityOwned(),
) {
  /** Whether the campaign is being sent, or about to be. Server only. */
  hasIncompleteJob(): boolean {
    const type = JOB_TYPES.EXECUTE_CAMPAIGN;
    const selector = { type, status: { $in: INCOMPLETE }, "data.campaignId": this._id };
    return getCollection("jobs").findOne(selector) !== undefined;
  }

  /** The last sending, when it has not come to all its readers: it was paused, or had to be given up. */
  findOpenRun(): CampaignRun | undefined {
    const { communityId, lastRunId: _id } = this;
    const runs = getCollection(COLLECTIONS_NAMES.COMMUNICATION_CAMPAIGN_RUNS);
    return _id ? runs.findOne({ _id, communityId, completedAt: null }) : undefined;
  }

  /** It will not be sent any more. */
  setComplete(): boolean {
    const { _id, communityId } = this;
    const $set = { status: CAMPAIGN_STATUS.COMPLETED, completedAt: new Date() };
    const campaigns = getCollection(COLLECTIONS_NAMES.COMMUNICATION_CAMPAIGNS);
    return campaigns.update({ _id, communityId }, { $set }) > 0;
  }
}
