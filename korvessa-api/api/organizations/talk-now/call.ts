/*
 * Starts a call from a visitor to a booth. A call that the caller already has ringing is answered
 * first; then come the obstacles and the rate limit, and only after them are the contact recorded,
 * the call stored and somebody rung. The order matters: an obstacle uses up none of the rate
 * limit, and a refusal at either point leaves neither a contact nor a call behind.
 */
import { registerContact } from "korvessa-api/api/leads/contact";
import {
  getCurrentTalkNowCallSpecifier,
  isTalkNowRunning,
} from "korvessa-api/api/organizations/talk-now/helpers";
import { ringChosen, ringNext } from "korvessa-api/api/organizations/talk-now/routing";
import { isStaffOf, takesPart } from "korvessa-api/utils/access/standing";
import { scoped } from "korvessa-api/utils/methods";
import { forMembers } from "korvessa-api/utils/methods/authorizable";
import { participant } from "korvessa-api/utils/methods/participant";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { MethodError } from "korvessa-platform/errors";
import { RateLimit } from "korvessa-platform/rate-limit";
import { type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { takesDirectCalls } from "korvessa-utilities/common/talk-now";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";
import { NOT_ALLOWED_ERROR } from "korvessa-utilities/constants/errors";
import { LEAD_INTERACTIONS_TYPES } from "korvessa-utilities/constants/leads";

const { COMMUNITIES, ORGANIZATIONS_PROFILES, ORGANIZATIONS_TALK_NOW, PEOPLE_PROFILES } = COLLECTIONS_NAMES;

const argumentSchema = schema({
  organizationId: Id,
  /** Whom of the staff the caller wants to speak, and nobody else. */
  responderId: { ...Id, optional: true },
  /** The caller's page will tell when it has heard the answer. Phone apps that were built earlier don't. */
  follows: { type: Boolean, optional: true },
}).extend(scopedSchema);

/** Each call rings somebody. */
const newCalls = new RateLimit("call to a booth", 30);

type Place = Readonly<{ communityId: string; organizationId: string }>;

/** Why somebody cannot call a booth; nothing when they can. */
function findObstacle(place: Place, callerId: string, responderId: string | undefined): string | undefined {
  // The first reason that applies is the one answered, going from the event as a whole down to the
  // single person.
  const { communityId, organizationId } = place;
  const community = getCollection(COMMUNITIES).findOne(communityId);
  const { TALK_NOW, TRADE_SHOW } = COMMUNITY_FEATURES;
  // Both features are needed. A community that can't be found is treated like one without them.
  if (!community?.isSomeFeatureEnabled(TRADE_SHOW) || !community.isSomeFeatureEnabled(TALK_NOW))
    return "Booths cannot be called in this event.";
  if (!takesPart(organizationId, communityId)) return "This organization does not take part in the event.";
  if (isStaffOf(organizationId, callerId, communityId)) return "You belong to this booth yourself.";
  if (!isTalkNowRunning(communityId)) return "Booths take calls during the trade-show hours only.";
  // A call to the booth at large has passed at this point; the checks below concern a chosen
  // person only.
  if (!responderId) return undefined;
  const organizationProfile = getCollection(ORGANIZATIONS_PROFILES).findOne(place);
  if (!takesDirectCalls(community, organizationProfile)) return "This organization takes no direct calls.";
  // The same message covers a person who works at another booth, one who isn't switched to take
  // calls, one who has been removed and an id that belongs to nobody.
  const responder = getCollection(PEOPLE_PROFILES).findOne({
    communityId,
    personId: responderId,
    staffOrganizationId: organizationId,
    "membership.isTalkNowStaff": true,
    removedAt: null,
  });
  return responder ? undefined : "This person takes no calls at the booth.";
}

/**
 * Calls the staff of a booth, or one of them. Answers the call's id: who calls already gets that of the call which rings.
 */
export const talkNowCall = new ValidatedMethod<DocumentOf<typeof argumentSchema>, string | undefined>({
  name: "organizations/talkNow#call",
  schema: argumentSchema,
  isCleaned: true,
  authorizable: forMembers,
  mixins: [scoped],
  run({ organizationId, responderId, follows }) {
    if (this.isSimulation) return undefined;
    const { communityId, personId } = participant(this);
    const place = { communityId, organizationId };
    const calls = getCollection(ORGANIZATIONS_TALK_NOW);
    // The search for open calls and the insert belong together: if a second request of the same
    // caller came between them, both could find nothing open and each would ring the booth.
    return atomic(() => {
      // Calling twice gives the same id twice. This must precede the next search, which would take
      // a ringing call that is neither ended nor cancelled for an obstacle.
      const ringing = calls.findOne(getCurrentTalkNowCallSpecifier({ communityId, personId }));
      if (ringing) return ringing._id;
      // Looks at both ends of a call, so somebody who is the responder in an open one can't place
      // another meanwhile.
      const isIn = { $or: [{ personId }, { responderId: personId }] };
      const obstacle = calls.findOne({ communityId, endedAt: null, cancelledAt: null, ...isIn })
        ? "You are in a call already."
        : findObstacle(place, personId, responderId);
      if (obstacle) throw new MethodError(NOT_ALLOWED_ERROR, obstacle);
      // Counted by event and person together, so calls in one event don't use up those in another.
      if (!newCalls.take(`${communityId} ${personId}`))
        throw new MethodError(
          NOT_ALLOWED_ERROR,
          "You have called very often. Please call again in a quarter of an hour.",
        );
      registerContact({ ...place, personId, type: LEAD_INTERACTIONS_TYPES.TALK_NOW.value });
      // No responder is stored yet; finding one is left to the routing below. A caller that
      // doesn't send follows gets followedAt at once, because its page won't report later that it
      // heard the answer.
      const _id = calls.insert({
        ...place,
        personId,
        ...(responderId && { isDirectCall: true }),
        ...(!follows && { followedAt: new Date() }),
      });
      // The routing takes the whole document while the insert answers only the id, so the call is
      // read back first.
      const call = calls.findOne(_id);
      if (!call) throw new Error(`The call ${_id} was removed while it was made`);
      if (responderId) ringChosen(call, responderId);
      else ringNext(call);
      return _id;
    });
  },
});
