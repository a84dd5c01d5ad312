/*
 * Keeps four counters in a meeting's document, so that readers need not count memberships. There
 * are two ways: countDifference adds what one changed membership makes of a difference, and
 * countAll counts the stored memberships and overwrites the numbers. Both ask countedRolesIds
 * which roles count and write through store. Their conditions have to agree, or the numbers would
 * drift apart between one way and the other.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { Selector } from "korvessa-platform/documents/types";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import { buildNoopThrow } from "korvessa-utilities/common/noop";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** What the counters look at in a membership. */
type Counted = Readonly<{
  rolesIds?: readonly string[] | undefined;
  checkedInAt?: Date | null | undefined;
  checkedOutAt?: Date | null | undefined;
  waitListedAt?: Date | null | undefined;
}>;

export type MeetingCounts = Readonly<
  Record<"membershipsCount" | "checkInsCount" | "checkOutsCount" | "waitListCount", number>
>;

/** A private meeting counts all who have not declined; another one those who have it on their agenda. */
function countedRolesIds({ isPrivate, communityId }: Meeting): readonly string[] {
  const roles = getCollection(COLLECTIONS_NAMES.MEETINGS_ROLES);
  return isPrivate ? roles.findRolesIdsByNotDeclined(communityId) : roles.findDefaultRolesIds(communityId);
}

/**
 * Each counter is 0 or 1, even if several of the roles count. No membership gives zeros, so a new
 * one adds 1 and a removed one takes 1 away.
 */
function countsOf(membership: Counted | undefined, rolesIds: readonly string[]): MeetingCounts {
  const { rolesIds: own = [], checkedInAt, checkedOutAt, waitListedAt } = membership ?? {};
  return {
    membershipsCount: own.some((id) => rolesIds.includes(id)) ? 1 : 0,
    checkInsCount: checkedInAt ? 1 : 0,
    checkOutsCount: checkedOutAt ? 1 : 0,
    waitListCount: waitListedAt ? 1 : 0,
  };
}

/** Brings a meeting's counters up to date by what has changed in one membership. */
export function countDifference(
  meeting: Meeting,
  { oldMembership, newMembership }: Readonly<{ oldMembership?: Counted; newMembership?: Counted }>,
): void {
  // Both states are measured by the same roles. Somebody who moves from a counted role to another
  // that isn't goes from 1 to 0, which makes a change of -1.
  const rolesIds = countedRolesIds(meeting);
  const before = countsOf(oldMembership, rolesIds);
  const after = countsOf(newMembership, rolesIds);
  const $inc: MeetingCounts = {
    membershipsCount: after.membershipsCount - before.membershipsCount,
    checkInsCount: after.checkInsCount - before.checkInsCount,
    checkOutsCount: after.checkOutsCount - before.checkOutsCount,
    waitListCount: after.waitListCount - before.waitListCount,
  };
  // Without a difference nothing is written, and updatedAt stays as it was.
  if (Object.values($inc).some((change) => change !== 0)) store(meeting, { $inc });
}

/** Counts a meeting's memberships anew. */
export function countAll(meeting: Meeting): MeetingCounts {
  const { _id: meetingId, communityId } = meeting;
  const memberships = getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS);
  // The conditions below mirror countsOf: $ne null leaves out memberships where the date is
  // missing as well as those where it is null.
  const count = (selector: Selector): number =>
    memberships.find({ meetingId, communityId, ...selector }).count();
  const counts: MeetingCounts = {
    membershipsCount: count({ rolesIds: { $in: countedRolesIds(meeting) } }),
    checkInsCount: count({ checkedInAt: { $ne: null } }),
    checkOutsCount: count({ checkedOutAt: { $ne: null } }),
    waitListCount: count({ waitListedAt: { $ne: null } }),
  };
  store(meeting, { $set: counts });
  return counts;
}

function store(
  { _id, communityId }: Meeting,
  { $set, ...others }: Readonly<{ $inc?: MeetingCounts; $set?: MeetingCounts }>,
): void {
  // The counters' own $set is merged with the date, not replaced by it. When there is only an
  // $inc, $set holds updatedAt alone.
  const modifier = { ...others, $set: { ...$set, updatedAt: new Date() } };
  const options = { noHooks: true, communityId };
  getCollection(COLLECTIONS_NAMES.MEETINGS).update(_id, modifier, options, buildNoopThrow());
}
