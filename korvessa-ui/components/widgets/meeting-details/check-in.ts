import { registerCheckInMethod } from "korvessa-api/api/check-in/methods/register-check-in";
import { _console } from "korvessa-utilities/common/console";
import { call } from "korvessa-utilities/lib/ddp/call";

/**
 * Notes that the reader enters a live meeting. A check-in that is refused, as where the event has none, keeps nobody out
 * of it.
 */
export const checkIn = (meetingId: string): void =>
  call(registerCheckInMethod, { meetingId }, undefined, (error: unknown) =>
    _console.warn(`Nobody was checked in at the meeting ${meetingId}:`, error),
  );
