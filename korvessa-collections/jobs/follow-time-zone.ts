import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { type Fields, isFields } from "korvessa-platform/ejson";
import { handleJobs } from "korvessa-platform/jobs/handlers";
import type { Job } from "korvessa-platform/jobs/job";
import { othersTurn } from "korvessa-platform/turns";
import { updateCalendars } from "korvessa-collections/collections/meetings/update-calendars";
import { followMeeting } from "korvessa-collections/collections/meetings/video/follow-meeting";
import { updateBookedPeriods } from "korvessa-collections/collections/mixins/bookable";
import { Id, schema } from "korvessa-platform/schema/schema";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";

const { MEETINGS, MEETINGS_TIME_SLOT_SETS } = COLLECTIONS_NAMES;

const timeZoneChange = schema({
  communityId: Id,
  /** By how much the clocks of the new time zone are ahead of those of the old one. */
  hoursDiff: Number,
});

const earlier = (date: Date, hours: number): Date => new Date(date.getTime() - hours * 3_600_000);

/** The meeting's room and its place at the video service are booked for the same time as it is. */
function moveMeeting(id: string, hours: number): void {
  const meetings = getCollection(MEETINGS);
  const before = meetings.findOne(id);
  if (!before?.startsAt) return;
  const { communityId, startsAt, duration } = before;
  const $set = { startsAt: earlier(startsAt, hours), ...(duration && { duration }) };
  meetings.update(id, { $set }, { communityId, noHooks: true });
  const meeting = meetings.findOne(id);
  if (!meeting) return;
  updateBookedPeriods(meeting);
  followMeeting(meeting, before, { isOptional: true });
}

function moveTimeSlotSet(id: string, hours: number): void {
  const sets = getCollection(MEETINGS_TIME_SLOT_SETS);
  const { communityId, startsAt, endsAt } = sets.findOne(id) ?? {};
  if (!startsAt) return;
  const $set = { startsAt: earlier(startsAt, hours), ...(endsAt && { endsAt: earlier(endsAt, hours) }) };
  sets.update(id, { $set }, { communityId, noHooks: true });
}

const MOVES = [
  { name: MEETINGS, move: moveMeeting },
  { name: MEETINGS_TIME_SLOT_SETS, move: moveTimeSlotSet },
] as const;

/**
 * What was planned before a community has changed its time zone keeps its time of day: nine o'clock stays nine
 * o'clock. The job notes with each move how far it has come, so nothing moves twice when it runs again.
 */
async function followTimeZone(job: Job): Promise<void> {
  const { communityId, hoursDiff } = timeZoneChange.parse(job.data);
  const { createdAt, data } = job.document;
  const reached: Fields = isFields(data["reached"]) ? data["reached"] : {};
  for (const { name, move } of MOVES) {
    const planned = { communityId, startsAt: { $ne: null }, createdAt: { $not: { $gt: createdAt } } };
    const selector = { ...planned, _id: { $gt: reached[name] ?? "" } };
    for (const { _id } of getCollection(name).table.find({
      selector,
      sort: { _id: 1 },
      fields: { _id: 1 },
    })) {
      job.signal.throwIfAborted();
      atomic(
        () => {
          if (!job.jobs.note(job.document, { [`data.reached.${name}`]: _id }))
            throw new Error("Another server does this job now");
          move(_id, hoursDiff);
        },
        { mayRepeat: true },
      );
      await othersTurn();
    }
  }
  updateCalendars([communityId]);
}

handleJobs(JOB_TYPES.MEETINGS_UPDATE_STARTS_AT, followTimeZone);
