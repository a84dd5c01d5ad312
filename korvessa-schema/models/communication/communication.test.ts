/*
 * Checks the campaign and campaign run schemas without a store, by cleaning documents, collecting
 * refusals and asking which fields a reader may see. The cases start from one small valid campaign
 * and change only what they are about.
 */
import { readableFields } from "korvessa-platform/schema/readers";
import { refusalOf } from "korvessa-platform/schema/testing";
import { expect, test } from "vitest";
import campaignSchema from "./campaign/campaign";
import campaignRunSchema from "./campaign-run/campaign-run";

const ID = "aaaaaaaaaaaaaaaaa";
const campaign = {
  name: "Welcome",
  modalities: ["email"],
  contentLayoutId: ID,
  status: "draft",
  communityId: ID,
};

test("a schedule's times are read in their zones, and only the instants are stored", () => {
  // 09:30 in New York is UTC-5 in January, hence 14:30Z. The end has no time and counts as
  // midnight in Berlin, UTC+1, hence 23:00Z on the day before. The underscored fields are virtual
  // and vanish from the result.
  const schedule = {
    repeats: "Daily",
    _startDate: { date: "2024-01-15", time: "09:30 AM" },
    _startDateTimeZone: "America/New_York",
    _endDate: { date: "2024-02-01" },
    _endDateTimeZone: "Europe/Berlin",
  };
  expect(campaignSchema.clean({ ...campaign, schedule }, { write: "insert" })).toEqual({
    ...campaign,
    isSystem: false,
    everyone: false,
    schedule: {
      repeats: "Daily",
      startDate: new Date("2024-01-15T14:30:00Z"),
      endDate: new Date("2024-01-31T23:00:00Z"),
    },
  });
});

test.each([
  [{}, ""],
  [{ modalities: [] }, "modalities: minCount"],
  [{ modalities: ["email", "push", "email", "push", "email"] }, "modalities: maxCount"],
  [{ modalities: ["fax"] }, "modalities.0: notAllowed"],
  [
    { modalities: null, contentLayoutId: null, status: null },
    "modalities: required, contentLayoutId: required, status: required",
  ],
  [
    { schedule: { repeats: "Weekly", weekDays: ["Sunday", "monday"], startDate: new Date() } },
    "schedule.weekDays.1: notAllowed",
  ],
  [{ schedule: { repeats: "None" } }, "schedule.startDate: required"],
])(
  "%# a campaign has one to four channels, a layout, a status and a schedule that can be kept",
  (given, refusal) => {
    // The spread replaces whole fields of the valid campaign, so a refusal can only come from the
    // row. Null counts as missing, and "monday" fails by its small letter alone.
    expect(refusalOf(campaignSchema, { ...campaign, ...given })).toBe(refusal);
  },
);

test("a new run counts from nothing", () => {
  const run = { campaignId: ID, communityId: ID };
  expect(campaignRunSchema.clean(run, { write: "insert" })).toEqual({
    ...run,
    total: 0,
    sent: 0,
    delivered: 0,
  });
});

test("nobody reads the sign-in links of a campaign's recipients, and these not who else is one", () => {
  // Zero excludes a field. Administrators lack `userData` and nothing else, so the match is exact;
  // owners lack further fields too, such as `filterId`, so theirs is partial.
  expect(readableFields(campaignSchema, "administrators")).toEqual({ userData: 0 });
  expect(readableFields(campaignSchema, "owner")).toMatchObject({ userData: 0, audienceList: 0 });
});
