import { MethodError } from "korvessa-platform/errors";
import { SCHEDULE_REPEAT_TYPES, WEEKDAY_RRULE_MAP } from "korvessa-communication/src/campaign-constants";
import type schedule from "korvessa-schema/models/communication/campaign/schedule";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import { keysOf } from "korvessa-utilities/constants/table";
import { Frequency, type Options, RRule, type RRuleType } from "korvessa-vendor/rrule";

export type CampaignSchedule = Omit<DocumentOf<typeof schedule>, "repeats"> & Readonly<{ repeats: string }>;
type Definition = Partial<Options>;

/** A rule that repeats every 0 days, or every -1, would never come to an end. */
const intervalOf = ({ frequency }: CampaignSchedule): number => Math.max(1, Math.trunc(frequency ?? 1));

const limits = ({ endDate }: CampaignSchedule, timeZone?: string): Definition => ({
  ...(endDate && { until: endDate }),
  ...(timeZone && { tzid: timeZone }),
});

const repeating = (freq: Options["freq"], schedule: CampaignSchedule, timeZone?: string): Definition => ({
  ...limits(schedule, timeZone),
  freq,
  dtstart: schedule.startDate,
  interval: intervalOf(schedule),
});

type Define = (schedule: CampaignSchedule, timeZone?: string) => Definition;

const defineNone: Define = ({ startDate }) => ({ dtstart: startDate, count: 1 });
const defineHourly: Define = (schedule, timeZone) => repeating(Frequency.HOURLY, schedule, timeZone);
const defineDaily: Define = (schedule, timeZone) => repeating(Frequency.DAILY, schedule, timeZone);

/** The listed weekdays of each week that lies a multiple of `frequency` weeks after that of the start. */
const defineWeekly: Define = (schedule, timeZone) => ({
  ...repeating(Frequency.WEEKLY, schedule, timeZone),
  byweekday: (schedule.weekDays ?? []).map((day) => RRule[WEEKDAY_RRULE_MAP[day]]),
});

/** Without a date the day of the start; an empty list of days would mean every day of those months. */
const defineMonthly: Define = (schedule, timeZone) => ({
  ...repeating(Frequency.MONTHLY, schedule, timeZone),
  ...(schedule.dateOfMonth !== undefined && { bymonthday: [schedule.dateOfMonth] }),
});

const DEFINITIONS = new Map<string, Define>([
  [SCHEDULE_REPEAT_TYPES.NONE, defineNone],
  [SCHEDULE_REPEAT_TYPES.HOURLY, defineHourly],
  [SCHEDULE_REPEAT_TYPES.DAILY, defineDaily],
  [SCHEDULE_REPEAT_TYPES.WEEKLY, defineWeekly],
  [SCHEDULE_REPEAT_TYPES.MONTHLY, defineMonthly],
]);

/** Turns a campaign's schedule into a recurrence rule. Every occurrence has its time of day from the start. */
export class CampaignScheduleConverter {
  static readonly getNoneDefinition = defineNone;
  static readonly getHourlyDefinition = defineHourly;
  static readonly getDailyDefinition = defineDaily;
  static readonly getWeeklyDefinition = defineWeekly;
  static readonly getMonthlyDefinition = defineMonthly;

  static convert(schedule: CampaignSchedule, timeZone?: string): RRuleType {
    return new RRule(CampaignScheduleConverter.getDefinitionByType(schedule, timeZone));
  }

  static getDefinitionByType(schedule: CampaignSchedule, timeZone?: string): Definition {
    const define = DEFINITIONS.get(schedule.repeats);
    if (!define) throw new MethodError("No getter available for this RepeatType.");
    return define(schedule, timeZone);
  }
}

const WEEK = keysOf(WEEKDAY_RRULE_MAP);

const HOUR = 3_600_000;
const DAY = 24 * HOUR;
const LENGTHS = new Map<string, number>([
  [SCHEDULE_REPEAT_TYPES.HOURLY, HOUR],
  [SCHEDULE_REPEAT_TYPES.DAILY, DAY],
  [SCHEDULE_REPEAT_TYPES.WEEKLY, 7 * DAY],
]);

/** Within so many steps a schedule has an occurrence if it ever has: leap days come back after 8 years. */
const STEPS = 12;

const monthOf = (date: Date): number => 12 * date.getUTCFullYear() + date.getUTCMonth();

/** The schedule's day that many months after its start; nothing in a month without that day. */
function inMonth({ startDate, dateOfMonth }: CampaignSchedule, months: number): Date | undefined {
  const day = dateOfMonth ?? startDate.getUTCDate();
  const date = new Date(startDate);
  date.setUTCMonth(startDate.getUTCMonth() + months, day);
  return date.getUTCDate() === day ? date : undefined;
}

/** The schedule's days in the week that lies so many weeks after that of the start. A week begins on Monday. */
function inWeek({ startDate, weekDays = [] }: CampaignSchedule, weeks: number): Date[] {
  const monday = startDate.getTime() - ((startDate.getUTCDay() + 6) % 7) * DAY;
  const days: readonly string[] = weekDays;
  return WEEK.map((_, day) => new Date(monday + (7 * weeks + day) * DAY)).filter(
    (time) => days.length === 0 || days.includes(WEEK[time.getUTCDay()] ?? ""),
  );
}

/**
 * The occurrences of the schedule's rule that lie around a date, in their order. The recurrence library walks through
 * all since the start, and on to the end of time when there are none: seconds in which the server does nothing else.
 */
export function occurrencesAround(schedule: CampaignSchedule, date: Date): Date[] {
  const { repeats, startDate, endDate } = schedule;
  const { interval } = CampaignScheduleConverter.getDefinitionByType(schedule);
  if (!interval) return [startDate];
  const length = LENGTHS.get(repeats);
  const near = endDate && endDate < date ? endDate : date;
  const passed = length
    ? (near.getTime() - startDate.getTime()) / length
    : monthOf(near) - monthOf(startDate);
  const first = Math.max(0, Math.floor(passed / interval) - STEPS);
  const timesIn = (step: number): Date | readonly Date[] => {
    if (repeats === SCHEDULE_REPEAT_TYPES.WEEKLY) return inWeek(schedule, step);
    return length ? new Date(startDate.getTime() + step * length) : (inMonth(schedule, step) ?? []);
  };
  return Array.from({ length: 2 * STEPS }, (_, index) => (first + index) * interval)
    .flatMap(timesIn)
    .filter((time) => time >= startDate && (!endDate || time <= endDate));
}
