/*
 * Checks the table of figures and the refusal of wrong definitions, the text for durations, and
 * the empty state once it is drawn.
 */
import { expect, test, vi } from "vitest";
import { createStatistic } from "korvessa-utilities/korvessa-statistics/statistic-factory";
import { Statistics } from "korvessa-utilities/korvessa-statistics/statistics";
import { durationTransformer, StatisticsEmptyState } from "korvessa-utilities/korvessa-statistics/utils";
import { valuesOf } from "korvessa-utilities/constants/table";
import { Suspense } from "korvessa-vendor/react";
import { createRoot } from "korvessa-vendor/react-dom/client";

test("a browser has the definitions of all figures; a wrong one is refused", () => {
  for (const [type, statistic] of Object.entries(Statistics)) expect(statistic.type).toBe(type);
  const [definition] = valuesOf(Statistics);
  // Each change spoils one field of an existing definition; the missing functions are refused
  // before the schema is consulted.
  const wrong = [{ group: "NOBODY" }, { title: undefined }, { query: undefined }, { computeData: undefined }];
  for (const fields of wrong)
    expect(() => Reflect.apply(createStatistic, undefined, [{ ...definition, ...fields }])).toThrow();
});

// 0 comes back as a number, because the function stops at a falsy value. 59 becomes `00:00:59` and
// loses its first `00:`.
test.each([
  [0, 0],
  [59, "00:59"],
  [75, "01:15"],
  [3600, "01:00:00"],
  [3725, "01:02:05"],
])("%i seconds are %s", (seconds, text) => expect(durationTransformer(seconds)).toBe(text));

test("a dashboard without figures says when they come", async () => {
  const place = document.body.appendChild(document.createElement("div"));
  createRoot(place).render(<Suspense>{StatisticsEmptyState}</Suspense>);
  // The component is loaded lazily, so its text has to be waited for; title and text join without
  // a space.
  await vi.waitFor(() =>
    expect(place.textContent).toBe("No data yetUsage statistics will begin when you launch"),
  );
  expect(place.querySelector(".emptyState.m-transparent.m-full-height .fa-chart-bar")).not.toBeNull();
});
