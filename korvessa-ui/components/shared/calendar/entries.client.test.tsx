/*
 * Draws the calendar in a page with the store and an opened cache, and reads the texts of its
 * entries, to see that one without times is left out and does not disturb the others.
 */
import { openCache } from "imports/startup/client/open-cache";
import store from "imports/ui/store";
import "korvessa-collections/collections";
import { Calendar } from "korvessa-ui/components/shared/calendar/calendar";
import { openPage } from "korvessa-ui/testing";
import moment from "korvessa-utilities/common/dates";
import { afterAll, expect, test } from "vitest";

openCache();
const { page, draw, close } = openPage(store);
afterAll(close);

test("what has no time yet leaves the calendar as it is", () => {
  const at = (time: string) => moment.tz(`2030-05-01 ${time}`, "Pacific/Auckland");
  const entities = [
    { _id: "later", title: "To be announced" },
    { _id: "talk", title: "Talk", startsAtInTimeZone: at("09:00"), endsAtInTimeZone: at("10:00") },
  ];
  const date = new Date(2030, 4, 1);
  draw(<Calendar entities={entities} view="day" date={date} onView={() => {}} onNavigate={() => {}} />);
  // "To be announced" has neither start nor end, so the calendar filters it out before the library
  // gets its events.
  expect([...page.querySelectorAll(".rbc-event-content")].map((entry) => entry.textContent)).toEqual([
    "Talk",
  ]);
});
