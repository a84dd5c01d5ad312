import "korvessa-collections/collections";
import { ActiveMeetingsDaysWeek } from "korvessa-ui/components/shared/calendar/agenda/active-days-view";
import { Calendar } from "korvessa-ui/components/shared/calendar/calendar";
import { openPage, settle } from "korvessa-ui/testing";
import { CALENDAR_VIEWS_TYPES } from "korvessa-utilities/constants/agenda";
import { afterEach, beforeEach, expect, test, vi } from "vitest";

beforeEach(() => void vi.useFakeTimers({ now: new Date(2027, 2, 2, 23, 59, 30) }));
afterEach(() => void vi.useRealTimers());

const views = { [CALENDAR_VIEWS_TYPES.ACTIVE_DAYS]: ActiveMeetingsDaysWeek };
const meetingsDays = [{ startsAt: new Date(2027, 2, 2) }, { startsAt: new Date(2027, 2, 3) }];

test("a calendar that stays open over midnight marks the new day", () => {
  const { page, draw, close } = openPage();
  draw(<Calendar views={views} meetingsDays={meetingsDays} />);
  const today = (): string | null | undefined => page.querySelector(".rbc-header.rbc-today")?.textContent;
  expect(today()).toContain("2");
  settle(() => vi.advanceTimersByTime(60_000));
  expect(today()).toContain("3");
  close();
});
