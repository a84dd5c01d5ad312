import { getCollection } from "korvessa-platform/collection/registry";
import { isServer } from "korvessa-platform/environment";
import type { Fields } from "korvessa-platform/ejson";
import { communicationSetUp } from "korvessa-collections/collections/communication/helpers";
import { _console } from "korvessa-utilities/common/console";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CAMPAIGN_STATUS } from "korvessa-utilities/constants/communication/campaign-status";
import { omit } from "korvessa-vendor/lodash";

type SystemMessage = Readonly<{
  communityId: string;
  systemCampaignName: string;
  /** By which ways it goes out; else by those of the template. */
  modalities?: readonly string[] | undefined;
  /** The ids of the users who get it. */
  audienceList: readonly string[];
  /** What only one reader may see, by user id. */
  userData?: Fields | null;
  notificationData?: Fields | undefined;
}>;

/** Queues a message that the system sends on its own, as the community has worded it. Answers the campaign's id. */
export default function createSystemCampaign(message: SystemMessage): string | null {
  if (!isServer) return null;
  const {
    communityId,
    systemCampaignName: name,
    modalities,
    audienceList,
    userData,
    notificationData,
  } = message;
  const campaigns = getCollection(COLLECTIONS_NAMES.COMMUNICATION_CAMPAIGNS);
  const selector = { communityId, isSystem: true, name, status: CAMPAIGN_STATUS.TEMPLATE };
  const find = () => campaigns.table.find({ selector, limit: 1 })[0];
  let template = find();
  if (!template) {
    // The community may be older than this kind of message.
    communicationSetUp.find()?.(communityId);
    template = find();
  }
  if (!template) {
    _console.error(`Invalid template "${name}" passed to createSystemCampaign method.`);
    return null;
  }
  return campaigns.insert({
    ...omit(template, ["_id", "everyone", "userData", "notificationData"]),
    ...(modalities && { modalities }),
    audienceList,
    ...(userData && { userData }),
    ...(notificationData && { notificationData }),
    status: CAMPAIGN_STATUS.QUEUED,
  });
}
