/*
 * Checks the two orders on which the agenda rests: that of tracks within one time, and that of
 * days when the attendee's clock differs from the event's.
 */
import { openCache } from "imports/startup/client/open-cache";
import "korvessa-collections/collections";
import Community from "korvessa-collections/models/communities/community";
import Meeting from "korvessa-collections/models/meetings/meeting";
import { bandsOf, inOrderOfTracks } from "korvessa-ui/components/meetings/table/bands";
import moment from "korvessa-utilities/common/dates";
import { expect, test, vi } from "vitest";

openCache();

test("the meetings of one time stand in the order of their tracks, else as they came", () => {
  const meetings = [
    { name: "free" },
    { name: "second", tracks: [{ position: 1 }] },
    { name: "first and third", tracks: [{ position: 2 }, { position: 0 }] },
    { name: "second, too", tracks: [{ position: 1 }] },
    { name: "free, too", tracks: [] },
  ];
  // The lowest position counts: "first and third" has min(2, 0) = 0, both seconds have 1, and no
  // tracks give Infinity. Equal places keep the order in which they came.
  const names = ["first and third", "second", "second, too", "free", "free, too"];
  expect(inOrderOfTracks(meetings).map(({ name }) => name)).toEqual(names);
});

test("what has no hour stands first on the event's day, wherever the attendee is", () => {
  // Honolulu is 22 hours behind Auckland in May, so the poster's own moment, midnight of 3 May, is
  // 02:00 on 2 May here.
  vi.spyOn(moment.tz, "guess").mockReturnValue("Pacific/Honolulu");
  const fair = new Community({ _id: "fair", timeZone: "Pacific/Auckland", useAttendeeTimeZone: true });
  const meeting = (_id: string, at: string, hasStartTime = true) =>
    new Meeting(
      { _id, startsAt: moment.tz(at, "Pacific/Auckland").toDate(), hasStartDate: true, hasStartTime },
      { _name: "meetings" },
    );
  const meetings = [
    meeting("poster", "2027-05-03", false),
    meeting("keynote", "2027-05-03 09:00"),
    meeting("dinner", "2027-05-03 23:00"),
  ];
  // The input is reversed for the descending case, as a list sorted that way would arrive.
  const shown = (order?: 1 | -1) =>
    bandsOf(order === -1 ? meetings.toReversed() : meetings, fair, order).map(({ key, bands }) => [
      key,
      ...bands.map(({ time, meetings: [first] }) => `${time?.format("HH:mm") ?? "no time"} ${first?._id}`),
    ]);
  // 09:00 in Auckland is 11:00 the day before in Honolulu, and 23:00 is 01:00 of the same date.
  const [before, after] = [
    ["2027-05-02", "11:00 keynote"],
    ["2027-05-03", "no time poster", "01:00 dinner"],
  ];
  expect(shown()).toEqual([before, after]);
  expect(shown(-1)).toEqual([["2027-05-03", "01:00 dinner", "no time poster"], before]);
});
