/*
 * Checks the time line and the presence note of a meeting card against a fixed place, Auckland in
 * April 2027. The first tests set start and end on the record directly and compare the text drawn.
 * The last ones let the model work from `startsAt` and `duration` while the clock is held still,
 * and real time comes back after each test.
 */
import { openCache } from "imports/startup/client/open-cache";
import store from "imports/ui/store";
import "korvessa-collections/collections";
import Community from "korvessa-collections/models/communities/community";
import Meeting from "korvessa-collections/models/meetings/meeting";
import { MeetingTime, usePresence } from "korvessa-ui/components/shared/cards/meeting-time";
import { CommunityContext } from "korvessa-ui/contexts/community";
import { openPage } from "korvessa-ui/testing";
import moment from "korvessa-utilities/common/dates";
import { afterAll, afterEach, expect, test, vi } from "vitest";

openCache();
const { page, draw, close } = openPage(store);
afterAll(close);
afterEach(() => void vi.useRealTimers());

/**
 * Takes day and time in one string: "03 23:30" becomes 23:30 on April 3 in Auckland.
 */
const at = (time: string) => moment.tz(`2027-04-${time}`, "Pacific/Auckland");

// The first two last less than 24 hours, so the end goes without a day although the date changes.
// The third passes that limit and names it.
test.each([
  ["through midnight", "03 23:30", "04 01:30", "11:30 PM – 1:30 AM"],
  ["until midnight", "03 23:00", "04 00:00", "11:00 PM – 12:00 AM"],
  ["for days", "03 09:00", "05 17:00", "9:00 AM – Mon, Apr 5 · 5:00 PM"],
])("a card says when a session that lasts %s is over", (_, start, end, text) => {
  const meeting = Object.assign(new Meeting({ _id: "session" }, { _name: "meetings" }), {
    startsAtInTimeZone: at(start),
    endsAtInTimeZone: at(end),
  });
  draw(<MeetingTime meeting={meeting} showDay={false} />);
  expect(page.textContent).toBe(text);
});

test("a card that stands alone names the zone of its time once, for readers elsewhere", () => {
  const community = new Community({ _id: "fair", timeZone: "Pacific/Auckland" });
  const meeting = Object.assign(new Meeting({ _id: "session" }, { _name: "meetings" }), {
    startsAtInTimeZone: at("03 11:00"),
    endsAtInTimeZone: at("03 12:00"),
  });
  const read = (showDay: boolean) => {
    draw(
      <CommunityContext value={{ community }}>
        <MeetingTime meeting={meeting} showDay={showDay} />
      </CommunityContext>,
    );
    return page.textContent;
  };
  // The zone follows the end only, and goes away together with the day.
  expect(read(true)).toBe("Sat, Apr 3 · 11:00 AM – 12:00 PM NZDT");
  expect(read(false)).toBe("11:00 AM – 12:00 PM");
});

/**
 * A hook needs a component to run in; the word stands for undefined, so that the text can be
 * compared.
 */
const Presence = ({ meeting }: Readonly<{ meeting: Meeting }>) => usePresence(meeting) ?? "nothing";

// The start counts as within a plain session and the end does not. A live meeting is open at 10:50
// but not at 10:49, and still at 12:00 but no longer at 12:15.
test.each([
  ["10:49", "nothing", "nothing"],
  ["10:50", "nothing", "Starting soon"],
  ["11:00", "Happening now", "Happening now"],
  ["12:00", "nothing", "Happening now"],
  ["12:15", "nothing", "nothing"],
])("at %s a card says %s of a session from 11 to 12, and %s of a live meeting", (time, plain, live) => {
  // Timers stay real, so whatever drawing waits for can still run.
  vi.useFakeTimers({ toFake: ["Date"] });
  vi.setSystemTime(at(`03 ${time}`).toDate());
  const session = { startsAt: at("03 11:00").toDate(), duration: 60, hasStartDate: true, hasStartTime: true };
  const say = (enabledForZEMLO: boolean) => {
    draw(
      <Presence meeting={new Meeting({ _id: time, ...session, enabledForZEMLO }, { _name: "meetings" })} />,
    );
    return page.textContent;
  };
  expect([say(false), say(true)]).toEqual([plain, live]);
});
