import type { File as FileFields } from "korvessa-schema/models/file";
import type { Meeting } from "korvessa-schema/models/meetings/meeting";
import { _console } from "korvessa-utilities/common/console";
import {
  createAndScheduleStream,
  removeScheduledStream,
  type ScheduledStream,
  updateSchedule,
} from "korvessa-utilities/lib/wowza/api";

/** A recorded video plays as if it happened when its meeting begins. */

const MINUTE = 60_000;
const LEAD = 5 * MINUTE;

type Times = Readonly<{ startsAt: Date; endsAt: Date }>;

/** The service gets ready before the meeting begins; for one that begins in a moment, or has begun, shortly after now. */
function toTimes({ startsAt, endsAt }: Times) {
  const start = startsAt.getTime() - LEAD;
  const soon = Date.now() + MINUTE / 2;
  return {
    startsAt: new Date(start < Date.now() ? soon : start).toISOString(),
    startPlaybackAt: startsAt.toISOString(),
    endsAt: endsAt.toISOString(),
  };
}

/** Answers null when the streaming service has not taken the video. */
export async function createAutoplayStream({
  name = "",
  sourceUrl,
  meeting: { startsAt, _endsAt },
}: Readonly<{
  name: string | undefined;
  sourceUrl: string;
  meeting: Pick<Meeting, "startsAt" | "_endsAt">;
}>): Promise<ScheduledStream | null> {
  try {
    if (!startsAt || !_endsAt) throw new Error("The meeting has no time");
    const times = toTimes({ startsAt, endsAt: _endsAt });
    return await createAndScheduleStream({ name, sourceUrl, ...times });
  } catch (error) {
    _console.error("AUTOPLAY: Failed to schedule autoplay stream.\n", error);
    return null;
  }
}

type Streamed = Pick<FileFields, "livestream">;

/** What fails is thrown too: the video would play when nobody is there, so whoever has asked tries again. */
export async function rescheduleAutoplayStream({
  file: { livestream },
  ...times
}: Times & Readonly<{ file: Streamed }>): Promise<void> {
  if (!livestream?.scheduleId) return;
  try {
    await updateSchedule({ id: livestream.scheduleId, ...toTimes(times) });
  } catch (error) {
    _console.error("AUTOPLAY: Failed to reschedule autoplay stream.\n", error);
    throw error;
  }
}

/** What the service refuses is thrown: a stream that stays costs money, so whoever has asked tries again. */
export async function removeAutoplayStream({ livestream }: Streamed): Promise<void> {
  if (livestream) await removeScheduledStream({ streamId: livestream.id, scheduleId: livestream.scheduleId });
}
