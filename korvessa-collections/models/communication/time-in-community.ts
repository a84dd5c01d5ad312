/*
 * Turns a stored time into a moment on the clock that the community chooses.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { isServer } from "korvessa-platform/environment";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { Moment } from "korvessa-vendor/moment-timezone";

/** A time as a community's screens show it. The server shows none. */
export function timeInCommunity(communityId: string, time: Date | null | undefined): Moment | undefined {
  if (isServer || !time) return undefined;
  const fields = { timeZone: 1, useAttendeeTimeZone: 1 } as const;
  // Loads just the two fields that decide on the clock. A community that is not found gives
  // undefined.
  const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId, { fields });
  return community?.getDateTimeInTimeZone(time);
}
