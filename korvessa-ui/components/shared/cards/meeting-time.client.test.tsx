import { openCache } from "imports/startup/client/open-cache";
import store from "imports/ui/store";
import "korvessa-collections/collections";
import Meeting from "korvessa-collections/models/meetings/meeting";
import { MeetingTime } from "korvessa-ui/components/shared/cards/meeting-time";
import { openPage } from "korvessa-ui/testing";
import moment from "korvessa-utilities/common/dates";
import { afterAll, expect, test } from "vitest";

openCache();
const { page, draw, close } = openPage(store);
afterAll(close);

const at = (time: string) => moment.tz(`2027-04-${time}`, "Pacific/Auckland");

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
