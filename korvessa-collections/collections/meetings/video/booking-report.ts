/*
 * Compares upcoming video meetings with the periods for which their hosts are booked, and returns
 * those whose start or end differs. The bookings are put in a map by meeting first, so each
 * meeting is looked up in memory and not by a query of its own.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import {
  type HostBooking,
  type HostsWanted,
  videoService,
} from "korvessa-collections/collections/meetings/video/video-service";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import { logZEMLO } from "korvessa-utilities/common/logs/zemlo";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/**
 * With 1200 meetings, progress is logged at 0, 500 and 1000.
 */
const PROGRESS_EVERY = 500;

const log = (message: string): void => logZEMLO(`[inconsistent-time-report] ${message}`);

/**
 * Dates are objects, so they are compared by their milliseconds. Two missing dates count as equal,
 * a missing and a present one as different.
 */
const differ = (one: Date | undefined, other: Date | undefined): boolean =>
  one?.getTime() !== other?.getTime();

/** The video meetings to come whose host is booked for another time than theirs. */
export function findWithInconsistentBookedPeriodTime(
  hosts: Pick<HostsWanted, "type" | "isWebinar">,
): (Meeting & Readonly<{ bookedPeriod: HostBooking }>)[] {
  log("Fetching bookedPeriods...");
  // If a meeting has several bookings, the last one wins.
  const bookings = new Map(
    videoService
      .get()
      .findBookedPeriods(hosts)
      .map((booking) => [booking.meetingId, booking]),
  );

  log("Fetching meetings...");
  const disabled = getCollection(COLLECTIONS_NAMES.COMMUNITIES)
    .find({ disabledAt: { $ne: null } }, { fields: { _id: 1 } })
    .map(({ _id }) => _id);
  const selector = {
    enabledForZEMLO: true,
    externalWebinar: { $exists: true },
    startsAt: { $gt: new Date() },
    ...(disabled.length > 0 && { communityId: { $nin: disabled } }),
  };
  // The meetings returned carry just their id and these two times, besides the booking.
  const meetings = getCollection(COLLECTIONS_NAMES.MEETINGS).find(selector, {
    fields: { startsAt: 1, _endsAt: 1 },
  });

  const found = meetings.fetch();
  log(`Processing ${found.length} meetings...`);
  return found.flatMap((meeting, index) => {
    if (index % PROGRESS_EVERY === 0) log(`Processing meetings - ${index}/${found.length}...`);
    // A meeting without a booking is left out of the result, not reported as differing.
    const bookedPeriod = bookings.get(meeting._id);
    const isElsewhen =
      bookedPeriod &&
      (differ(bookedPeriod.startsAt, meeting.startsAt) || differ(bookedPeriod._endsAt, meeting._endsAt));
    return isElsewhen ? [Object.assign(meeting, { bookedPeriod })] : [];
  });
}
