import { DocumentCollection } from "korvessa-platform/collection/collection";
import { atomic } from "korvessa-platform/collection/tables";
import { MethodError } from "korvessa-platform/errors";
import { MEETINGS_ZEMLO_GRACE_PERIODS } from "korvessa-utilities/constants/meetings";

/**
 * The accounts that can hold meetings at the video service, and for when they are taken. One account holds one
 * meeting at a time, and the service refuses only when the second one begins: so it is known here before.
 */

export type Host = Readonly<{
  /** The account's id at the service. */
  _id: string;
  /** One of `MEETINGS_ZEMLO_HOST_TYPES`. */
  type: number;
  /** How many people its meetings have room for. */
  capacity: number;
  /** The same of its webinars; 0 when it can hold none. */
  webinarCapacity: number;
}>;

export type Booking = Readonly<{
  /** The meeting's id. */
  _id: string;
  meetingId: string;
  zoomUserId: string;
  /** Its id at the service, once it is there. */
  zoomMeetingId?: string;
  type: number;
  isWebinar: boolean;
  /** Two people speak at once, and hang up. */
  isCall?: boolean | undefined;
  startsAt: Date;
  _endsAt: Date;
  /** When the service has last said that the meeting begins or ends. */
  toldAt?: Date;
  /** It has ended there. */
  isOver?: boolean;
}>;

export type HostNeeds = Readonly<{
  type: number;
  isWebinar: boolean;
  isCall?: boolean | undefined;
  startsAt: Date | undefined;
  /** In minutes. */
  duration: number | undefined;
  capacity: number | undefined;
}>;

export const NO_HOST = "Not enough licenses available";
export const NO_HOST_REASON =
  "There was a problem finding an available virtual meeting license, please contact support.";

const hosts = new DocumentCollection<Host>("video-hosts");
const bookings = new DocumentCollection<Booking>("video-hosts-bookings", {
  indexes: { value: [["_endsAt"], ["zoomMeetingId"]] },
});

const MINUTE = 60_000;
const USUAL_MINUTES = 60;
const { START_BEFORE_MINUTES, END_AFTER_MINUTES } = MEETINGS_ZEMLO_GRACE_PERIODS;

/** Speakers come before the start, and the meeting may go on after its end. Calls need none of it. */
const GAP = (START_BEFORE_MINUTES + END_AFTER_MINUTES) * MINUTE;

function periodOf({ startsAt = new Date(), duration }: HostNeeds): Pick<Booking, "startsAt" | "_endsAt"> {
  return { startsAt, _endsAt: new Date(startsAt.getTime() + (duration || USUAL_MINUTES) * MINUTE) };
}

const roomOf = (host: Host, isWebinar: boolean): number => (isWebinar ? host.webinarCapacity : host.capacity);

/**
 * Those that can hold the meeting and are free, the smallest first. A call goes to one that has just been used, or soon
 * will be, only when there is no other: people may still be there.
 */
function findFree(needs: HostNeeds, isOwn: (booking: Booking) => boolean): Host[] {
  const { startsAt, _endsAt } = periodOf(needs);
  const near = bookings
    .find({
      _endsAt: { $gt: new Date(startsAt.getTime() - GAP) },
      startsAt: { $lt: new Date(_endsAt.getTime() + GAP) },
    })
    .fetch()
    .filter((booking) => !isOwn(booking));
  const taken = near.filter(
    (booking) =>
      !(needs.isCall || booking.isCall) || (booking.startsAt < _endsAt && booking._endsAt > startsAt),
  );
  const busy = new Set(taken.map(({ zoomUserId }) => zoomUserId));
  // Best is one that nobody has used, then one whose people have left: they may come back. A call that is over here
  // may go on there for as long as its two people like.
  const risks = new Map<string, number>();
  for (const { zoomUserId, isOver, isCall } of near)
    risks.set(zoomUserId, Math.max(risks.get(zoomUserId) ?? 0, isOver && !isCall ? 1 : 2));
  const riskOf = ({ _id }: Host): number => risks.get(_id) ?? 0;
  const room = (host: Host): number => roomOf(host, needs.isWebinar);
  return hosts
    .find({ type: needs.type })
    .fetch()
    .filter((host) => !busy.has(host._id) && room(host) >= Math.max(1, needs.capacity ?? 0))
    .toSorted((one, other) => riskOf(one) - riskOf(other) || room(one) - room(other));
}

/** How many hosts are free for a time. That of the meeting with the given id at the service counts as free. */
export const getAvailableLicensesCount = ({
  zoomMeetingId,
  ...needs
}: HostNeeds & Readonly<{ zoomMeetingId?: string | undefined }>): Readonly<{ availableCount: number }> => ({
  availableCount: findFree(
    needs,
    (booking) => zoomMeetingId !== undefined && booking.zoomMeetingId === zoomMeetingId,
  ).length,
});

export const findBookedPeriods = (hostsOf: Pick<HostNeeds, "type" | "isWebinar">): Booking[] => {
  const { type, isWebinar } = hostsOf;
  return bookings.find({ type, isWebinar }).fetch();
};

export const findBooking = (meetingId: string): Booking | undefined => bookings.findOne(meetingId);

/** The meeting that the service knows by this id. */
export const findMeetingIdOf = (zoomMeetingId: string): string | undefined =>
  bookings.findOne({ zoomMeetingId })?.meetingId;

/**
 * Takes a host for a meeting: the one that is named, else the one that has it already if it still can, else the
 * smallest that is free. An earlier booking of the meeting ends.
 */
export function bookHost(
  needs: HostNeeds &
    Readonly<{ meetingId: string; zoomUserId?: string | undefined; heldBy?: string | undefined }>,
): Readonly<{ booking: Booking; licenseCapacity: number | undefined }> {
  const { meetingId, type, isWebinar, isCall, zoomUserId, heldBy } = needs;
  return atomic(() => {
    const free = zoomUserId ? [] : findFree(needs, (booking) => booking.meetingId === meetingId);
    const host = zoomUserId ? hosts.findOne(zoomUserId) : (free.find(({ _id }) => _id === heldBy) ?? free[0]);
    const chosen = zoomUserId ?? host?._id;
    if (!chosen) throw new MethodError(NO_HOST, NO_HOST_REASON, { necessaryLicenses: 1, availableCount: 0 });
    const booking = {
      ...{ _id: meetingId, meetingId, zoomUserId: chosen, type, isWebinar, ...periodOf(needs) },
      ...(isCall && { isCall }),
    };
    setBooking(meetingId, booking);
    return { booking, licenseCapacity: host && roomOf(host, isWebinar) };
  });
}

/** Puts a booking in the place of the meeting's present one; without one its host is free again. */
export function setBooking(meetingId: string, booking: Booking | undefined): void {
  atomic(() => {
    bookings.remove(meetingId);
    if (booking) bookings.insert(booking);
  });
}

/**
 * Notes that the service has told of a meeting's beginning or end. Answers false when it has said something newer: its
 * words may overtake each other. One that was ended and begins once more has to be ended again.
 */
export const noteTold = (meetingId: string, toldAt: Date, isStarted: boolean): boolean =>
  atomic(() => {
    const booking = bookings.findOne(meetingId);
    if (booking?.toldAt && booking.toldAt > toldAt) return false;
    bookings.update(meetingId, { $set: { toldAt, isOver: !isStarted } });
    return true;
  });

/** The meetings that should be over by now, and may still run: their hosts go to the next ones. */
export const findOverdue = (): Booking[] =>
  bookings
    .find({ _endsAt: { $lt: new Date(Date.now() - END_AFTER_MINUTES * MINUTE) }, isOver: { $ne: true } })
    .fetch();

export const noteOver = (meetingId: string): void =>
  void bookings.update(meetingId, { $set: { isOver: true } });

/**
 * Of all who find at the same moment that the service has lost a meeting, one holds it anew. Answers whether that is
 * the caller.
 */
export const claimLost = (meetingId: string, zoomMeetingId: string): boolean =>
  atomic(
    () =>
      !bookings.findOne(meetingId) ||
      bookings.update({ _id: meetingId, zoomMeetingId }, { $unset: { zoomMeetingId: "" } }) > 0,
  );

/** The accounts as the service has them now. */
export function keepHosts(present: readonly Host[]): void {
  atomic(() => {
    hosts.remove({ _id: { $nin: present.map(({ _id }) => _id) } });
    for (const { _id, ...host } of present) hosts.upsert(_id, { $set: host });
  });
}

/** Forgets bookings that ended before a time. Answers the meetings whose they were. */
export const forgetBookings = (before: Date): string[] =>
  atomic(() => {
    const ended = { _endsAt: { $lt: before } };
    const meetingsIds = bookings.find(ended).map(({ meetingId }) => meetingId);
    bookings.remove(ended);
    return meetingsIds;
  });
