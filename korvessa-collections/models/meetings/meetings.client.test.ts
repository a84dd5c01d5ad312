import { Cache } from "korvessa-platform/cache/cache";
import { getCollection } from "korvessa-platform/collection/registry";
import { keepDocumentsIn } from "korvessa-platform/collection/tables";
import { randomId } from "korvessa-platform/random";
import "korvessa-collections/collections";
import { beforeEach, expect, test, vi } from "vitest";

vi.hoisted(() => {
  globalThis.korvessaSettings = { public: { secureZoomURLs: true } };
});

const communityId = randomId();
const _id = randomId();
const startsAt = new Date("2030-05-01T22:30Z");

beforeEach(() => {
  keepDocumentsIn(new Cache());
  const timeZone = "Europe/Berlin";
  getCollection("communities").table.insert({ _id: communityId, timeZone, domain: "fair.example" });
});

test("the browser shows meetings and their days by the community's clocks", () => {
  const meetings = getCollection("meetings");
  const meeting = { _id, communityId, startsAt, hasStartDate: true, hasStartTime: true };
  const times = () => {
    const { startsAtInTimeZone, endsAtInTimeZone } = meetings.findOne(_id) ?? {};
    return [startsAtInTimeZone, endsAtInTimeZone].map((time) => time?.format("D HH:mm"));
  };
  meetings.table.insert(meeting);
  expect(times()).toEqual(["2 00:30", "2 01:30"]);
  meetings.table.update({ _id }, { $set: { hasStartTime: false } });
  expect(times()).toEqual([undefined, undefined]);

  const days = [{ startsAt, endsAt: new Date("2030-05-02T21:59Z"), count: 1 }];
  const calendars = getCollection("meetings-calendars");
  calendars.table.insert({ _id, communityId, publicMeetingsDays: days, privateMeetingsDays: [] });
  const calendar = calendars.findOne(_id);
  expect(calendar?.publicMeetingsEndsAtInTimeZone?.format("D HH:mm")).toBe("2 23:59");
  expect(calendar).toMatchObject({
    publicMeetingsDaysInTimeZone: [{ count: 1 }],
    privateMeetingsDaysInTimeZone: [],
  });
  expect(calendar).not.toHaveProperty("privateMeetingsStartsAtInTimeZone");
});

test("the browser learns where to start a live meeting from the application alone", () => {
  const externalWebinar = { id: "1", startUrl: "https://video.example/s/1?secret" };
  getCollection("meetings").table.insert({ _id, communityId, externalWebinar });
  const { startUrl } = getCollection("meetings").findOne(_id)?.externalWebinar ?? {};
  expect(startUrl).toBe(`http://fair.example/zoom/admin/join?id=${_id}`);
});

test("a meeting that somebody has just arranged is there at once, with its people", () => {
  const personId = randomId();
  const role = randomId();
  const id = getCollection("meetings").insert({
    communityId,
    isPrivate: true,
    startsAt,
    duration: 30,
    _peopleRoles: { [personId]: { rolesIds: [role] } },
  });
  expect(getCollection("meetings").findOne(id)?.peopleIds()).toEqual([personId]);
  expect(getCollection("messages-forums").find({ meetingId: id }).count()).toBe(0);
});

test("where all roles are kept off a session's page, its listeners are not taken for speakers", () => {
  const [speaker, listener, personId] = [randomId(), randomId(), randomId()];
  const own = { communityId, meetingId: _id };
  getCollection("meetings").table.insert({ _id, communityId });
  getCollection("meetings-roles").table.insert({ _id: speaker, communityId, key: "speaker" });
  getCollection("meetings-roles").table.insert({ _id: listener, communityId, key: "attendee" });
  getCollection("people-profiles").table.insert({ _id: randomId(), communityId, personId });
  getCollection("meetings-memberships").table.insert({
    ...own,
    _id: randomId(),
    personId,
    rolesIds: [listener],
  });
  const meeting = getCollection("meetings").findOne(_id);
  expect(meeting?.getSpeakersProfiles(["attendee"])).toMatchObject([{ personId }]);
  expect([meeting?.getSpeakersProfiles([]), meeting?.getSpeakersProfiles()]).toEqual([[], []]);
});
