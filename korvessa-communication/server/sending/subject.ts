import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { companyIn } from "korvessa-collections/collections/meetings/reminders";
import type Campaign from "korvessa-collections/models/communication/campaign";
import type Community from "korvessa-collections/models/communities/community";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import type Message from "korvessa-collections/models/messages/message";
import type Profile from "korvessa-collections/models/people/profile";
import { createRoutableItem } from "korvessa-collections/models/routable-item";
import { LONG } from "korvessa-utilities/common/date-time/date-format";
import { TimeFormat } from "korvessa-utilities/common/date-time/time-format";
import stripHtml from "korvessa-utilities/common/strip-html";
import { APP_PATHS } from "korvessa-utilities/constants/app-paths";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CAMPAIGN_TEMPLATE_TAGS } from "korvessa-utilities/constants/communication/campaign-template-tags";
import { hasChatForumConfig } from "korvessa-utilities/constants/messages";
import { type NotificationType, TYPES } from "korvessa-utilities/constants/notifications";
import { hasRouteFieldRequiredConfig } from "korvessa-utilities/constants/routes";
import { getSystemPageRoute, type SystemPageType } from "korvessa-utilities/constants/system-pages";

type TagName = (typeof CAMPAIGN_TEMPLATE_TAGS)[keyof typeof CAMPAIGN_TEMPLATE_TAGS];

/** What a campaign tells its readers of. */
export type Subject = Readonly<{
  /** As which kind it stands among somebody's notifications. */
  type: NotificationType;
  /** Where it leads: a path of the app, or an address elsewhere. Without it to the campaign itself. */
  path?: string | undefined;
  tags: Readonly<Partial<Record<TagName, string>>>;
  /** Who takes part, for readers who want to hear who else does. */
  company?: readonly Profile[];
  /** What a notification keeps of it. */
  data: Fields;
}>;

const TAGS = CAMPAIGN_TEMPLATE_TAGS;

type NotificationData = NonNullable<Campaign["notificationData"]>;
type Context = Readonly<{ community: Community; about: NotificationData; readers: readonly string[] }>;

export const nameOf = (person: Pick<Profile, "getFullName"> | undefined): string =>
  person?.getFullName() || "Somebody";

/** For a message that is only a picture. Notifications cannot be stored without a text either. */
const orDots = (text: string | null | undefined): string => text || "…";

function pageOf(
  { _id }: Community,
  type: SystemPageType,
  parameters?: Readonly<Record<string, string>>,
): string {
  return getSystemPageRoute(_id, type, parameters) ?? "/";
}

const pathOfMeeting = (community: Community, meeting: Meeting): string =>
  meeting.getDetailsPageUrl().slice(community.appHost().length);

function pathOfMessage(community: Community, { _id, postId, isPrivate, ...message }: Message): string {
  if (isPrivate) return `${pageOf(community, "MESSAGES_PRIVATE")}/${postId ?? _id}`;
  const forum = getCollection(COLLECTIONS_NAMES.MESSAGES_FORUMS).findOne(message.forumId);
  const meeting = forum?.getMeeting();
  const organizationId = forum?.organizationId;
  const page = meeting
    ? pathOfMeeting(community, meeting)
    : organizationId
      ? pageOf(community, "ORGANIZATION_DETAILS", { organizationId })
      : pageOf(community, "MESSAGES_PUBLIC");
  // A reply is read below what it answers; the lines of a chat have no such page.
  const shownId = forum && hasChatForumConfig(forum) ? _id : (postId ?? _id);
  return `${page}#/?messageId=${shownId}`;
}

function describeMessage(messageId: string, { community, about }: Context): Subject | undefined {
  const messages = getCollection(COLLECTIONS_NAMES.MESSAGES);
  const message = messages.findOne({ _id: messageId, communityId: community._id });
  if (!message?.authorId) return undefined;
  const author = message.authorProfile();
  const parent = message.parentId ? messages.findOne(message.parentId) : undefined;
  const messageData = {
    sendingPersonId: message.authorId,
    sendingPersonName: nameOf(author),
    sendingPersonPhotoUrl: author?.photoUrl(),
    forumId: message.forumId,
    isPrivate: message.isPrivate,
    messageId,
    messageContent: orDots(message.body),
    ...(parent && { parentMessageId: parent._id, parentMessageContent: orDots(parent.body) }),
  };
  return {
    type: about.type,
    path: pathOfMessage(community, message),
    tags: { [TAGS.MESSAGE_AUTHOR]: nameOf(author), [TAGS.MESSAGE_BODY]: orDots(stripHtml(message.body)) },
    data: { messageData },
  };
}

/** The list of leads shows one that a colleague looks after only to who asks for it. */
const pathOfLead = (leadId: string): string => `/${APP_PATHS.LEADS}/lead-details/${leadId}`;

function describeCall(talkNowId: string, { community, about }: Context): Subject | undefined {
  const communityId = community._id;
  const call = getCollection(COLLECTIONS_NAMES.ORGANIZATIONS_TALK_NOW).findOne({
    _id: talkNowId,
    communityId,
  });
  if (!call?.personId) return undefined;
  const { organizationId, personId } = call;
  const lead = getCollection(COLLECTIONS_NAMES.LEADS).findOne({ communityId, organizationId, personId });
  const caller = call.getCallerProfile();
  const talkNowData = {
    callerId: personId,
    callerName: nameOf(caller),
    callerPhotoUrl: caller?.photoUrl(),
    talkNowId,
    calledAt: call.createdAt,
  };
  return {
    type: about.type,
    path: lead ? pathOfLead(lead._id) : pageOf(community, "ORGANIZATION_LEADS", { organizationId }),
    tags: { [TAGS.TALK_NOW_CALLER]: nameOf(caller) },
    data: { talkNowData },
  };
}

function describeLead(leadId: string, { community, about }: Context): Subject | undefined {
  const lead = getCollection(COLLECTIONS_NAMES.LEADS).findOne({ _id: leadId, communityId: community._id });
  if (!lead) return undefined;
  const profile = lead.getProfile();
  const { communityId, organizationId, personId } = lead;
  const ownStaff = { communityId, staffOrganizationId: organizationId, removedAt: null };
  const canOpen = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).findOne(ownStaff) !== undefined;
  const staff = getCollection(COLLECTIONS_NAMES.ORGANIZATIONS_MEMBERSHIPS);
  const hasHelpers = staff.getPresentIds({ organizationId, communityId }).length > 0;
  // Who hears of it from another booth would see the leads of that one. Organisers see those of each.
  const others = hasHelpers
    ? pageOf(community, "ATTENDEE_DETAILS", { personId })
    : pageOf(community, "ORGANIZATION_LEADS", { organizationId });
  return {
    type: about.type,
    path: canOpen ? pathOfLead(leadId) : others,
    tags: {},
    data: { leadData: { leadId, personId, photoUrl: profile?.photoUrl(), fullName: nameOf(profile) } },
  };
}

/** The start as the community's clocks show it; who reads mail elsewhere sees which clocks. */
function describeStart(
  community: Community,
  { startsAt, hasStartTime }: Partial<Pick<Meeting, "startsAt" | "hasStartTime">>,
): string {
  if (!startsAt) return "";
  const { isUSDateFormat = true, timeFormat = TimeFormat.AMPM } = community;
  const day = isUSDateFormat ? LONG.usFormat : LONG.format;
  if (hasStartTime === false) return community.getDayInTimeZone(startsAt).format(day);
  // Some communities' pattern names the zone already.
  const time = `${timeFormat.replace(/ z+$/, "")} z`;
  return community.getDateTimeInTimeZone(startsAt).format(`${day}, ${time}`);
}

/**
 * A session that was taken out of the programme: those who wanted to come hear of it all the same. So does whoever was
 * taken off a private meeting: they can't open it any more, and the others may still meet.
 */
function describeLostMeeting({ community, about }: Context): Subject | undefined {
  const { type, name = "", isPrivate } = about;
  if (type !== TYPES.MEETING_CANCELLED && type !== TYPES.MEETING_PRIVATE_CANCELED) return undefined;
  const start = describeStart(community, about);
  return {
    type,
    path: pageOf(community, "MY_AGENDA"),
    tags: { [TAGS.MEETING_NAME]: name || "A meeting", [TAGS.MEETING_STARTS_AT]: start },
    data: { meetingData: { name, isPrivate, start } },
  };
}

/** The news of a meeting that are wrong once it is off, and once it takes place after all. */
const WHILE_ON: readonly string[] = [
  TYPES.MEETING_PRIVATE,
  TYPES.MEETING_PRIVATE_CHANGED,
  TYPES.MEETING_PRIVATE_REMINDER,
  TYPES.MEETING_PUBLIC_REMINDER,
  TYPES.VIRTUAL_TRADESHOW_REMINDER,
];
const WHILE_OFF: readonly string[] = [TYPES.MEETING_CANCELLED, TYPES.MEETING_PRIVATE_CANCELED];

/** Whether one of the readers takes part in a meeting. */
function isAnyIn(meetingId: string, readers: readonly string[]): boolean {
  const people = getCollection(COLLECTIONS_NAMES.PEOPLE).find({ userId: { $in: readers } });
  const personId = { $in: people.map(({ _id }) => _id) };
  return getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS).find({ meetingId, personId }).count() > 0;
}

function describeMeeting(meetingId: string, context: Context): Subject | undefined {
  const { community, about, readers } = context;
  const communityId = community._id;
  const meeting = getCollection(COLLECTIONS_NAMES.MEETINGS).findOne({ _id: meetingId, communityId });
  if (!meeting) return describeLostMeeting(context);
  const { membershipId, type } = about;
  if (type === TYPES.MEETING_PRIVATE_CANCELED && membershipId)
    return isAnyIn(meetingId, readers) ? undefined : describeLostMeeting(context);
  // They may have waited, and whoever reads them last believes them.
  const isOff = Boolean(meeting.canceledAt ?? meeting.removedAt);
  if ((isOff ? WHILE_ON : WHILE_OFF).includes(type)) return undefined;
  const memberships = getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS);
  const member = membershipId ? memberships.findOne({ _id: membershipId, meetingId }) : undefined;
  // Whoever was asked, or has answered, may have left the meeting before this goes out.
  if (membershipId && !member) return undefined;
  // Events may let members meet without giving it a name.
  const name = about.name || meeting.name || "A meeting";
  const [requestor] = meeting.getRequestorPeople();
  const place = meeting.locationName();
  const start = describeStart(community, meeting);
  return {
    type,
    path: pathOfMeeting(community, meeting),
    tags: {
      [TAGS.MEETING_NAME]: name,
      [TAGS.MEETING_STARTS_AT]: start,
      [TAGS.MEETING_LOCATION]: place && `(${place})`,
      [TAGS.MEETING_REQUESTOR]: nameOf(requestor),
      [TAGS.MEETING_MEMBER]: nameOf(member?.getProfile()),
      [TAGS.MEETING_MEMBER_STATUS]: member?.getPrivateMeetingStatus().value ?? "",
    },
    // Nobody is told who else comes to a public session, and there may be thousands.
    company: meeting.isPrivate ? companyIn(meeting) : [],
    data: {
      meetingId,
      ...(membershipId && { membershipId }),
      meetingData: { name, isPrivate: meeting.isPrivate, start },
      ...(type.includes("reminder") && { reminderData: { meetingId, startsAt: meeting.startsAt } }),
    },
  };
}

/** Finds what a campaign is about, as it is now; nothing when that is gone and there is nothing left to tell. */
export function describeSubject(
  { notificationData: about, audienceList: readers = [] }: Campaign,
  community: Community,
): Subject | undefined {
  if (!about) return { type: TYPES.CAMPAIGN, tags: {}, data: {} };
  const context = { community, about, readers };
  if (about.messageId) return describeMessage(about.messageId, context);
  if (about.talkNowId) return describeCall(about.talkNowId, context);
  if (about.leadId) return describeLead(about.leadId, context);
  if (about.meetingId) return describeMeeting(about.meetingId, context);
  const { route } = about;
  const path = route && hasRouteFieldRequiredConfig(route) ? createRoutableItem(route).getPath() : undefined;
  return { type: TYPES.CAMPAIGN, path, tags: {}, data: {} };
}
