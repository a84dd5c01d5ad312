/*
 * Checks what a meeting becomes on its way into a personal calendar: the text and place of the
 * event, the Outlook address and the downloaded file. The cases start from one complete meeting
 * and override only the fields in question.
 */
import { expect, test } from "vitest";
import { outlookAtWork, toCalendarEvent, toFile } from "korvessa-ui/components/meetings/add-to-calendar";
import moment from "korvessa-utilities/common/dates";

const URL = "https://harbour.example/meetings/1";
const talk = {
  _id: "cranes",
  name: "Cranes",
  startsAt: new Date("2026-05-04T09:00:00Z"),
  endsAtInTimeZone: moment("2026-05-04T10:00:00Z"),
  getDetailsPageUrl: () => URL,
  isVirtual: () => false,
  locationName: () => "Boathouse",
};

test("a calendar gets the session's text and the way to its page, and no more than it takes", () => {
  const { description } = toCalendarEvent({ ...talk, description: "<p>Old <b>iron</b></p>" });
  expect(description).toMatch(/^Old iron\s+Join Event:\s+https:\/\/harbour\.example\/meetings\/1$/);
  // 500 times five characters make 2500, well over the limit, so the cut text must measure exactly
  // 1024 with its ellipsis.
  const long = toCalendarEvent({ ...talk, description: `<p>${"iron ".repeat(500)}</p>` });
  expect(long.description).toHaveLength(1024);
  // Each emoji takes two UTF-16 units, so a cut after 1023 would split one. Long lines are folded
  // in the file, and have to be joined again before the search.
  const cheerful = toFile({ ...talk, name: "Cranes, hooks", description: "🎉".repeat(600) });
  expect(cheerful.replaceAll("\r\n ", "")).toContain("🎉…");
  expect(cheerful).toContain(String.raw`SUMMARY:Cranes\, hooks`);
});

test.each([
  ["a room", {}, "Boathouse"],
  ["the page of what takes place there", { isVirtual: () => true }, URL],
  ["the page where there is no room", { locationName: () => "" }, URL],
])("the place is %s", (_, more, location) => {
  expect(toCalendarEvent({ ...talk, ...more }).location).toBe(location);
});

test("members are sent to the calendar that they have at work", () => {
  // The constant URL above hides the global class, hence globalThis. The title contains "live" to
  // show that only the host is changed.
  const link = new globalThis.URL(outlookAtWork(toCalendarEvent({ ...talk, name: "Go live" })));
  expect([link.host, link.searchParams.get("subject")]).toEqual(["outlook.office.com", "Go live"]);
});

test("the file of a session that was moved replaces what the calendar has of it", () => {
  const uidIn = (event: typeof talk): string | undefined => /^UID:.*$/m.exec(toFile(event))?.[0].trim();
  expect([uidIn(talk), uidIn({ ...talk, startsAt: new Date("2026-05-05T09:00:00Z") })]).toEqual([
    "UID:cranes",
    "UID:cranes",
  ]);
});
