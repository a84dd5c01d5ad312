import { getCollection } from "korvessa-platform/collection/registry";
import { emptyLetters, removeNotifications } from "korvessa-collections/collections/communication/take-back";
import type Notification from "korvessa-collections/models/notifications/notification";
import type { Selector } from "korvessa-platform/documents/types";
import { textsIn } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { TYPES } from "korvessa-utilities/constants/notifications";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";
import { valuesOf } from "korvessa-utilities/constants/table";
import { get } from "korvessa-vendor/lodash";

const { LEADS, MEETINGS, MEETINGS_MEMBERSHIPS, MESSAGES, NOTIFICATIONS } = COLLECTIONS_NAMES;
const { OFFLINE_REMOVED_ITEMS, ORGANIZATIONS_TALK_NOW } = COLLECTIONS_NAMES;
const { COMMUNICATION_CAMPAIGN_RUN_LOGS, COMMUNICATION_CAMPAIGN_RUNS, COMMUNICATION_CAMPAIGNS } =
  COLLECTIONS_NAMES;

/** Who has asked for a meeting, also when they have called it off. An organiser who arranges one is not named. */
const ASKERS = [ROLES_KEYS.REQUESTOR, ROLES_KEYS.CANCELED];

const OF_PRIVATE_MEETINGS = valuesOf(TYPES).filter((type) => type.startsWith(TYPES.MEETING_PRIVATE));

/**
 * What others were told of somebody who leaves the event names them: their calls, their visits to booths, and the
 * private meetings with them. Other news of such a meeting stays with its members.
 */
export function takeBackTold(
  own: Readonly<{ personId: string; communityId: string }>,
  profileId: string,
): void {
  const { communityId } = own;
  const find = (collection: string, selector: Selector, field = "_id"): string[] =>
    textsIn(
      getCollection(collection)
        .table.find({ selector, fields: { [field]: 1 } })
        .map((document) => get(document, field)),
    );
  // They may have been taken off a meeting before.
  const former = getCollection(OFFLINE_REMOVED_ITEMS)
    .find({ ...own, collectionName: MEETINGS_MEMBERSHIPS })
    .fetch()
    .flatMap(({ itemIds }) => textsIn(itemIds));
  const ofThem = new Set([
    ...emptyLetters("leadId", find(LEADS, own)),
    ...emptyLetters("talkNowId", find(ORGANIZATIONS_TALK_NOW, own)),
    // An answer names whose it is.
    ...emptyLetters("membershipId", [...find(MEETINGS_MEMBERSHIPS, own), ...former]),
  ]);
  const attended = { _id: { $in: find(MEETINGS_MEMBERSHIPS, own, "meetingId") }, isPrivate: true };
  // Which meetings they were taken off is known from what they were told.
  const runsIds = find(COMMUNICATION_CAMPAIGN_RUN_LOGS, { profileId }, "campaignRunId");
  const heard = {
    _id: { $in: find(COMMUNICATION_CAMPAIGN_RUNS, { _id: { $in: runsIds } }, "campaignId") },
    "notificationData.type": { $in: OF_PRIVATE_MEETINGS },
  };
  const formerIds = find(COMMUNICATION_CAMPAIGNS, heard, "notificationData.meetingId");
  const meetingsIds = [...find(MEETINGS, attended), ...formerIds];
  const ofMeetings = emptyLetters("meetingId", meetingsIds);
  const campaignsIds = [...ofThem, ...ofMeetings];
  if (campaignsIds.length === 0) return;
  const told = getCollection(NOTIFICATIONS).find({ "campaignData.campaignId": { $in: campaignsIds } });
  /** A reminder names all who come, and an invitation who has asked. */
  const isNamed = (notification: Notification): boolean => {
    if (notification.reminderData) return true;
    if (notification.type !== TYPES.MEETING_PRIVATE) return false;
    const askers = notification.meeting()?.getMemberships({ withRoleKeys: ASKERS }) ?? [];
    return askers.some(({ personId }) => personId === own.personId);
  };
  const gone = told.fetch().filter((one) => ofThem.has(one.campaignData?.campaignId ?? "") || isNamed(one));
  removeNotifications(gone);
  // Who has put a reminder off gets a new one, with the names of those who still come.
  for (const { reminderData, recipientPersonId: personId, snoozedUntil } of gone)
    if (reminderData && snoozedUntil && snoozedUntil > new Date())
      getCollection(MEETINGS_MEMBERSHIPS).update(
        { meetingId: reminderData.meetingId, personId, communityId },
        { $unset: { reminderSent: "" } },
        { communityId, noHooks: true },
      );
}

/** Messages are found by the names of those to whom they went, and calls by who has called and who was called. */
export function renewFound({
  personId,
  communityId,
}: Readonly<{ personId?: unknown; communityId?: unknown }>): void {
  const messages = getCollection(MESSAGES).find({
    communityId,
    $or: [{ authorId: personId }, { recipientsIds: personId }],
  });
  const calls = getCollection(ORGANIZATIONS_TALK_NOW).find({
    communityId,
    $or: [{ personId }, { responderId: personId }],
  });
  for (const found of [...messages.fetch(), ...calls.fetch()]) found.updateSearchCache({ clearAll: true });
}
