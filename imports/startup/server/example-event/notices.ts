/*
 * Puts a bulletin out to the whole community and adds in-app notification to two system campaigns.
 * Those campaigns and the layout are only looked up, so they have to exist beforehand. The
 * bulletin is stored as a template first, because the sending at the end needs its id.
 */
import createUserCampaign from "korvessa-communication/utilities/create-user-campaign";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CAMPAIGN_STATUS } from "korvessa-utilities/constants/communication/campaign-status";
import { MODALITY } from "korvessa-utilities/constants/communication/modality";
import { SYSTEM_CAMPAIGNS } from "korvessa-utilities/constants/communication/system-campaigns";

const { SEND_PRIVATE_MESSAGE_NOTIFICATION, SEND_PRIVATE_MESSAGE_REPLY_NOTIFICATION } = SYSTEM_CAMPAIGNS;

const BULLETIN = {
  name: "The harbour is open",
  shortFormContent: {
    subject: "The harbour is open",
    content: `<p>Welcome to three days by the water. Your badge waits at the quay, from eight in the morning.</p>
<p><img src="/example-event/quay.svg" alt="The old quay"></p>
<p>Ferries are free for everybody who wears it.</p>`,
  },
};

/** Sends everybody a bulletin. New private messages pop up in the app, as these organisers have asked. */
export function writeNotices(communityId: string): void {
  const campaigns = getCollection(COLLECTIONS_NAMES.COMMUNICATION_CAMPAIGNS);
  const layout = getCollection(COLLECTIONS_NAMES.COMMUNICATION_CONTENT_LAYOUTS).findOne({ communityId });
  // $addToSet puts the modality beside those already there and changes nothing where it is
  // present, so a second run adds no duplicate. Without multi only one of the two campaigns would
  // be updated.
  campaigns.update(
    {
      communityId,
      isSystem: true,
      name: { $in: [SEND_PRIVATE_MESSAGE_NOTIFICATION, SEND_PRIVATE_MESSAGE_REPLY_NOTIFICATION] },
    },
    { $addToSet: { modalities: MODALITY.NOTIFICATION } },
    { multi: true },
  );
  const campaignTemplateId = campaigns.insert({
    ...BULLETIN,
    communityId,
    contentLayoutId: layout?._id,
    modalities: [MODALITY.BULLETIN],
    status: CAMPAIGN_STATUS.TEMPLATE,
  });
  createUserCampaign({ communityId, campaignTemplateId, sendToEveryone: true });
}
