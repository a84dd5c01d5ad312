import { getCollection } from "korvessa-platform/collection/registry";
import { isServer } from "korvessa-platform/environment";
import type { Fields } from "korvessa-platform/ejson";
import { RateLimit } from "korvessa-platform/rate-limit";
import { communicationSetUp } from "korvessa-collections/collections/communication/helpers";
import { _console } from "korvessa-utilities/common/console";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CAMPAIGN_STATUS } from "korvessa-utilities/constants/communication/campaign-status";
import { MODALITY } from "korvessa-utilities/constants/communication/modality";
import { difference, omit } from "korvessa-vendor/lodash";

type SystemMessage = Readonly<{
  communityId: string;
  systemCampaignName: string;
  /** By which ways it goes out; else by those of the template. */
  modalities?: readonly string[] | undefined;
  /** The ids of the users who get it. */
  audienceList: readonly string[];
  /** The person whose doing it tells of, where that was a member. */
  authorId?: string | undefined;
  /** What only one reader may see, by user id. */
  userData?: Fields | null;
  notificationData?: Fields | undefined;
}>;

/** With so many mails somebody hears of what another member does. The rest they find in the app. */
const disturbances = new RateLimit("notice of a member's doing", 10);

/** The readers whom this author has disturbed often by now. Organisers may have much to tell. */
function findDisturbed({ communityId, authorId, audienceList }: SystemMessage): string[] {
  if (!authorId) return [];
  const author = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).findOne({
    communityId,
    personId: authorId,
  });
  return author?.isAdmin()
    ? []
    : audienceList.filter((userId) => !disturbances.take(`${authorId} ${userId}`));
}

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
  const queue = (readers: readonly string[], ways: unknown): string =>
    campaigns.insert({
      ...omit(template, ["_id", "everyone", "userData", "notificationData"]),
      modalities: ways,
      audienceList: readers,
      ...(userData && { userData }),
      ...(notificationData && { notificationData }),
      status: CAMPAIGN_STATUS.QUEUED,
    });
  const ways = modalities ?? template["modalities"];
  const disturbed = findDisturbed(message);
  if (disturbed.length === 0) return queue(audienceList, ways);
  const others = difference(audienceList, disturbed);
  const isInApp = Array.isArray(ways) && ways.includes(MODALITY.NOTIFICATION);
  const quiet = isInApp ? queue(disturbed, [MODALITY.NOTIFICATION]) : null;
  return others.length > 0 ? queue(others, ways) : quiet;
}
