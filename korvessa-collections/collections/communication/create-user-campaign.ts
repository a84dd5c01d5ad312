import { getCollection } from "korvessa-platform/collection/registry";
import { isServer } from "korvessa-platform/environment";
import type { Fields } from "korvessa-platform/ejson";
import { _console } from "korvessa-utilities/common/console";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CAMPAIGN_STATUS } from "korvessa-utilities/constants/communication/campaign-status";
import { omit } from "korvessa-vendor/lodash";

type UserMessage = Readonly<{
  communityId: string;
  campaignTemplateId: string;
  /** The ids of the users who get it. */
  audienceList?: readonly string[] | undefined;
  sendToEveryone?: boolean | undefined;
  schedule?: Fields | undefined;
}>;

/**
 * Queues a message that somebody has prepared as a template. Who gets it is said here alone: a template that once
 * went to everyone must not do so again for each new member. Answers the campaign's id.
 */
export default function createUserCampaign(message: UserMessage): string | null {
  if (!isServer) return null;
  const { communityId, campaignTemplateId: _id, audienceList, sendToEveryone = false, schedule } = message;
  const campaigns = getCollection(COLLECTIONS_NAMES.COMMUNICATION_CAMPAIGNS);
  const selector = { _id, communityId, status: CAMPAIGN_STATUS.TEMPLATE };
  const [template] = campaigns.table.find({ selector, limit: 1 });
  if (!template) {
    _console.error(`Invalid campaign template ${_id} passed to createUserCampaign method.`);
    return null;
  }
  if (!audienceList && !sendToEveryone) {
    _console.error("Audience Must Be Explicit", new Error().stack);
    return null;
  }
  return campaigns.insert({
    ...omit(template, ["_id", "schedule", "everyone", "audienceList"]),
    ...(schedule && { schedule }),
    ...(sendToEveryone ? { everyone: true } : { audienceList }),
    status: CAMPAIGN_STATUS.QUEUED,
  });
}
