import { getCollection } from "korvessa-platform/collection/registry";
import { isServer } from "korvessa-platform/environment";
import { currentCaller } from "korvessa-platform/methods/invocation";
import createSystemCampaign from "korvessa-collections/collections/communication/create-system-campaign";
import PrivateMeeting from "korvessa-collections/models/meetings/private-meeting";
import { _console } from "korvessa-utilities/common/console";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { SystemCampaignName } from "korvessa-utilities/constants/communication/system-campaigns";
import { type NotificationType, TYPES } from "korvessa-utilities/constants/notifications";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";

const ABOUT_PRIVATE: readonly NotificationType[] = [
  TYPES.MEETING_PRIVATE_CHANGED,
  TYPES.MEETING_PRIVATE_CANCELED,
];

/** Tells the people of a meeting what has become of it, besides those who have left it and whoever has done it. */
export function createMeetingNotificationCampaign({
  meetingId,
  type,
  systemCampaignName,
  except = [],
}: Readonly<{
  meetingId: string;
  type: NotificationType;
  systemCampaignName: SystemCampaignName;
  /** The people who hear of it otherwise. */
  except?: readonly (string | undefined)[];
}>): void {
  const meeting = isServer ? getCollection(COLLECTIONS_NAMES.MEETINGS).findOne(meetingId) : undefined;
  if (!meeting) return;
  const { communityId, name, isPrivate, startsAt } = meeting;
  if (ABOUT_PRIVATE.includes(type) && !isPrivate) {
    _console.error("Tried to create private campaign type for not private meeting!", { meetingId, type });
    return;
  }
  const personFields = { userId: 1 } as const;
  const people =
    meeting instanceof PrivateMeeting
      ? meeting.peopleWithoutRole(ROLES_KEYS.CANCELED, personFields)
      : meeting.getSpeakersAndAttendees({ personFields });
  const author = getCollection(COLLECTIONS_NAMES.PEOPLE).findOne({ userId: currentCaller()?.userId ?? "" });
  const audienceList = people.flatMap(({ _id, userId }) =>
    userId === author?.userId || except.includes(_id) ? [] : userId,
  );
  if (audienceList.length === 0) return;
  createSystemCampaign({
    communityId,
    systemCampaignName,
    audienceList,
    authorId: author?._id,
    userData: null,
    notificationData: { meetingId, type, name, isPrivate, startsAt },
  });
}
