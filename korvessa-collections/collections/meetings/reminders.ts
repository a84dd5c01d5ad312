import { getCollection } from "korvessa-platform/collection/registry";
import { MAX_REMINDER_MINUTES_BEFORE_MEETING_START } from "korvessa-schema/models/communities/community";
import type Community from "korvessa-collections/models/communities/community";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import type Profile from "korvessa-collections/models/people/profile";
import moment from "korvessa-utilities/common/dates";
import { memberOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { TYPES } from "korvessa-utilities/constants/notifications";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";
import type { Selector } from "korvessa-platform/documents/types";
import { pick } from "korvessa-vendor/lodash";

/** What whoever sends the reminders needs to know of a meeting. */
const TOLD = [
  "_id",
  "communityId",
  "startsAt",
  "isPoster",
  "isPrivate",
  "enabledForZEMLO",
  "enabledForVirtualVideos",
  "isTradeShow",
  "isChildTradeShow",
] as const;

type Preferences = NonNullable<Profile["membership"]>["communicationPreferences"];

/** A member who may want to be reminded: when exactly, their preferences say. */
type Reminded = Readonly<{
  personId: string;
  communityId: string;
  communicationPreferences: Preferences;
}>;

export type ReminderCandidate = Pick<Meeting, (typeof TOLD)[number]> & Readonly<{ memberships: Reminded[] }>;

const TAKES_PLACE = { canceledAt: null, removedAt: null };

/** What a reminder keeps of its meeting. */
type PutOff = Readonly<{ meetingId: string; startsAt?: Date | undefined }>;

/** Who has no other role than these does not come, or has not said that they do. */
const NOT_COMING = [ROLES_KEYS.DECLINED, ROLES_KEYS.CANCELED, ROLES_KEYS.UNRESPONDED];

/** Whom others can count on in a private meeting: those who have accepted it. */
export function companyIn(meeting: Meeting): Profile[] {
  const accepted = meeting.getMemberships({ withoutRoleKeys: [...NOT_COMING, ROLES_KEYS.TENTATIVE] });
  const coming = new Set(accepted.map(({ personId }) => personId));
  return meeting.getPeopleProfiles().filter(({ personId, removedAt }) => !removedAt && coming.has(personId));
}

export const isAlone = (company: readonly Profile[], personId: string): boolean =>
  company.every((other) => other.personId === personId);

/** The meetings that begin within the longest time that a member can choose, where the community reminds. */
export function findMeetingsWithinMaxReminderTime({
  isPrivate = false,
}: Readonly<{ isPrivate?: boolean | undefined }> = {}): ReminderCandidate[] {
  const reminds = isPrivate ? "isPrivateMeetingsReminderEnabled" : "isPublicMeetingsReminderEnabled";
  const communities = getCollection(COLLECTIONS_NAMES.COMMUNITIES).find(
    { [reminds]: true },
    { fields: { _id: 1 } },
  );
  const now = new Date();
  const latest = moment(now).add(MAX_REMINDER_MINUTES_BEFORE_MEETING_START, "minutes").toDate();
  const beginning = {
    startsAt: { $gte: now, $lt: latest },
    // What has no hour does not begin at midnight.
    hasStartTime: { $ne: false },
    isPrivate: isPrivate ? true : { $ne: true },
    ...TAKES_PLACE,
  };
  return communities.fetch().flatMap(({ _id: communityId }: Community) =>
    getCollection(COLLECTIONS_NAMES.MEETINGS)
      .find({ communityId, ...beginning })
      .map((meeting) => ({
        ...pick(meeting, TOLD),
        memberships: membersToRemind(meeting, { reminderSent: { $ne: true } }),
      })),
  );
}

/** Whether somebody who wants to be reminded again has use for it at that time: of a moved meeting they hear anew. */
export function isStillReminded(
  { meetingId, startsAt }: PutOff,
  personId: string,
  remindedAt = new Date(),
): boolean {
  const meeting = getCollection(COLLECTIONS_NAMES.MEETINGS).findOne({ _id: meetingId, ...TAKES_PLACE });
  if (!meeting?.startsAt || meeting.startsAt < remindedAt) return false;
  const isMoved = startsAt && meeting.startsAt.getTime() !== startsAt.getTime();
  return !isMoved && membersToRemind(meeting, { personId }).length > 0;
}

/** Those of some members who come, don't wait for a seat or meet nobody, and have not switched such reminders off. */
function membersToRemind(meeting: Meeting, some: Selector): Reminded[] {
  const { _id: meetingId, communityId, isTradeShow } = meeting;
  const coming = getCollection(COLLECTIONS_NAMES.MEETINGS_ROLES).findRolesIdsByKey([communityId], {
    $nin: NOT_COMING,
  });
  const selector = {
    ...some,
    meetingId,
    communityId,
    waitListedAt: null,
    rolesIds: { $in: coming },
  };
  const company = meeting.isPrivate ? companyIn(meeting) : undefined;
  const peopleIds = getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS)
    .find(selector, { fields: { personId: 1 } })
    .fetch()
    .flatMap(({ personId }) => (personId && !(company && isAlone(company, personId)) ? personId : []));
  const kind = isTradeShow ? TYPES.VIRTUAL_TRADESHOW_REMINDER : TYPES.MEETING_PUBLIC_REMINDER;
  return getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES)
    .find({ personId: { $in: peopleIds }, communityId, removedAt: null })
    .map(({ personId, membership }) => ({
      personId,
      communityId,
      communicationPreferences: membership?.communicationPreferences,
    }))
    .filter(({ communicationPreferences }) => memberOf(communicationPreferences?.all, kind) !== false);
}

/** Has all members of a meeting that was moved reminded of its new time, also those who knew the old one. */
export function remindAnew({ _id: meetingId, communityId }: Meeting): void {
  getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS).update(
    { meetingId, communityId, reminderSent: true },
    { $unset: { reminderSent: "" } },
    { communityId, multi: true, noHooks: true },
  );
}
