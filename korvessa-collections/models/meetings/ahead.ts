import type { Selector } from "korvessa-platform/documents/types";

/** Of a meeting that does not say how long it takes. */
export const USUAL_MINUTES = 60;

const MINUTE = 60_000;
const DAY = 24 * 60 * MINUTE;

const begunSince = (now: Date, milliseconds: number): Selector => ({
  $gte: new Date(now.getTime() - milliseconds),
});

/** Meetings that are not over: those that do not say when they end take as long as usual, or the day when they have no hour. */
export const isAhead = (now: Date): Selector => ({
  $or: [
    { _endsAt: { $gt: now } },
    { _endsAt: null, startsAt: null },
    { _endsAt: null, hasStartTime: { $ne: false }, startsAt: begunSince(now, USUAL_MINUTES * MINUTE) },
    { _endsAt: null, hasStartTime: false, startsAt: begunSince(now, DAY) },
  ],
});
