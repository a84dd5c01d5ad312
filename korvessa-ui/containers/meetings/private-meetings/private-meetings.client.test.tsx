/*
 * Checks the data behind private meetings: the hours that a calendar shows, the props that the
 * composers bring, and the way from form values to a document. One visit as a member is shared by
 * the whole run. Composers go through show, which returns a function that gives the props of the
 * moment, and lookups that settle later are polled with vi.waitFor. The collections are imported
 * for their effect alone, since getCollection takes them from a registry.
 */
import "korvessa-collections/collections/communities/communities";
import "korvessa-collections/collections/meetings/meetings";
import "korvessa-collections/collections/meetings/memberships/memberships";
import { getCollection } from "korvessa-platform/collection/registry";
import { initialValues } from "korvessa-ui/components/meetings/private-meetings/for-attendees";
import { toFormStart } from "korvessa-ui/components/meetings/private-meetings/helpers";
import { calendarData, getMinAndMaxTimes } from "korvessa-ui/containers/meetings/private-meetings/calendar";
import { detailsData } from "korvessa-ui/containers/meetings/private-meetings/details";
import { toDocument } from "korvessa-ui/containers/meetings/private-meetings/to-document";
import { timePickerData } from "korvessa-ui/containers/meetings/private-meetings/time-picker";
import { visitAsMember } from "korvessa-ui/containers/testing/member";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import moment from "korvessa-utilities/common/dates";
import { expect, test, vi } from "vitest";

const { id, show, communityId } = await visitAsMember();

/**
 * An end that sorts before its start falls on the next day: "02:00" is less than "20:00" as text,
 * so that stretch ends on 2 May. This holds only while hours are written with two digits.
 */
const stretch = (from: string, to: string, duration: number) => ({
  startsAtInTimeZone: moment(`2030-05-01T${from}`),
  endsAtInTimeZone: moment(`2030-05-0${to < from ? 2 : 1}T${to}`),
  duration,
});

// The 90 minutes of one set are added to the latest end of them all, so 18:00 becomes 19:30. From
// 23:00 the hour is capped at 23 and only the odd 30 minutes remain, hence 23:30. A set that runs
// past midnight opens the range from 0 to 23, but its own 90 minutes are passed over, so the 45 of
// the other set give 23:45.
test.each([
  ["the last slot is seen whole", [stretch("09:30", "17:45", 30)], "09:00", "17:30"],
  [
    "the longest slot counts",
    [stretch("09:00", "12:00", 15), stretch("13:00", "18:00", 90)],
    "09:00",
    "19:30",
  ],
  ["a day ends at midnight", [stretch("22:00", "23:00", 90)], "22:00", "23:30"],
  [
    "a night needs the whole day",
    [stretch("20:00", "02:00", 90), stretch("09:00", "12:00", 45)],
    "00:00",
    "23:45",
  ],
  ["there are no slots", [], "00:00", "00:00"],
])("%s", (_, sets, min, max) => {
  expect(getMinAndMaxTimes(sets).map((time) => moment(time).format("HH:mm"))).toEqual([min, max]);
});

test("a calendar shows the meetings of both sides", async () => {
  const sets = [stretch("09:00", "17:00", 30)];
  const last = show(calendarData, { recipientsIds: [id("person C")], allTimeSlotSets: sets });
  const brought = { meetings: expect.arrayContaining(["dinner"]), recipientMeetings: ["talk"] };
  await vi.waitFor(() => expect(last()).toMatchObject(brought));
  expect(last()).not.toHaveProperty("allTimeSlotSets");
});

test("at a booth it shows when all staff is busy", async () => {
  // The empty list of meetings has to come out empty, which shows that the calendar's own lookup
  // is skipped at a booth.
  const organizationProfile = { organizationId: id("Acme"), communityId, getFullName: () => "Acme" };
  const last = show(calendarData, { organizationProfile, meetings: [] });
  await vi.waitFor(() =>
    expect(last()).toMatchObject({
      meetings: [],
      // At these hours it stands in the calendar, and takes the free times away.
      allStaffBusyEvents: [{ startsAtInTimeZone: expect.anything(), endsAtInTimeZone: expect.anything() }],
    }),
  );
});

test("whoever picks a time goes from day to day", () => {
  // The two directions answer differently on purpose: with equal answers, flags that were swapped
  // would go unnoticed.
  const days = adds("days", () => ({ changeDay: vi.fn(), hasMore: (step: number) => step > 0 }));
  // The exact comparison below also shows that changeDay and hasMore are not handed on to the
  // picker.
  const last = show(compose(days, timePickerData), { timeSlots: [] });
  expect(last()).toEqual({
    hasMoreBackward: false,
    hasMoreForward: true,
    onGoBackward: expect.any(Function),
    onGoForward: expect.any(Function),
    timeSlots: [],
  });
});

test("a private meeting has the fields that its members may fill in", async () => {
  const last = show(detailsData, {});
  await vi.waitFor(() => expect(last()).toMatchObject({ attributes: ["topic"], attributeWidgetConfigs: [] }));
});

test("a new meeting begins with whom the address names, else with all at the booth, and takes the usual time", () => {
  // The shorter duration stands second, so taking the first set would fail.
  const timeSlotSets = [{ duration: 30 }, { duration: 20 }];
  const staffIds = ["tomas", "nora"];
  expect(initialValues({ timeSlotSets, staffIds })).toEqual({ recipientsIds: staffIds, duration: 20 });
  expect(initialValues({ timeSlotSets, staffIds, recipientId: "nora" })).toMatchObject({
    recipientsIds: ["nora"],
  });
});

test("two who change a meeting in the same moment take nothing back from each other", () => {
  const meetings = getCollection("meetings");
  const startsAt = new Date("2030-05-01T10:00:00Z");
  const stored = { _id: "lunch", communityId, name: "Lunch", duration: 30, startsAt, labelsIds: ["food"] };
  meetings.table.insert(stored);
  const meeting = meetings.findOne("lunch");
  // These are the values with which the form opens, so sending them unchanged has to give an empty
  // document.
  const shown = initialValues({ meeting });
  const send = (changes: object) =>
    toDocument({ ...shown, ...changes }, { community: { timeZone: "UTC" }, meeting });
  expect(send({})).toEqual({});
  expect(send({ name: "Dinner" })).toEqual({ name: "Dinner" });
  // A changed start travels as date, time and time zone together.
  expect(send({ _startsAt: toFormStart("2030-05-01T19:00:00Z") })).toEqual({
    _startsAt: { date: "2030-05-01", time: "07:00 PM" },
    _timeZone: "UTC",
  });
  // An emptied list has to be sent as [], for leaving it out would keep the stored "food".
  expect(send({ otherLabelsIds: [], recipientsIds: ["guest"] })).toEqual({
    labelsIds: [],
    recipientsIds: ["guest"],
  });
});
