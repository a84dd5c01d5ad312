/*
 * Checks how meetings, calendars and memberships behave in the browser, on tables that are filled
 * anew for each test. Most tests insert straight into a collection's table and then read through
 * the collection, so that they see finished records with their methods. The one about arranging a
 * meeting goes through the collection's own insert instead, because what that adds is its subject.
 * Where time matters, the clock is faked or the dates are set relative to now.
 */
import { Cache } from "korvessa-platform/cache/cache";
import { getCollection } from "korvessa-platform/collection/registry";
import { keepDocumentsIn } from "korvessa-platform/collection/tables";
import { randomId } from "korvessa-platform/random";
import "korvessa-collections/collections";
import { SOONEST_FIRST } from "korvessa-collections/models/meetings/listed-fields";
import { beforeEach, expect, test, vi } from "vitest";

// Hoisted code runs before the imports, so the settings are there when the modules load.
vi.hoisted(() => {
  globalThis.korvessaSettings = { public: { secureZoomURLs: true } };
});

const communityId = randomId();
const _id = randomId();
const startsAt = new Date("2030-05-01T22:30Z");

// A new cache empties the tables, which lets the tests use the same ids again. The community has
// to be there for its time zone and its domain.
beforeEach(() => {
  keepDocumentsIn(new Cache());
  const timeZone = "Europe/Berlin";
  getCollection("communities").table.insert({ _id: communityId, timeZone, domain: "fair.example" });
});

test("the browser shows meetings and their days by the community's clocks", () => {
  const meetings = getCollection("meetings");
  const meeting = { _id, communityId, startsAt, hasStartDate: true, hasStartTime: true };
  // The meeting is read afresh at each call, so an update of the table shows in the next result.
  const times = () => {
    const { startsAtInTimeZone, endsAtInTimeZone } = meetings.findOne(_id) ?? {};
    return [startsAtInTimeZone, endsAtInTimeZone].map((time) => time?.format("D HH:mm"));
  };
  meetings.table.insert(meeting);
  // Berlin is two hours ahead of UTC in May, so 22:30 on the 1st is 00:30 on the 2nd. The meeting
  // names no end and is taken to last an hour.
  expect(times()).toEqual(["2 00:30", "2 01:30"]);
  meetings.table.update({ _id }, { $set: { hasStartTime: false } });
  // Without an hour there is no time of day to show, though startsAt is still stored.
  expect(times()).toEqual([undefined, undefined]);

  const days = [{ startsAt, endsAt: new Date("2030-05-02T21:59Z"), count: 1 }];
  const calendars = getCollection("meetings-calendars");
  calendars.table.insert({ _id, communityId, publicMeetingsDays: days, privateMeetingsDays: [] });
  const calendar = calendars.findOne(_id);
  // The end is that of the last day in the list: 21:59 UTC is 23:59 in Berlin.
  expect(calendar?.publicMeetingsEndsAtInTimeZone?.format("D HH:mm")).toBe("2 23:59");
  expect(calendar).toMatchObject({
    publicMeetingsDaysInTimeZone: [{ count: 1 }],
    privateMeetingsDaysInTimeZone: [],
  });
  // An empty list gives an empty list of local days, but no start at all, not even one that is
  // undefined.
  expect(calendar).not.toHaveProperty("privateMeetingsStartsAtInTimeZone");
});

test("the browser learns where to start a live meeting from the application alone", () => {
  const externalWebinar = { id: "1", startUrl: "https://video.example/s/1?secret" };
  getCollection("meetings").table.insert({ _id, communityId, externalWebinar });
  const { startUrl } = getCollection("meetings").findOne(_id)?.externalWebinar ?? {};
  // The stored address must not come through: the record gives one on the community's domain that
  // carries just the meeting's id.
  expect(startUrl).toBe(`http://fair.example/zoom/admin/join?id=${_id}`);
});

test("a meeting that somebody has just arranged is there at once, with its people", () => {
  const personId = randomId();
  const role = randomId();
  // The people are given within the meeting, and the insert has to make memberships of them at
  // once, as peopleIds reads those alone.
  const id = getCollection("meetings").insert({
    communityId,
    isPrivate: true,
    startsAt,
    duration: 30,
    _peopleRoles: { [personId]: { rolesIds: [role] } },
  });
  expect(getCollection("meetings").findOne(id)?.peopleIds()).toEqual([personId]);
  // The insert leaves no forum for the meeting in the browser's tables.
  expect(getCollection("messages-forums").find({ meetingId: id }).count()).toBe(0);
});

test("where all roles are kept off a session's page, its listeners are not taken for speakers", () => {
  const [speaker, listener, personId] = [randomId(), randomId(), randomId()];
  const own = { communityId, meetingId: _id };
  getCollection("meetings").table.insert({ _id, communityId });
  getCollection("meetings-roles").table.insert({ _id: speaker, communityId, key: "speaker" });
  getCollection("meetings-roles").table.insert({ _id: listener, communityId, key: "attendee" });
  getCollection("people-profiles").table.insert({ _id: randomId(), communityId, personId });
  // The only member is a listener, so whoever turns up in a search for speakers has been taken for
  // one.
  getCollection("meetings-memberships").table.insert({
    ...own,
    _id: randomId(),
    personId,
    rolesIds: [listener],
  });
  const meeting = getCollection("meetings").findOne(_id);
  expect(meeting?.getSpeakersProfiles(["attendee"])).toMatchObject([{ personId }]);
  // An empty list of roles means nobody, while no argument means speakers, of whom there are none
  // here.
  expect([meeting?.getSpeakersProfiles([]), meeting?.getSpeakersProfiles()]).toEqual([[], []]);
});

test("what has no day yet is not what comes next", () => {
  const meetings = getCollection("meetings");
  for (const name of ["whenever", "later", "next"]) {
    // The dates are one and two milliseconds after the epoch, as only their order matters. The
    // names are inserted in the reverse of the expected order, so that unsorted results would
    // fail.
    const day =
      name === "whenever" ? {} : { startsAt: new Date(name === "next" ? 1 : 2), hasStartDate: true };
    meetings.table.insert({ _id: randomId(), communityId, name, ...day });
  }
  // Sorting by startsAt alone would put the missing date first; hasStartDate, descending, moves it
  // to the end.
  const names = meetings.find({}, { sort: SOONEST_FIRST }).map(({ name }) => name);
  expect(names).toEqual(["next", "later", "whenever"]);
});

test("who looks at a live meeting is told what keeps them out now", () => {
  // The clock begins at the meeting's start, and tell counts its minutes from there: -40 is forty
  // minutes before, and 60 is the end.
  vi.useFakeTimers({ now: startsAt });
  const meetings = getCollection("meetings");
  const memberships = getCollection("meetings-memberships");
  const personId = randomId();
  meetings.table.insert({ _id, communityId, startsAt, duration: 60, enabledForZEMLO: true });
  // The membership has the person's id as its own, so one id finds both.
  memberships.table.insert({ _id: personId, meetingId: _id, communityId, personId });
  const formatMessage = (text: { defaultMessage: string }, { minutes }: { minutes: number }) =>
    text.defaultMessage.replace("{minutes}", String(minutes));
  const intl = { formatMessage };
  // A change stays in the table for the calls that follow, so the order of the expectations
  // matters.
  const tell = (minutes: number, change: Readonly<Record<string, unknown>> = {}, isMember = true) => {
    vi.setSystemTime(startsAt.getTime() + minutes * 60_000);
    meetings.table.update({ _id }, { $set: change });
    const userMembership = isMember ? memberships.findOne(personId) : undefined;
    const status = meetings
      .findOne(_id)
      ?.getStatus({ intl: intl as never, userId: personId, userMembership });
    return [status?.text, status?.helpText, status?.isAllowedToJoin];
  };
  const advice = "Add this meeting to your agenda to join it";
  expect(tell(-40)).toContain("You can join 10 minutes before the start");
  const speaker = randomId();
  getCollection("meetings-roles").table.insert({
    _id: speaker,
    communityId,
    enabledForWebinarPanelist: true,
  });
  // The address to join and a panelist's role together make somebody a presenter, who may come 30
  // minutes ahead instead of 10.
  const seat = { externalWebinar: { joinUrl: "https://video.example/j/1" }, rolesIds: [speaker] };
  memberships.table.update({ _id: personId }, { $set: seat });
  expect(tell(-40)).toContain("You can join 30 minutes before the start");
  expect(tell(-25)).toContain("Ready to start");
  // The address stays, but without the role the member is an ordinary one again.
  memberships.table.update({ _id: personId }, { $unset: { rolesIds: "" } });
  expect(tell(-5)).toEqual(["The meeting is open", "", true]);
  // For somebody without a membership the meeting is just as open, but they are told to add it
  // first and may not join.
  expect(tell(5, {}, false)).toEqual(["The meeting is open", advice, false]);
  memberships.table.update({ _id: personId }, { $set: { waitListedAt: startsAt } });
  expect(tell(-30)[1]).toBe("This meeting is full. You are on the wait list");
  memberships.table.update({ _id: personId }, { $unset: { waitListedAt: "" } });
  const recording = { _id: randomId(), communityId, type: "VIDEO_RECORDED" };
  getCollection("files").table.insert(recording);
  // A recording that is already there doesn't end the meeting: at minute 55 it has five minutes to
  // go.
  expect(tell(55, { filesIds: [recording._id] })[0]).toBe("The meeting is open");
  expect(tell(65)[0]).toBe("This meeting has ended");
  // A meeting that is still running at the video service is live even after its planned end.
  expect(tell(65, { externalWebinar: { isStarted: true } })[0]).toBe("Live now");
  // Here isStarted is still set from the line before, so this also shows that a cancellation
  // outranks a live meeting.
  expect(tell(5, { canceledAt: startsAt })).toEqual(["This meeting has been canceled", "", false]);
  vi.useRealTimers();
});

test("a call is over when somebody hangs up, a meeting only some minutes after its end", () => {
  const meetings = getCollection("meetings");
  const calls = getCollection("organizations-talk-now");
  const now = Date.now();
  // The end is one millisecond ago, which is past but well within the minutes of grace that a
  // meeting gets.
  const ended = {
    communityId,
    isPrivate: true,
    startsAt: new Date(now - 3_600_000),
    _endsAt: new Date(now - 1),
  };
  // The call's planned end is a minute ahead, so only hanging up can make it count as over.
  const running = { ...ended, isTalkNow: true, _endsAt: new Date(now + 60_000) };
  const [meeting, call, other] = [randomId(), randomId(), randomId()];
  meetings.table.insert({ _id: meeting, ...ended });
  meetings.table.insert({ _id: call, ...running });
  // This call has no entry among the calls, so its planned end decides, and without any grace.
  meetings.table.insert({ _id: other, ...ended, isTalkNow: true });
  calls.table.insert({ _id: randomId(), communityId, meetingId: call });
  const over = () => [meeting, call, other].map((id) => meetings.findOne(id)?.hasEnded());
  expect(over()).toEqual([false, false, true]);
  // Hanging up is recorded in the call's entry; the meeting's own document doesn't change.
  calls.table.update({ meetingId: call }, { $set: { endedAt: new Date() } });
  expect(over()).toEqual([false, true, true]);
});
