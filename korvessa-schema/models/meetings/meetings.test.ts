/*
 * Checks what the meeting schemas store, what they refuse and what members may read. The first
 * table sends input through `clean`, where automatic values are set and form-only fields go, and
 * compares the result; updates are validated as well. The second table cleans and then validates,
 * and compares the errors as one string. The last two tests call `isPeopleRoles` and
 * `readableFields` directly. The constants at the top are shared by the rows, so changing one
 * moves several expectations.
 */
import calendarSchema from "korvessa-schema/models/meetings/calendar";
import meetingSchema, { isPeopleRoles } from "korvessa-schema/models/meetings/meeting";
import membershipSchema from "korvessa-schema/models/meetings/membership";
import roleSchema from "korvessa-schema/models/meetings/role";
import { talkNowTimeSlotSet, timeSlotSet } from "korvessa-schema/models/meetings/time-slot-set";
import wantToMeetSchema from "korvessa-schema/models/meetings/want-to-meet";
import { readableFields } from "korvessa-platform/schema/readers";
import type { CleanOptions, Schema } from "korvessa-platform/schema/schema";
import { expect, test } from "vitest";

/**
 * Has to match `RegEx.Id`, which `isPeopleRoles` applies to each person's key and which the roles'
 * ids need too.
 */
const ID = "aaaaaaaaaaaaaaaaa";
/**
 * Leaves out `isModifier`, so the input is a plain document and the first table does not validate
 * its result.
 */
const insert: CleanOptions = { write: "insert" };
/**
 * Here the input is a modifier with `$set` or `$unset`, and fields that are absent from it count
 * as untouched, not as missing.
 */
const update: CleanOptions = { write: "update", isModifier: true };
/**
 * Equals 09:00 AM in Berlin, which is two hours ahead of UTC in May; the first row relies on that.
 */
const startsAt = new Date("2030-05-01T07:00Z");
/**
 * 45 minutes after `startsAt`, to agree with the rows that give a duration of 45.
 */
const endsAt = new Date("2030-05-01T07:45Z");
/**
 * What `hasStart` yields on an insert with a full start. An update that sets only `startsAt` gets
 * neither flag, so a meeting without a time stays so when it moves.
 */
const known = { hasStartDate: true, hasStartTime: true };
/**
 * The values that slot sets get when the input names none. Rows spread this first, so that their
 * own `duration`, such as 45, wins.
 */
const slots = { duration: 15, breakDuration: 0 };

// Each row holds a title, a schema, the options, the input and the expected result. In the row for
// the browser's way, `/w/123` becomes `/wc/123/join`, while `/j/9` in the query stays, because
// only the first match is replaced. A join address with `tk=` gets no browser address, and one
// that was sent along is dropped.
test.each<[string, Schema<object>, CleanOptions, object, object]>([
  [
    "the start in the community's time zone, the end after it, and nothing that only forms carry",
    meetingSchema,
    insert,
    {
      _startsAt: { date: "2030-05-01", time: "09:00 AM" },
      _timeZone: "Europe/Berlin",
      duration: 45,
      _endsAt: new Date(0),
      _peopleRoles: { [ID]: { rolesIds: [] } },
      _locationIdOrName: "Bar",
      _updatingZemloData: true,
      recipientsIds: [ID],
    },
    { startsAt, duration: 45, _endsAt: endsAt, ...known },
  ],
  [
    "a day without a time, and no end without a duration",
    meetingSchema,
    update,
    { $set: { _startsAt: { date: "2030-05-01" }, _timeZone: "UTC", _endsAt: endsAt } },
    { $set: { startsAt: new Date("2030-05-01"), hasStartDate: true, hasStartTime: false } },
  ],
  [
    "an imported start with what it says about itself",
    meetingSchema,
    insert,
    { startsAt: startsAt.toISOString(), hasStartTime: false, capacity: null, pollUrl: "polls.example/1" },
    { startsAt, ...known, hasStartTime: false, capacity: null, pollUrl: "http://polls.example/1" },
  ],
  [
    "a start that moves as the day and time that it had",
    meetingSchema,
    update,
    { $set: { startsAt } },
    { $set: { startsAt } },
  ],
  [
    "a new place on the wait list",
    membershipSchema,
    insert,
    { _waitListNow: true },
    { isVisible: true, waitListedAt: expect.any(Date) },
  ],
  [
    "the old place on the wait list",
    membershipSchema,
    update,
    { $set: { _waitListNow: true, waitListedAt: startsAt } },
    { $set: { waitListedAt: startsAt } },
  ],
  [
    "no place on the wait list",
    membershipSchema,
    update,
    { $set: { _waitListNow: false } },
    { $set: { waitListedAt: null } },
  ],
  [
    "the browser's way into a video meeting",
    membershipSchema,
    update,
    { $set: { "externalWebinar.joinUrl": "https://eu.zoom.us/w/123?a=/j/9" } },
    {
      $set: {
        "externalWebinar.joinUrl": "https://eu.zoom.us/w/123?a=/j/9",
        "externalWebinar.joinUrlWeb": "https://eu.zoom.us/wc/123/join?a=/j/9",
      },
    },
  ],
  [
    "no second way beside a personal one",
    membershipSchema,
    update,
    {
      $set: { externalWebinar: { joinUrl: "https://zoom.us/w/1?tk=a", joinUrlWeb: "https://evil.example" } },
    },
    { $set: { externalWebinar: { joinUrl: "https://zoom.us/w/1?tk=a" } } },
  ],
  [
    "neither way when the first is taken back",
    membershipSchema,
    update,
    { $unset: { "externalWebinar.joinUrl": "" } },
    { $unset: { "externalWebinar.joinUrl": "" }, $set: { "externalWebinar.joinUrlWeb": null } },
  ],
  [
    "nothing of all access that is taken back",
    membershipSchema,
    update,
    { $unset: { externalWebinar: "" } },
    { $unset: { externalWebinar: "" } },
  ],
  [
    "a role's first key",
    roleSchema,
    insert,
    { name: "Trade show meeting host" },
    { name: "Trade show meeting host", key: "tradeShowMeetingHost", isSystem: false },
  ],
  [
    "a role's key for good",
    roleSchema,
    update,
    { $set: { name: "Host", _label: { name: "A" } } },
    { $set: { name: "Host" } },
  ],
  [
    "the end of talk-now slots from their duration",
    talkNowTimeSlotSet,
    insert,
    { startsAt, duration: 45 },
    { ...slots, startsAt, duration: 45, endsAt },
  ],
  [
    "slots that end when their form says so, and their locations",
    timeSlotSet,
    insert,
    { startsAt, _endsAt: { date: "2030-05-01", time: "07:45 AM" }, _timeZone: "UTC", _locationsIds: [ID] },
    { ...slots, startsAt, endsAt, locationsIds: [ID] },
  ],
  ["no end of slots from a duration", timeSlotSet, insert, { startsAt }, { ...slots, startsAt }],
  [
    "a person who would like to meet a person",
    wantToMeetSchema,
    insert,
    { order: 0 },
    { order: 0, requesterType: "PERSON", requesteeType: "PERSON" },
  ],
])("stores %s", (_, schema, options, given, expected) => {
  // Fields that the schema doesn't know, such as `recipientsIds` in the first row, are dropped
  // here along with the virtual ones.
  const cleaned = schema.clean(given, options);
  // `toEqual` ignores keys whose value is undefined, but a null has to be expected by name, as
  // with `waitListedAt`.
  expect(cleaned).toEqual(expected);
  const { isModifier = false, write } = options;
  // Inserts are left out because their rows lack required fields such as `communityId`. For
  // updates this shows that derived values pass the schema's own rules too.
  if (isModifier) expect(schema.errors(cleaned, { modifier: true, write })).toEqual([]);
});

/**
 * Spread into rows so that a missing `communityId` adds no error of its own to the expected
 * string.
 */
const owned = { communityId: ID };

// Each row holds a schema, an input and the errors it must give; an empty string means none. A
// join address is required only where `startUrl` is missing, hence the pair of rows with
// `registrantId` and `startUrl`.
test.each<[Schema<object>, object, string]>([
  [meetingSchema, { name: "A" }, "communityId: required"],
  [
    meetingSchema,
    { ...owned, meetingZEMLOMode: "PARTY", duration: -5 },
    "meetingZEMLOMode: notAllowed, duration: minNumber",
  ],
  [meetingSchema, { ...owned, pollUrl: "javascript:alert(1)" }, "pollUrl: regEx"],
  [meetingSchema, { ...owned, _peopleRoles: { $where: { rolesIds: [] } } }, "_peopleRoles: notAllowed"],
  [
    membershipSchema,
    { ...owned, externalWebinar: { registrantId: "1" } },
    "externalWebinar.joinUrl: required",
  ],
  [membershipSchema, { ...owned, externalWebinar: { startUrl: "https://zoom.us/s/1" } }, ""],
  [roleSchema, { ...owned, name: "A", key: "a b" }, "key: regEx"],
  [
    calendarSchema,
    { ...owned, timeZone: "UTC", publicMeetingsDays: [{ count: -1 }] },
    "publicMeetingsDays.0.count: minNumber",
  ],
  [
    timeSlotSet,
    { ...owned, breakDuration: 121, duration: 1441 },
    "breakDuration: maxNumber, duration: maxNumber",
  ],
  [timeSlotSet, { ...owned, startsAt: endsAt, endsAt: startsAt }, "endsAt: startAtAfterEndsAt"],
  // A single slot, which begins when the set ends.
  [timeSlotSet, { ...owned, startsAt, endsAt: startsAt }, ""],
  [
    wantToMeetSchema,
    { ...owned, requesterId: ID, requesteeId: ID, requesteeType: "ROBOT" },
    "requesteeType: notAllowed, order: required",
  ],
])("%# refuses what is wrong", (schema, given, expected) => {
  // Cleaning first fills in defaults, such as the calendar's empty `privateMeetingsDays`. As no
  // `write` is named, `_peopleRoles` is still there to be refused, unlike in the insert above.
  const errors = schema.errors(schema.clean(given));
  // Errors are joined in the order in which the schema reports them, so reordering its fields can
  // break a row.
  expect(errors.map(({ name, type }) => `${name}: ${type}`).join(", ")).toBe(expected);
});

test("only people and roles pass as the roles of people", () => {
  expect(isPeopleRoles({ [ID]: { rolesIds: [ID], position: 1 } })).toBe(true);
  // An object in place of a role's id, here a query operator, must not get through to a database
  // query.
  expect(isPeopleRoles({ [ID]: { rolesIds: [{ $ne: null }] } })).toBe(false);
  // The keys of an array are indexes such as `0`, which are no ids.
  expect(isPeopleRoles([ID])).toBe(false);
});

test("the addresses by which a video meeting is entered stay with those who may use them", () => {
  // A 0 marks a field as withheld. Both addresses are withheld from members whatever
  // `secureZoomURLs` says, as the readers are then either administrators or nobody.
  expect(readableFields(meetingSchema, "members")).toMatchObject({
    "externalWebinar.startUrl": 0,
    "externalWebinar.joinUrl": 0,
  });
  // The whole `externalWebinar` is for the owner here, so it is withheld as one field, not address
  // by address.
  expect(readableFields(membershipSchema, "members")).toMatchObject({ externalWebinar: 0, checkedInAt: 0 });
});
