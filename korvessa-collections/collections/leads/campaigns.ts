import { getCollection } from "korvessa-platform/collection/registry";
import { isServer } from "korvessa-platform/environment";
import createSystemCampaign from "korvessa-collections/collections/communication/create-system-campaign";
import { findAdministrators } from "korvessa-collections/collections/people/administrators";
import { type Interaction, sortInteractions } from "korvessa-collections/models/lead";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { SYSTEM_CAMPAIGNS } from "korvessa-utilities/constants/communication/system-campaigns";
import { LEAD_INTERACTIONS_TYPES } from "korvessa-utilities/constants/leads";
import { TYPES } from "korvessa-utilities/constants/notifications";

type Place = Readonly<{ organizationId: string; communityId: string }>;

/**
 * The organisation's staff hears of a lead who has just asked for information. Who helps there, and works for another booth
 * by now, could not open the lead, and hears of it only when nobody else would.
 */
export function createNotificationCampaign({
  _id: leadId,
  organizationId,
  communityId,
  personId,
  interactions,
}: Place & Readonly<{ _id: string; personId: string; interactions: Interaction[] }>): void {
  if (!isServer) return;
  if (sortInteractions(interactions).at(-1)?.type === LEAD_INTERACTIONS_TYPES.REQUEST.value)
    createLeadNotificationCampaign({ leadId, organizationId, communityId, authorId: personId });
}

/** Where nobody works for the organisation, the organisers hear of it. */
export function createLeadNotificationCampaign({
  leadId,
  organizationId,
  communityId,
  authorId,
}: Place & Readonly<{ leadId: string; authorId: string }>): string | null {
  if (!isServer) return null;
  const staff = getCollection(COLLECTIONS_NAMES.ORGANIZATIONS_MEMBERSHIPS);
  const _id = { $in: staff.getPresentIds({ organizationId, communityId }) };
  const people = getCollection(COLLECTIONS_NAMES.PEOPLE).find({ _id }, { fields: { userId: 1 } });
  const readers = people.map(({ userId }) => userId);
  return createSystemCampaign({
    communityId,
    systemCampaignName: SYSTEM_CAMPAIGNS.SEND_LEAD_NOTIFICATION,
    audienceList: readers.length > 0 ? readers : findAdministrators(communityId),
    authorId,
    userData: null,
    notificationData: { leadId, type: TYPES.LEAD },
  });
}
