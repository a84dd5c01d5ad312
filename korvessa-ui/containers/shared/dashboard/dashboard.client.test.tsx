/*
 * Checks that the day labels of the visits chart follow the reader's choice of date format. The
 * real chart is replaced by one that prints its categories as JSON, which puts the labels into the
 * page's text.
 */
import { STATISTICS_SHARED_CHARTS } from "korvessa-ui/containers/shared/dashboard/statistic-charts";
import { DateTimeLocaleProviderContext } from "korvessa-ui/contexts/date-time-locale";
import { openPage } from "korvessa-ui/testing";
import { STATISTICS_TYPES } from "korvessa-utilities/constants/statistics";
import { expect, test, vi } from "vitest";

// Vitest lifts this call above the imports, so the statistics module already receives the
// replacement.
vi.mock("korvessa-ui/containers/shared/dashboard/charts", () => ({
  DashboardAreasChart: ({ categories }: Readonly<{ categories: unknown }>) => JSON.stringify(categories),
}));

test.each([
  [true, "05/04/27"],
  [false, "04/05/27"],
])("with isUSDateFormat %s the chart of visits writes 4 May as %s", (isUSDateFormat, day) => {
  const { page, draw, close } = openPage();
  const drawVisits = STATISTICS_SHARED_CHARTS[STATISTICS_TYPES.BOOTH_TOTAL_VISITS_BY_DAY];
  // Midnight at +02:00 is still 22:00 on 3 May in UTC, so a label made without the date's own zone
  // could show the wrong day.
  draw(
    <DateTimeLocaleProviderContext value={{ isUSDateFormat }}>
      {drawVisits?.([{ date: "2027-05-04T00:00:00+02:00", value: 3 }])}
    </DateTimeLocaleProviderContext>,
  );
  expect(page.textContent).toContain(day);
  close();
});
