/*
 * Leads from a notification to the records it is about: a campaign, the log of that campaign's
 * run, or a meeting. The ids for the first two sit together in `campaignData`, while the meeting's
 * id is a field of the notification itself.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type Campaign from "korvessa-collections/models/communication/campaign";
import type CampaignRunLog from "korvessa-collections/models/communication/campaign-run-log";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import { collectedRecordOf } from "korvessa-collections/models/record";
import notificationSchema from "korvessa-schema/models/notifications/notification";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Something that a member is told inside the app. */
export default class Notification extends collectedRecordOf(notificationSchema) {
  /** What of the campaign went to this member. */
  getCampaignRunLog(): CampaignRunLog | null {
    const logs = getCollection(COLLECTIONS_NAMES.COMMUNICATION_CAMPAIGN_RUN_LOGS);
    // `campaignData` may be missing, and the id is then undefined. A log that is not found is
    // given as null, whereas `meeting` gives undefined.
    return logs.findOne(this.campaignData?.campaignRunLogId) ?? null;
  }

  getCampaign(): Campaign | null {
    const campaigns = getCollection(COLLECTIONS_NAMES.COMMUNICATION_CAMPAIGNS);
    return campaigns.findOne(this.campaignData?.campaignId) ?? null;
  }

  meeting(): Meeting | undefined {
    return getCollection(COLLECTIONS_NAMES.MEETINGS).findOne(this.meetingId);
  }
}
