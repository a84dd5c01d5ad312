/*
 * Draws calendars under a fake clock to check how they mark the present: once while midnight
 * passes, and once for the chosen day of a private meeting. The clock is set before each drawing,
 * because the calendar reads the time as it is drawn and starts its interval then.
 */
import { openCache } from "imports/startup/client/open-cache";
import "korvessa-collections/collections";
import { getCollection } from "korvessa-platform/collection/registry";
import { ActiveMeetingsDaysWeek } from "korvessa-ui/components/shared/calendar/agenda/active-days-view";
import { Calendar } from "korvessa-ui/components/shared/calendar/calendar";
import { PrivateMeetingCalendar } from "korvessa-ui/components/meetings/private-meetings/calendar";
import { openPage, settle } from "korvessa-ui/testing";
import { CALENDAR_VIEWS_TYPES } from "korvessa-utilities/constants/agenda";
import { afterEach, beforeEach, expect, test, vi } from "vitest";

beforeEach(() => void vi.useFakeTimers({ now: new Date(2027, 2, 2, 23, 59, 30) }));
afterEach(() => void vi.useRealTimers());

/**
 * The calendar opens on the active days when no view is named, so their component must be among
 * the views.
 */
const views = { [CALENDAR_VIEWS_TYPES.ACTIVE_DAYS]: ActiveMeetingsDaysWeek };
const meetingsDays = [{ startsAt: new Date(2027, 2, 2) }, { startsAt: new Date(2027, 2, 3) }];

test("a calendar that stays open over midnight marks the new day", () => {
  const { page, draw, close } = openPage();
  draw(<Calendar views={views} meetingsDays={meetingsDays} />);
  const today = (): string | null | undefined => page.querySelector(".rbc-header.rbc-today")?.textContent;
  expect(today()).toContain("2");
  // One minute is the calendar's own interval: from 23:59:30 it leads to 00:00:30 on the 3rd, and
  // the calendar is drawn anew for that day.
  settle(() => vi.advanceTimersByTime(60_000));
  expect(today()).toContain("3");
  close();
});

test.each([
  ["has the line of the present when it is today", 2, 1],
  ["has none on another day", 3, 0],
])("the day that is chosen for a private meeting %s", (_, day, lines) => {
  openCache();
  const at = (date: number, hour: number): Date => new Date(Date.UTC(2027, 2, date, hour));
  // Noon on the 2nd lies between the shown hours, 9 to 17, so the line of the present has a place
  // on that day.
  vi.setSystemTime(at(2, 12));
  getCollection("communities").table.insert({ _id: "fair", timeZone: "UTC" });
  const privateMeetingsDays = [2, 3].map((date) => ({
    startsAt: at(date, 9),
    endsAt: at(date, 17),
    count: 1,
  }));
  getCollection("meetings-calendars").table.insert({ _id: "days", communityId: "fair", privateMeetingsDays });
  const community = getCollection("communities").findOne("fair") ?? expect.fail();
  const { page, draw, close } = openPage();
  draw(
    <PrivateMeetingCalendar
      community={community}
      calendar={getCollection("meetings-calendars").findOne("days")}
      selectedDay={community.getDateTimeInTimeZone(at(day, 9))}
      minTime={new Date(2027, 0, 1, 9)}
      maxTime={new Date(2027, 0, 1, 17)}
    />,
  );
  expect(page.querySelector(".rbc-header.rbc-today")?.textContent).toContain(String(day));
  // The chosen day has the mark of today in both cases, even the 3rd while the clock stands on the
  // 2nd. Only the number of lines tells whether it is really the present day.
  expect(page.querySelectorAll(".rbc-current-time-indicator")).toHaveLength(lines);
  close();
});
