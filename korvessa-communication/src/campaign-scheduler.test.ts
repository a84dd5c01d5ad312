/*
 * These tests hold the campaign scheduler to its times from several sides. Schedules are walked
 * forward and compared with dates written out by hand, then others are compared with the
 * recurrence rule that the converter builds for them. The last test sets the clock, runs the
 * worker pass by pass over two days and counts the jobs that each campaign has gathered.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { testEvent } from "korvessa-collections/collections/meetings/testing/event";
import createUserCampaign from "korvessa-communication/utilities/create-user-campaign";
import { CampaignScheduler } from "korvessa-communication/src/campaign-scheduler";
import {
  type CampaignSchedule,
  CampaignScheduleConverter,
} from "korvessa-communication/src/campaign-schedule-converter";
import moment from "korvessa-utilities/common/dates";
import { randomId } from "korvessa-platform/random";
import { afterEach, beforeEach, expect, test, vi } from "vitest";

// A Monday
const START = new Date("2030-04-01T09:00:00Z");

// Just `Date` is faked, so real timers still run while `vi.setSystemTime` decides what the
// scheduler takes for now.
beforeEach(() => void vi.useFakeTimers({ toFake: ["Date"] }));
afterEach(() => void vi.useRealTimers());

/**
 * Walks along a schedule by giving each time found back as the next date. That moves on because
 * the scheduler looks strictly after the date; it ends after `count` times, or earlier when the
 * schedule has no further one.
 */
const occurrences = (schedule: Partial<CampaignSchedule>, from: string, count: number): string[] => {
  const found: string[] = [];
  for (let date = moment.utc(from); found.length < count;) {
    const next = CampaignScheduler.getNextDateFromSchedule(
      { repeats: "None", startDate: START, ...schedule },
      date,
    );
    if (!next) break;
    found.push(next.utc().format("MMM D HH:mm"));
    date = next;
  }
  return found;
};

test.each<[string, Partial<CampaignSchedule>, string, string[]]>([
  ["once", { repeats: "None" }, "2030-03-01", ["Apr 1 09:00"]],
  [
    "every other hour",
    { repeats: "Hourly", frequency: 2 },
    "2032-04-01T00:30Z",
    ["Apr 1 01:00", "Apr 1 03:00"],
  ],
  [
    "daily until its end",
    { repeats: "Daily", frequency: 1, endDate: new Date("2030-04-03T08:00Z") },
    "2030-04-01T09:00Z",
    ["Apr 2 09:00"],
  ],
  [
    "on weekdays, years later",
    { repeats: "Weekly", frequency: 1, weekDays: ["Friday", "Monday"] },
    "2034-04-01",
    ["Apr 3 09:00", "Apr 7 09:00"],
  ],
  [
    "on Monday and Tuesday of every second week",
    { repeats: "Weekly", frequency: 2, weekDays: ["Monday", "Tuesday"] },
    "2030-04-01",
    ["Apr 1 09:00", "Apr 2 09:00", "Apr 15 09:00"],
  ],
  [
    "every seventh week",
    { repeats: "Weekly", frequency: 7, weekDays: ["Tuesday"] },
    "2030-04-01",
    ["Apr 2 09:00", "May 21 09:00"],
  ],
  [
    "on the 31st, where there is one",
    { repeats: "Monthly", frequency: 1, dateOfMonth: 31 },
    "2033-01-31T12:00Z",
    ["Mar 31 09:00", "May 31 09:00"],
  ],
  [
    "every 0 days, which nobody can do",
    { repeats: "Daily", frequency: 0 },
    "2030-04-01T10:00Z",
    ["Apr 2 09:00"],
  ],
])("a campaign is sent %s", (_title, schedule, from, expected) => {
  // With an end date one time more is asked for than is expected, so the walk has to run into the
  // end. The daily case asks for 2 and gets only Apr 2 09:00, since Apr 3 09:00 lies after the end
  // at 08:00.
  expect(occurrences(schedule, from, Math.max(expected.length, 1) + (schedule.endDate ? 1 : 0))).toEqual(
    expected,
  );
});

// The rows have no titles, so `%#` puts their index into the test's name.
test.each<Partial<CampaignSchedule>>([
  { repeats: "Hourly", frequency: 5 },
  { repeats: "Daily", frequency: 3, endDate: new Date("2030-06-01") },
  { repeats: "Weekly", frequency: 3, weekDays: ["Wednesday", "Sunday"] },
  { repeats: "Weekly", frequency: 1 },
  { repeats: "Monthly", frequency: 2, dateOfMonth: 30 },
  { repeats: "Monthly" },
])("%# the scheduler finds the times of the schedule's recurrence rule", (given) => {
  const schedule: CampaignSchedule = { repeats: "None", startDate: START, ...given };
  const rule = CampaignScheduleConverter.convert(schedule);
  // The dates run from the day before the start, where no previous time exists, to day 295. Day 36
  // is itself a time of the rule for every third day, so both neighbours must leave it out: days
  // 33 and 39. From day 73 on, that schedule has ended and has no next time.
  for (let day = -1; day < 300; day += 37) {
    const date = moment(START).add(day, "days");
    const found = [
      CampaignScheduler.getPrevDateFromSchedule(schedule, date),
      CampaignScheduler.getNextDateFromSchedule(schedule, date),
    ];
    const expected = [rule.before(date.toDate()), rule.after(date.toDate())];
    expect(found.map((time) => time?.toDate() ?? null)).toEqual(expected);
  }
});

test("a schedule that repeats in no known way is refused", () => {
  expect(() => CampaignScheduleConverter.convert({ repeats: "Yearly", startDate: START })).toThrow(
    "No getter available for this RepeatType.",
  );
});

test("a queued campaign gets one job, a scheduled one at each of its times, until none is left", () => {
  const { communityId } = testEvent();
  const jobs = getCollection("jobs");
  const campaigns = getCollection("communication-campaigns");
  const campaignTemplateId = campaigns.insert({
    communityId,
    name: "News",
    status: "template",
    modalities: ["email"],
    contentLayoutId: randomId(),
  });
  const send = (schedule?: CampaignSchedule) =>
    createUserCampaign({ communityId, campaignTemplateId, audienceList: [], schedule }) ?? "";
  // Completed jobs count too, so the number grows by one with each sending.
  const jobsOf = (id: string) => jobs.find({ "data.campaignId": id }).count();
  const at = (time: Date | string) => {
    vi.setSystemTime(new Date(time));
    CampaignScheduler.worker();
  };
  /** As the job does when it has sent a campaign. */
  const carryOut = (id: string) => {
    // Without this date the next pass would take the campaign for one never sent, and create
    // another job for the same time.
    campaigns.update(id, { $set: { lastRanAt: new Date() } });
    jobs.update({ "data.campaignId": id }, { $set: { status: "completed" } }, { multi: true });
  };

  vi.setSystemTime(new Date("2030-04-01T08:00Z"));
  const now = send();
  const once = send({ repeats: "None", startDate: START });
  const daily = send({
    repeats: "Daily",
    frequency: 1,
    startDate: START,
    endDate: new Date("2030-04-02T12:00Z"),
  });
  const counts = () => [now, once, daily].map(jobsOf);
  at("2030-04-01T08:00Z");
  at("2030-04-01T08:01Z");
  // The second pass adds nothing, as the first job is still incomplete. The other two start at
  // 09:00.
  expect(counts()).toEqual([1, 0, 0]);
  at("2030-04-01T09:01Z");
  at("2030-04-01T09:02Z");
  expect(counts()).toEqual([1, 1, 1]);
  [once, daily].forEach(carryOut);
  at("2030-04-01T09:03Z");
  expect(counts()).toEqual([1, 1, 1]);
  // Both were sent at 09:02, after their time of 09:00, so neither is due. The single one has no
  // later time and is completed; the daily one still has Apr 2 09:00 before it.
  expect([once, daily].map((id) => campaigns.findOne(id)?.status)).toEqual(["completed", "queued"]);
  at("2030-04-02T09:01Z");
  expect(counts()).toEqual([1, 1, 2]);
  carryOut(daily);
  at("2030-04-02T09:02Z");
  // The next daily time would be Apr 3 09:00, past the end on Apr 2 at 12:00.
  expect(campaigns.findOne(daily)?.status).toBe("completed");
  // The campaign exists, but under another community, which counts as not found.
  expect(() => CampaignScheduler.createExecutionJob(randomId(), now)).toThrow(
    "no such campaign in this event",
  );
});
