import {
  findExistingLeadStaffAssignedTo,
  getCurrentTalkNowCallSpecifier,
} from "korvessa-api/api/organizations/talk-now/helpers";
import { isStaffOf } from "korvessa-api/utils/access/standing";
import type Call from "korvessa-collections/models/organizations/talk-now";
import type Profile from "korvessa-collections/models/people/profile";
import { createTalkNowCampaign } from "korvessa-collections/collections/organizations/create-talk-now-campaign";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { isServer } from "korvessa-platform/environment";
import { handleJobs } from "korvessa-platform/jobs/handlers";
import { Id, schema } from "korvessa-platform/schema/schema";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import {
  TALK_NOW_ATTENDEE_WAIT_PERIOD,
  TALK_NOW_STAFF_WAIT_PERIOD,
} from "korvessa-utilities/constants/talk-now";
import createJob from "korvessa-utilities/lib/ddp/remote/create-job";
import { minBy } from "korvessa-vendor/lodash";

/**
 * How a call finds somebody of the booth's staff. One after the other is rung, each for a while. What comes next is a
 * job, so it also comes when the server was restarted meanwhile. Everything here belongs into a transaction: nobody else
 * is put through to the same person between the choice and its note.
 */

const { COMMUNITIES, ORGANIZATIONS_TALK_NOW, PEOPLE_PROFILES } = COLLECTIONS_NAMES;

const SECOND = 1000;

const calls = () => getCollection(ORGANIZATIONS_TALK_NOW);

/** Of these people those who are rung or talk, and those who are calling somebody themselves. */
function findBusy(peopleIds: readonly string[], communityId: string): Set<string | undefined> {
  const $in = [...peopleIds];
  const present = calls().find(
    { communityId, endedAt: null, cancelledAt: null, $or: [{ responderId: { $in } }, { personId: { $in } }] },
    { fields: { personId: 1, responderId: 1 } },
  );
  return new Set(present.fetch().flatMap(({ personId, responderId }) => [personId, responderId]));
}

/** Those at the booth who can take a call now, besides those who have been rung for this one. */
function findFree({ communityId, organizationId, responderIds = [] }: Call): Profile[] {
  const present = getCollection(PEOPLE_PROFILES)
    .find({
      communityId,
      staffOrganizationId: organizationId,
      personId: { $nin: responderIds },
      "membership.isTalkNowStaff": true,
      isInBooth: true,
      removedAt: null,
    })
    .fetch();
  const busy = findBusy(
    present.map(({ personId }) => personId),
    communityId,
  );
  return present.filter(({ personId }) => !busy.has(personId));
}

/** Who looks after the caller already goes first, then whoever has taken the fewest calls. */
function choose(call: Call): string | undefined {
  const free = findFree(call);
  const { communityId, organizationId, personId } = call;
  const assigned = findExistingLeadStaffAssignedTo({ communityId, organizationId, personId });
  const chosen =
    free.find((profile) => profile.personId === assigned) ??
    minBy(free, ({ talkNowCallCount = 0 }) => talkNowCallCount);
  return chosen?.personId;
}

const end = ({ _id, communityId }: Call): void => {
  calls().update(_id, { $set: { endedAt: new Date() } }, { communityId });
};

/** Nobody has taken the call. Who was called in person hears of it. */
export function miss(call: Call): void {
  end(call);
  createTalkNowCampaign({ talkNowId: call._id });
}

/** Lets the call ring at one person, until it is taken or the time is up. */
function ring({ _id: talkNowId, communityId, createdAt }: Call, responderId: string): void {
  calls().update(talkNowId, { $set: { responderId }, $push: { responderIds: responderId } }, { communityId });
  const community = getCollection(COMMUNITIES).findOne(communityId);
  const staffWaits = SECOND * (community?.talkNowStaffWaitPeriod || TALK_NOW_STAFF_WAIT_PERIOD);
  const callerWaits = SECOND * TALK_NOW_ATTENDEE_WAIT_PERIOD;
  const after = new Date(Math.min(Date.now() + staffWaits, Number(createdAt) + callerWaits));
  createJob({
    type: JOB_TYPES.TALK_NOW_ROUTE_CALL,
    params: { talkNowId, responderId },
    options: { after },
  });
}

/** Puts a new call through to whom the caller has chosen, if they are free. */
export function ringChosen(call: Call, responderId: string): void {
  if (findFree(call).some(({ personId }) => personId === responderId)) ring(call, responderId);
  else {
    calls().update(call._id, { $set: { responderId } }, { communityId: call.communityId });
    miss(call);
  }
}

/** Passes the call on. With nobody left, or when the caller has waited for long enough, it ends. */
export function ringNext(call: Call): void {
  const hasWaited = Date.now() - Number(call.createdAt) >= SECOND * TALK_NOW_ATTENDEE_WAIT_PERIOD;
  const next = hasWaited || call.isDirectCall ? undefined : choose(call);
  if (next) ring(call, next);
  else end(call);
}

const rungSchema = schema({ talkNowId: Id, responderId: Id });

if (isServer) {
  /** The time of whom the call has rung at is up, or they have left the booth. Others may have it by then. */
  handleJobs(JOB_TYPES.TALK_NOW_ROUTE_CALL, ({ data }) => {
    const { talkNowId, responderId } = rungSchema.parse(data);
    atomic(() => {
      const call = calls().findOne(getCurrentTalkNowCallSpecifier({ _id: talkNowId, responderId }));
      if (!call) return;
      const isMissed = call.isDirectCall && isStaffOf(call.organizationId, responderId, call.communityId);
      (isMissed ? miss : ringNext)(call);
    });
  });

  /** The time for which the two have their meeting is over. */
  handleJobs(JOB_TYPES.TALK_NOW_END_CALL, ({ data }) => {
    const { talkNowId } = schema({ talkNowId: Id }).parse(data);
    const call = calls().findOne({ _id: talkNowId, respondedAt: { $ne: null }, endedAt: null });
    if (call) end(call);
  });
}
