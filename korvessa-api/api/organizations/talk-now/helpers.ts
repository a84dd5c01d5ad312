import type Community from "korvessa-collections/models/communities/community";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import { getCollection } from "korvessa-platform/collection/registry";
import type { FieldChoice, Selector } from "korvessa-platform/documents/types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { TALK_NOW_STAFF_WAIT_PERIOD } from "korvessa-utilities/constants/talk-now";
import { compact, uniq } from "korvessa-vendor/lodash";

const SECOND = 1000;

/** Calls that are neither answered, nor given up, nor ended. */
export const getCurrentTalkNowCallSpecifier = (more: Selector = {}): Selector => ({
  endedAt: null,
  respondedAt: null,
  cancelledAt: null,
  ...more,
});

/** The people whom the organisation's open calls keep busy: who calls, and who is being rung. */
export function getAssignedResponderIds({
  community: { _id: communityId, talkNowStaffWaitPeriod },
  organizationId,
}: Readonly<{
  community: Pick<Community, "_id" | "talkNowStaffWaitPeriod">;
  organizationId: string;
}>): string[] {
  const wait = SECOND * (talkNowStaffWaitPeriod || TALK_NOW_STAFF_WAIT_PERIOD);
  const createdAt = { $gt: new Date(Date.now() - wait) };
  const calls = getCollection(COLLECTIONS_NAMES.ORGANIZATIONS_TALK_NOW)
    .find(getCurrentTalkNowCallSpecifier({ organizationId, communityId, createdAt }), {
      fields: { responderId: 1, personId: 1 },
    })
    .fetch();
  return uniq(compact(calls.flatMap(({ responderId, personId }) => [responderId, personId])));
}

/** Notes which of those who answer calls are at their booth. Answers how many profiles have changed. */
export const setInBoothStaffAvailability = (selector: Selector, isInBooth = true): number =>
  getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).update(
    { ...selector, "membership.isTalkNowStaff": true },
    { $set: { isInBooth } },
    { multi: true },
  );

/** The people who answer the organisation's calls. */
export const getTalkNowStaffMemberIds = (
  staffOrganizationId: string,
  fields: FieldChoice = { personId: 1 },
): string[] =>
  getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES)
    .find({ staffOrganizationId, "membership.isTalkNowStaff": true, removedAt: null }, { fields })
    .map(({ personId }) => personId);

/** A call itself is a private meeting of the same kind. */
const sessionsOf = (communityId: string): Selector => ({
  communityId,
  isTalkNow: true,
  isPrivate: { $ne: true },
  canceledAt: null,
  removedAt: null,
});

/** The times at which the community's booths take calls, the earliest end first. */
export const findAllTalkNowSessions = ({
  communityId,
  onlyFuture = false,
}: Readonly<{ communityId: string; onlyFuture?: boolean }>): Meeting[] =>
  getCollection(COLLECTIONS_NAMES.MEETINGS)
    .find(
      { ...sessionsOf(communityId), ...(onlyFuture && { startsAt: { $gt: new Date() } }) },
      { sort: { _endsAt: 1 } },
    )
    .fetch();

/** The session that is under way, or the one that ends next. */
export const findNextOrCurrentTalkNowSession = ({
  communityId,
}: Readonly<{ communityId: string }>): Meeting | undefined =>
  getCollection(COLLECTIONS_NAMES.MEETINGS).findOne(
    { ...sessionsOf(communityId), _endsAt: { $gt: new Date() } },
    { sort: { _endsAt: 1 } },
  );

/** Whether the community's booths take calls now. */
export const isTalkNowRunning = (communityId: string): boolean => {
  const now = new Date();
  const running = { ...sessionsOf(communityId), startsAt: { $lte: now }, _endsAt: { $gt: now } };
  return getCollection(COLLECTIONS_NAMES.MEETINGS).findOne(running, { fields: { _id: 1 } }) !== undefined;
};

/** Who looks after a lead. */
export const findExistingLeadStaffAssignedTo = (selector: Selector): string | undefined =>
  getCollection(COLLECTIONS_NAMES.LEADS).findOne(selector, { fields: { staffAssignedTo: 1 } })
    ?.staffAssignedTo;
