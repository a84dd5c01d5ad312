/*
 * Covers the schemas of people, their profiles and their devices: defaults, derived switches,
 * virtual fields, limits and who may read what. The first test goes through a collection in a test
 * store, to see what inserts and updates leave behind; the others call the schemas directly.
 * Preferences are the intricate part, as defaults are nested in them and one switch can bring
 * another along.
 */
import type { Modifier } from "korvessa-platform/documents/types";
import { testStore } from "korvessa-platform/store/testing";
import { readableFields } from "korvessa-platform/schema/readers";
import type { Schema } from "korvessa-platform/schema/schema";
import { SchemaCollection } from "korvessa-schema/schema-collection";
import { refusalOf } from "korvessa-platform/schema/testing";
import { COMMUNICATION_PREFERENCES } from "korvessa-utilities/constants/notifications";
import { beforeEach, expect, test } from "vitest";
import deviceSchema from "./device";
import personSchema from "./person";
import profileSchema from "./profile";

const ID = "aaaaaaaaaaaaaaaaa";
const profile = { personId: ID, communityId: ID };
/** Everybody hears of everything until they say otherwise. */
const switchedOn = Object.fromEntries(
  Object.entries(COMMUNICATION_PREFERENCES).flatMap(([name, { type }]) =>
    type === Boolean ? [[name, true]] : [],
  ),
);
/**
 * What the nested defaults add up to when nothing is given: an empty object for each channel, and
 * the Boolean preferences switched on under `all`. It serves for both `communicationPreferences`
 * and `disabledCommunications`, which share one definition.
 */
const settings = { email: {}, push: {}, bulletin: {}, all: switchedOn };

// `void` keeps the result of `testStore` from Vitest, which would take a returned function for a
// teardown and call it after the test.
beforeEach(() => void testStore());

/**
 * Attaching the schema makes the collection clean what is inserted and updated, so the tests see
 * defaults and derived fields in the stored document.
 */
function profiles(): SchemaCollection {
  const collection = new SchemaCollection("people-profiles");
  collection.attachSchema(profileSchema);
  return collection;
}

test("a new profile has all preferences, and an update of its membership changes only what it names", () => {
  const collection = profiles();
  // The membership is given in part, so its own default `{}` doesn't apply; the defaults of the
  // fields inside must still be filled in.
  const id = collection.insert({ ...profile, membership: { isVisible: true, isEventStaff: true } });
  const membership = {
    isVisible: true,
    isEventStaff: true,
    communicationPreferences: settings,
    disabledCommunications: settings,
  };
  expect(collection.findOne(id)).toEqual({
    _id: id,
    ...profile,
    membership,
    unreadNotificationsCount: 0,
    requestedPrivateMeetingCount: 0,
    points: 0,
  });
  // Dotted paths change single settings. A whole object under
  // "membership.communicationPreferences" would replace its siblings, as the last update of this
  // test shows.
  collection.update(id, {
    $set: {
      "membership.communicationPreferences.email.disableAll": true,
      "membership.communicationPreferences.all.meeting-cancelled": false,
      "membership.communicationPreferences.all.meeting-reminder-time": 5,
      "membership._isHidden": true,
    },
    $inc: { points: 3 },
  });
  // "meeting-private-canceled" was not named in the update: it follows "meeting-cancelled" and
  // turns false with it.
  const changed = {
    ...settings,
    email: { disableAll: true },
    all: {
      ...switchedOn,
      "meeting-cancelled": false,
      "meeting-private-canceled": false,
      "meeting-reminder-time": 5,
    },
  };
  expect(collection.findOne(id)).toMatchObject({ points: 3 });
  // `isVisible` was true and is now derived: `_isHidden` is true and `cannotBeHidden` is not set,
  // which gives false. `_isHidden` itself is not stored, and `disabledCommunications` keeps its
  // defaults.
  expect(collection.findOne(id)).toHaveProperty("membership", {
    ...membership,
    isVisible: false,
    communicationPreferences: changed,
  });
  // An empty object is filled with defaults again, so the disabled email, the cancelled meetings
  // and the reminder time of 5 are all gone.
  collection.update(id, { $set: { "membership.communicationPreferences": {} } });
  expect(collection.findOne(id)).toHaveProperty("membership.communicationPreferences", settings);
});

// `_isHidden` decides `isVisible` unless `cannotBeHidden` is true: hidden and not hideable still
// gives true. Without `_isHidden` the derivation returns undefined and leaves a given `isVisible`
// alone. A private cancellation sent by itself is dropped, since it only follows the general one.
test.each<[Modifier, Modifier]>([
  [{ $set: { "membership._isHidden": false } }, { $set: { "membership.isVisible": true } }],
  [
    { $set: { "membership._isHidden": true, "membership.cannotBeHidden": true } },
    { $set: { "membership.isVisible": true, "membership.cannotBeHidden": true } },
  ],
  [{ $set: { "membership.isVisible": false } }, { $set: { "membership.isVisible": false } }],
  [{ $set: { "membership.isAdmin": true } }, { $set: { "membership.isAdmin": true } }],
  [{ $set: { "membership.communicationPreferences.all.meeting-private-canceled": false } }, {}],
])("%# a switch on a form, and what follows from it, is all that an update stores", (given, stored) => {
  expect(profileSchema.clean(given, { isModifier: true, write: "update" })).toEqual(stored);
});

test("what travels with a person is there for hooks and never stored", () => {
  const given = {
    userId: ID,
    accountId: ID,
    _email: "Ada@Ex.org",
    _password: " secret ",
    _profile: { points: 1 },
  };
  // Without a kind of write the virtual fields stay. The email is put in lower case, but the
  // password keeps its spaces, because its field sets `trim: false`; trimming would change the
  // secret.
  expect(personSchema.clean(given)).toMatchObject({ ...given, _email: "ada@ex.org" });
  const stored = personSchema.clean(given, { write: "insert" });
  // Two of the four keys were given; `closedHelpBoxes` and `membership` come from their defaults.
  // Sorting makes the order of fields irrelevant.
  expect(Object.keys(stored).toSorted()).toEqual(["accountId", "closedHelpBoxes", "membership", "userId"]);
});

const withTime = (minutes: number) => ({
  ...profile,
  membership: { communicationPreferences: { all: { "meeting-reminder-time": minutes } } },
});

// Limits are tried at their edges: 75 characters of credentials pass and 76 don't, a reminder of
// 30 minutes passes and 31 doesn't. Where owners are absent, their faults follow those of the
// given fields.
test.each<[Schema<object>, object, string]>([
  [
    personSchema,
    { firstName: "a".repeat(101) },
    "firstName: maxString, userId: required, accountId: required",
  ],
  [
    profileSchema,
    { credentials: "a".repeat(76) },
    "credentials: maxString, personId: required, communityId: required",
  ],
  [
    profileSchema,
    { ...profile, membership: { externalId: "a".repeat(51) } },
    "membership.externalId: maxString",
  ],
  [profileSchema, { ...profile, membership: { externalId: "" }, credentials: "a".repeat(75) }, ""],
  [profileSchema, withTime(4), "membership.communicationPreferences.all.meeting-reminder-time: minNumber"],
  [profileSchema, withTime(31), "membership.communicationPreferences.all.meeting-reminder-time: maxNumber"],
  [profileSchema, withTime(30), ""],
  [profileSchema, { ...profile, points: -1 }, "points: minNumber"],
  [deviceSchema, { playerId: "a", sessionCount: 5, communityId: ID }, ""],
])(
  "%# records without an owner and texts and numbers out of bounds are refused",
  (described, given, refusal) => {
    expect(refusalOf(described, given)).toBe(refusal);
  },
);

test("members see of a person what the screens show, but neither codes, addresses nor habits", () => {
  // A 0 marks a field withheld from the audience, and fields inside the membership are listed by
  // their dotted paths. Only the named entries are compared, so withholding a further field
  // doesn't break this.
  expect(readableFields(personSchema, "members")).toMatchObject({
    userId: 0,
    emailHash: 0,
    address: 0,
    signUpAccessCode: 0,
    "membership.lastSignedInAt": 0,
    "membership.communicationPreferences": 0,
  });
  // The sign-up code is readable by "nobody", which shuts out administrators as well.
  expect(readableFields(profileSchema, "administrators")).toMatchObject({ signUpAccessCode: 0 });
});
