/*
 * Checks how the interface comes by its words and dates. Plain calls cover the choice between
 * terms and the options of the formatter; the two hooks are drawn inside a small component, and
 * the text of the page is compared. The date cases write the same instant, so their texts differ
 * by settings and zone alone.
 */
import Community from "korvessa-collections/models/communities/community";
import { CommunityContext } from "korvessa-ui/contexts/community";
import { DateTimeLocaleProvider, DateTimeLocaleProviderContext } from "korvessa-ui/contexts/date-time-locale";
import { toMessages } from "korvessa-ui/i18n/custom-intl-provider";
import { createDateTimeFormatter } from "korvessa-ui/i18n/date-formatter";
import { useDateTimeFormatter } from "korvessa-ui/i18n/use-date-time-formatter";
import { useFullDateFormatter } from "korvessa-ui/i18n/use-full-date-formatter";
import { openPage } from "korvessa-ui/testing";
import { SHORT_TIME } from "korvessa-utilities/common/date-time/time-format";
import moment from "korvessa-utilities/common/dates";
import translate from "korvessa-utilities/i18n";
import { expect, test } from "vitest";

test("the community's own words go before those for everybody", () => {
  // Gives the pair of records for one key, everybody's first. A word left out leaves its field
  // out, while an empty one is kept.
  const words = (key: string, term?: string, customTerm?: string) => [
    { key, ...(term !== undefined && { term }) },
    { key, communityId: "c1", ...(customTerm !== undefined && { customTerm }) },
  ];
  // The first pair for a key wins, so "Later" is not used. The empty word for sessions gives way
  // to everybody's, and a key with no word at all gets no text.
  expect(
    toMessages([
      ...words("attendees", "Attendees", "Guests"),
      ...words("attendees", "Later", "Later"),
      ...words("sessions", "Sessions", ""),
      ...words("rooms", undefined, "Halls"),
      ...words("none"),
    ]),
  ).toEqual({ attendees: "Guests", sessions: "Sessions", rooms: "Halls" });
  expect(translate("widgetTypes.lists.name")).toBe("Lists");
});

const DATE = "2026-03-07T14:05:00Z";

test.each([
  [{}, { showDate: true, showTime: true }, "2:05 PM - March 7"],
  [{ isUSDateFormat: false }, { showDate: true, showTime: true, isTimeFirst: false }, "7 March - 2:05 PM"],
  [{ hideMinutes: true }, { showTime: true }, "2 PM"],
  [
    { timeZone: "Asia/Tokyo" },
    { showTime: true, showDate: true, timeFormat: "HH:mm zz" },
    "23:05 JST - March 7",
  ],
  [{ timeZone: "Asia/Tokyo" }, { showTime: true, showTimeZone: false, timeFormat: "HH:mm zz" }, "14:05 "],
])("with %o and %o a date reads %j", (formatter, options, text) => {
  // Moments made here then read as UTC whatever the machine's zone: 14:05 is 2:05 PM, and 23:05
  // with the nine hours of Tokyo added. With showTimeZone false the hours are not moved, and the
  // space before the dropped zone stays.
  moment.tz.setDefault("UTC");
  expect(createDateTimeFormatter(formatter)(moment(DATE), options)).toBe(text);
  moment.tz.setDefault();
});

test("a formatter refuses to show nothing, and half a pattern", () => {
  const format = createDateTimeFormatter();
  expect(() => format(moment(DATE))).toThrow("You have to show at least date or time!");
  // usFormat alone is refused even though the formatter writes the US way by default.
  expect(() => format(moment(DATE), { showDate: true, dateFormat: { usFormat: "M" } })).toThrow(
    "Wrong date format",
  );
});

test.each([
  [null, "2 pm"],
  [{ timeFormat: "h:mm A zz" }, "2 pm"],
  [{ timeFormat: "HH:mm" }, "14:05"],
] as const)("the clock of %o reads %j", (locale, text) => {
  const Clock = () => (
    <>{useDateTimeFormatter({ customTimeFormat: SHORT_TIME })(moment.utc(DATE), { showTime: true })}</>
  );
  const { page, draw, close } = openPage();
  draw(
    <DateTimeLocaleProviderContext value={locale}>
      <Clock />
    </DateTimeLocaleProviderContext>,
  );
  expect(page.textContent).toBe(text);
  close();
});

const HERE = moment.tz.guess();
/**
 * In minutes from UTC at DATE itself, as summer time can change it: 540 for Tokyo, -180 for Sao
 * Paulo.
 */
const hoursIn = (timeZone: string) => moment.tz(DATE, timeZone).utcOffset();

const ELSEWHERE = [
  ["Asia/Tokyo", {}, "Saturday, March 7, 2026 11:05 PM JST"],
  ["Asia/Tokyo", { timeFormat: "h:mm A zz" }, "Saturday, March 7, 2026 11:05 PM JST"],
  [
    "America/Sao_Paulo",
    { isUSDateFormat: false, timeFormat: "HH:mm" },
    "Saturday, 7 March, 2026 11:05 GMT-03",
  ],
] as const;

// Some machines have the hours of one of these places.
test.each([
  ...ELSEWHERE.filter(([timeZone]) => hoursIn(timeZone) !== hoursIn(HERE)),
  [HERE, {}, moment.tz(DATE, HERE).format("dddd, MMMM D, YYYY h:mm A")] as const,
])("an instant at an event in %s with %o reads %j elsewhere", (timeZone, settings, text) => {
  // A plain Date brings no zone, so the hook asks the community for the event's time; a moment
  // would be taken as it is.
  const Written = () => <>{useFullDateFormatter()(new Date(DATE))}</>;
  const community = new Community({ _id: "fair", timeZone, ...settings });
  const { page, draw, close } = openPage();
  draw(
    <CommunityContext value={{ community }}>
      <DateTimeLocaleProvider>
        <Written />
      </DateTimeLocaleProvider>
    </CommunityContext>,
  );
  expect(page.textContent).toBe(text);
  close();
});
