import { assignLead } from "korvessa-api/api/leads/assign";
import {
  getCurrentTalkNowCallSpecifier,
  setInBoothStaffAvailability,
} from "korvessa-api/api/organizations/talk-now/helpers";
import { ringNext } from "korvessa-api/api/organizations/talk-now/routing";
import type Call from "korvessa-collections/models/organizations/talk-now";
import { removeVideoMeeting } from "korvessa-collections/collections/meetings/video/follow-meeting";
import { isStaffOf } from "korvessa-api/utils/access/standing";
import { scoped } from "korvessa-api/utils/methods";
import { forMembers } from "korvessa-api/utils/methods/authorizable";
import { participant } from "korvessa-api/utils/methods/participant";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { MethodError } from "korvessa-platform/errors";
import { type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";
import { NOT_ALLOWED_ERROR } from "korvessa-utilities/constants/errors";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";
import { valuesOf } from "korvessa-utilities/constants/table";
import { TALK_NOW_MEETING_DURATION, TALK_NOW_RESPONSES } from "korvessa-utilities/constants/talk-now";
import createJob from "korvessa-utilities/lib/ddp/remote/create-job";

const {
  COMMUNITIES,
  LEADS,
  MEETINGS,
  MEETINGS_MEMBERSHIPS,
  MEETINGS_ROLES,
  ORGANIZATIONS_PROFILES,
  ORGANIZATIONS_TALK_NOW,
  PEOPLE_PROFILES,
} = COLLECTIONS_NAMES;

const argumentSchema = schema({
  _id: Id,
  action: { type: String, allowedValues: valuesOf(TALK_NOW_RESPONSES) },
}).extend(scopedSchema);

const MINUTE = 60_000;

type Party = Readonly<{ communityId: string; personId: string }>;
type Answer = Readonly<{ meetingId: string }>;

const calls = () => getCollection(ORGANIZATIONS_TALK_NOW);

/**
 * The meeting of an accepted call. Both have agreed to it, so nobody is invited, and it uses up none of the private
 * meetings that somebody may ask for.
 */
function openMeeting({ communityId, organizationId, personId, responderId }: Call): string {
  const isByVideo = getCollection(COMMUNITIES)
    .findOne(communityId)
    ?.isSomeFeatureEnabled(COMMUNITY_FEATURES.MEETINGS_ZEMLO);
  const booth = getCollection(ORGANIZATIONS_PROFILES).findOne({ communityId, organizationId });
  const meetingId = getCollection(MEETINGS).insert({
    communityId,
    name: `Talk Now with ${booth?.name ?? "a booth"}`,
    isPrivate: true,
    isTalkNow: true,
    startsAt: new Date(),
    duration: TALK_NOW_MEETING_DURATION,
    ...(isByVideo && { enabledForZEMLO: true }),
  });
  const rolesIds = getCollection(MEETINGS_ROLES).findRolesIdsByKey([communityId], ROLES_KEYS.ATTENDEE);
  for (const attendeeId of [personId, responderId])
    getCollection(MEETINGS_MEMBERSHIPS).insert({ communityId, meetingId, personId: attendeeId, rolesIds });
  return meetingId;
}

function accept(call: Call, { communityId, personId }: Party): Answer {
  const { _id: talkNowId, organizationId } = call;
  const meetingId = openMeeting(call);
  calls().update(talkNowId, { $set: { respondedAt: new Date(), meetingId } }, { communityId });
  const lead = getCollection(LEADS).findOne({ communityId, organizationId, personId: call.personId });
  // Somebody who has left the booth looks after nobody there.
  if (lead && !isStaffOf(organizationId, lead.staffAssignedTo, communityId)) assignLead(lead, personId);
  getCollection(PEOPLE_PROFILES).update({ communityId, personId }, { $inc: { talkNowCallCount: 1 } });
  const after = getCollection(MEETINGS).findOne(meetingId)?._endsAt;
  createJob({ type: JOB_TYPES.TALK_NOW_END_CALL, params: { talkNowId }, options: { after } });
  return { meetingId };
}

/** Who declines takes no further calls until they say so. */
function decline(call: Call, { communityId, personId }: Party): void {
  calls().update(call._id, { $push: { declinedBy: personId } }, { communityId });
  setInBoothStaffAvailability({ communityId, personId }, false);
  ringNext(call);
}

/** Both know that it is over, and nobody needs to hear of a change. Its host at the video service is free for the next call. */
function endMeeting(meetingId: string): void {
  const meetings = getCollection(MEETINGS);
  const meeting = meetings.findOne(meetingId);
  if (!meeting?.startsAt) return;
  const { startsAt, duration = 0, communityId } = meeting;
  removeVideoMeeting(meeting);
  const minutes = Math.max(1, Math.ceil((Date.now() - startsAt.getTime()) / MINUTE));
  if (minutes < duration)
    meetings.update(meetingId, { $set: { startsAt, duration: minutes } }, { communityId, noHooks: true });
}

function hangUp({ _id, respondedAt, meetingId }: Call, { communityId }: Party): void {
  const now = new Date();
  calls().update(_id, { $set: respondedAt ? { endedAt: now } : { cancelledAt: now } }, { communityId });
  if (meetingId) endMeeting(meetingId);
}

/** Whoever has answered sees that the caller is still there. */
function follow({ _id }: Call, { communityId }: Party): void {
  calls().update(_id, { $set: { followedAt: new Date() } }, { communityId });
}

const { ACCEPT, DECLINE, HANGUP, FOLLOW } = TALK_NOW_RESPONSES;

/** Which calls somebody can answer like this, and what it does. */
const RESPONSES = {
  [ACCEPT]: {
    // Who has left the booth takes none of its calls, also before they are passed on.
    within: (party: Party) => ({
      ...ringingAt(party.personId),
      organizationId: getCollection(PEOPLE_PROFILES).findOne(party)?.staffOrganizationId ?? null,
    }),
    respond: accept,
  },
  [DECLINE]: { within: ({ personId }: Party) => ringingAt(personId), respond: decline },
  [HANGUP]: {
    within: ({ personId }: Party) => ({
      endedAt: null,
      cancelledAt: null,
      $or: [{ personId }, { responderId: personId }],
    }),
    respond: hangUp,
  },
  [FOLLOW]: {
    within: ({ personId }: Party) => ({ personId, respondedAt: { $ne: null }, endedAt: null }),
    respond: follow,
  },
};

const ringingAt = (responderId: string) => getCurrentTalkNowCallSpecifier({ responderId });

/** Takes a call, declines it, follows its answer or hangs up. Who takes it is told where the two meet. */
export const talkNowRespond = new ValidatedMethod<DocumentOf<typeof argumentSchema>, Answer | void>({
  name: "organizations/talkNow#respond",
  schema: argumentSchema,
  isCleaned: true,
  authorizable: forMembers,
  mixins: [scoped],
  run({ _id, action }) {
    if (this.isSimulation) return undefined;
    const party = participant(this);
    const { within, respond } = RESPONSES[action];
    return atomic(() => {
      const call = calls().findOne({ _id, communityId: party.communityId, ...within(party) });
      if (!call) throw new MethodError(NOT_ALLOWED_ERROR, "This call is over, or somebody else answers it.");
      return respond(call, party);
    });
  },
});
