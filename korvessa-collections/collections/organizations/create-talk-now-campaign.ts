/*
 * Starts a system campaign with a single recipient, the staff member whom a missed direct call was
 * meant for. Each condition that fails ends in null and no campaign, so callers can hand in a
 * talk-now id without checking the call first.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { isServer } from "korvessa-platform/environment";
import createSystemCampaign from "korvessa-collections/collections/communication/create-system-campaign";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { SYSTEM_CAMPAIGNS } from "korvessa-utilities/constants/communication/system-campaigns";
import { TYPES } from "korvessa-utilities/constants/notifications";

/** Tells somebody of a booth's staff that they have missed a call that was for them. Answers the campaign's id. */
export function createTalkNowCampaign({ talkNowId }: Readonly<{ talkNowId: string }>): string | null {
  if (!isServer) return null;
  const call = getCollection(COLLECTIONS_NAMES.ORGANIZATIONS_TALK_NOW).findOne(talkNowId);
  // Either an end or a wait that ran out is enough; a direct call that still rings within the
  // waiting period is left alone.
  if (!call?.isDirectCall || !(call.endedAt || call.isOverStaffWaitPeriod())) return null;
  const { communityId, personId, responderId } = call;
  const responder = responderId && getCollection(COLLECTIONS_NAMES.PEOPLE).findOne(responderId);
  if (!responder) return null;
  // The caller goes in as the author, and the responder's userId, not their person id, as the
  // audience.
  return createSystemCampaign({
    communityId,
    systemCampaignName: SYSTEM_CAMPAIGNS.SEND_TALK_NOW_MISSED_CALL_NOTIFICATION,
    audienceList: [responder.userId],
    authorId: personId,
    userData: null,
    notificationData: { talkNowId, type: TYPES.TALK_NOW_MISSED_CALL },
  });
}
