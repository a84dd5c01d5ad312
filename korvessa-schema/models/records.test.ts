/*
 * Checks the schemas of records such as files, surveys, leads, games and maps from three sides.
 * The samples must come through cleaning unchanged and without errors, a second table shows what
 * cleaning adds, derives or drops, and a third lists what is refused. The insert and update
 * options are shared, because cleaning depends on the kind of write, and the base records below
 * hold what the refusal cases have in common.
 */
import fileSchema from "korvessa-schema/models/file";
import { FileAccessLogSchema } from "korvessa-schema/models/file-access-log";
import { gameSchema } from "korvessa-schema/models/games/game";
import { gameScoreSchema } from "korvessa-schema/models/games/score";
import imageSchema from "korvessa-schema/models/image";
import labelSetSchema from "korvessa-schema/models/labels/label-set";
import { leadSchema } from "korvessa-schema/models/leads/lead";
import linkSchema from "korvessa-schema/models/link";
import { MapFeatureSchema } from "korvessa-schema/models/map/map-feature";
import { location } from "korvessa-schema/models/resources";
import { filesSamples } from "korvessa-schema/models/samples/files";
import { gamesSamples } from "korvessa-schema/models/samples/games";
import { labelsSamples } from "korvessa-schema/models/samples/labels";
import { leadsSamples } from "korvessa-schema/models/samples/leads";
import { mapsSamples } from "korvessa-schema/models/samples/maps";
import { meetingsSamples } from "korvessa-schema/models/samples/meetings";
import { surveysSamples } from "korvessa-schema/models/samples/surveys";
import { surveySchema } from "korvessa-schema/models/survey";
import { surveyAnswerSchema } from "korvessa-schema/models/survey-answer";
import { surveyInstanceSchema } from "korvessa-schema/models/survey-instance";
import type { CleanOptions, Schema } from "korvessa-platform/schema/schema";
import { expect, test } from "vitest";

const ID = "aaaaaaaaaaaaaaaaa";
const insert: CleanOptions = { write: "insert" };
/**
 * `isModifier` tells `clean` that it gets operators such as `$set` and not a document.
 */
const update: CleanOptions = { write: "update", isModifier: true };
const owned = { communityId: ID };
const startsAt = new Date("2030-05-01T07:00Z");
/**
 * Thirty minutes after `startsAt`, to match the duration of 30 in the cases of booked periods.
 */
const endsAt = new Date("2030-05-01T07:30Z");

// The samples are merged by collection name, which also becomes the `%s` in the title of the test.
test.each(
  Object.entries({
    ...meetingsSamples,
    ...filesSamples,
    ...labelsSamples,
    ...surveysSamples,
    ...leadsSamples,
    ...gamesSamples,
    ...mapsSamples,
  }),
)("%s keep a typical document as it is, and take a typical change", (_, { schema, document, modifier }) => {
  // Equality in full: a default that the sample lacks, or a field that the schema does not know
  // and so drops, would fail here. A sample therefore has to spell out the defaults of its schema.
  expect(schema.clean(document, insert)).toEqual(document);
  expect(schema.errors(document, insert)).toEqual([]);
  const change = schema.clean(modifier, update);
  // Looser than for the document, since cleaning may add to a change, as when a new name brings a
  // new key with it.
  expect(change).toMatchObject(modifier);
  expect(schema.errors(change, { write: "update", modifier: true })).toEqual([]);
});

// Each row gives a title, the schema, the kind of write, the input and the exact result. The
// booked periods are sent with an `_endsAt` equal to their start, 07:00, and must come out with
// 07:30, so a caller cannot store an end that contradicts start and duration. This has to hold
// both for a period added whole and for one changed through the positional `$`.
test.each<[string, Schema<object>, CleanOptions, object, object]>([
  [
    "an uploaded file that may be downloaded",
    fileSchema,
    insert,
    {},
    { type: "FILE_UPLOADED", isDownloadEnabled: true },
  ],
  [
    "no seconds that are only to be added",
    FileAccessLogSchema,
    update,
    { $set: { _plusPlayedSeconds: 5, isVideo: true } },
    { $set: { isVideo: true } },
  ],
  [
    "a label set's key, which follows its name",
    labelSetSchema,
    update,
    { $set: { name: "My Tracks" } },
    { $set: { name: "My Tracks", key: "myTracks" } },
  ],
  [
    "a poll that nobody has answered",
    surveySchema,
    insert,
    {},
    { type: "poll", entityCount: 0, answersCount: 0 },
  ],
  [
    "an open instance without results",
    surveyInstanceSchema,
    insert,
    {},
    { type: "poll", answersCount: 0, summary: {}, hiddenAnswers: {}, _summary: {}, isClosed: false },
  ],
  ["a feature that is not drawn yet", MapFeatureSchema, insert, {}, { coordinates: [] }],
  [
    "the end of a booked period, whatever the write says",
    location,
    update,
    { $addToSet: { bookedPeriods: { startsAt, duration: 30, _endsAt: startsAt } } },
    { $addToSet: { bookedPeriods: { startsAt, duration: 30, _endsAt: endsAt } } },
  ],
  [
    "the end of a period that moves",
    location,
    update,
    {
      $set: {
        "bookedPeriods.$.startsAt": startsAt,
        "bookedPeriods.$.duration": 30,
        "bookedPeriods.$._endsAt": startsAt,
      },
    },
    {
      $set: {
        "bookedPeriods.$.startsAt": startsAt,
        "bookedPeriods.$.duration": 30,
        "bookedPeriods.$._endsAt": endsAt,
      },
    },
  ],
])("stores %s", (_, schema, options, given, expected) => {
  // Full equality also proves absence: `_plusPlayedSeconds` must be gone from the cleaned `$set`,
  // not merely ignored.
  expect(schema.clean(given, options)).toEqual(expected);
});

/**
 * A valid rule for one activity. The cases spread it and spoil single values, so that only these
 * are reported.
 */
const rule = { points: 1, label: "Join" };
/**
 * Lacks `points` on purpose: the cases supply them, once below and once above the permitted range.
 */
const score = { ...owned, profileId: ID, activity: "JOIN_MEETING" };
const lead = { ...owned, type: "ACTIVE", organizationId: ID, personId: ID };
const file = { ...owned, url: "https://files.example/a.pdf" };
/**
 * Names both a map and a location. The case that starts from `owned` instead leaves these out and
 * sees both reported.
 */
const feature = { ...owned, type: "Point", locationId: ID, mapId: ID };

// Some cases mark a border. An `answersByAttributeKey` that is empty is accepted, while a missing
// one is refused. A link that starts with `javascript:` is refused even though a web address
// follows further on. A game that starts at 07:30 and ends at 07:00 is reported on `endsAt`, not
// on `startsAt`. Paths of nested errors contain the index, so `coordinates.0.1` is the second
// number of the first point.
test.each<[Schema<object>, object, string]>([
  [
    fileSchema,
    { ...file, workflows: [{ workflowId: "a", jobId: "b", status: "Lost" }] },
    "workflows.0.status: notAllowed",
  ],
  [fileSchema, { ...file, supportingFiles: { chat: { url: "chat" } } }, "supportingFiles.chat.url: regEx"],
  [FileAccessLogSchema, owned, "personId: required, fileId: required"],
  [imageSchema, { ...file, caption: "ab" }, "caption: minString"],
  [
    linkSchema,
    { ...owned, name: "x".repeat(101), url: "javascript:alert(1)//http://a.org" },
    "name: maxString, url: regEx",
  ],
  [labelSetSchema, { ...owned, name: "A", collectionName: "users" }, "collectionName: notAllowed"],
  [surveyInstanceSchema, { ...owned, surveyId: ID, answersCount: 1.5 }, "answersCount: noDecimal"],
  [
    surveyAnswerSchema,
    { ...owned, surveyId: ID, surveyInstanceId: ID, personId: ID },
    "answersByAttributeKey: required",
  ],
  [
    surveyAnswerSchema,
    { ...owned, surveyId: ID, surveyInstanceId: ID, personId: ID, answersByAttributeKey: {} },
    "",
  ],
  [leadSchema, { ...lead, type: "active", visitsCount: -1 }, "type: notAllowed, visitsCount: minNumber"],
  [leadSchema, { ...lead, interactions: [{ type: "WAVE" }] }, "interactions.0.type: notAllowed"],
  [
    gameSchema,
    { activityRules: { JOIN_MEETING: { ...rule, points: 1000, multiplier: 4 } } },
    "activityRules.JOIN_MEETING.points: maxNumber, activityRules.JOIN_MEETING.multiplier: notAllowed",
  ],
  [
    gameSchema,
    { activityRules: { JOIN_MEETING: { points: 1 } } },
    "activityRules.JOIN_MEETING.label: required",
  ],
  [gameSchema, { activityRules: {}, startsAt: endsAt, endsAt: startsAt }, "endsAt: startAtAfterEndsAt"],
  [gameScoreSchema, { ...score, points: 0 }, "points: minNumber"],
  [gameScoreSchema, { ...score, points: 2998 }, "points: maxNumber"],
  [MapFeatureSchema, { ...feature, coordinates: [[1, "east"]] }, "coordinates.0.1: expectedType"],
  [MapFeatureSchema, { ...owned, type: "Point" }, "mapId: required, locationId: required"],
  [
    location,
    { ...owned, capacity: 0, coordinates: { lat: 1 } },
    "capacity: minNumber, coordinates.lng: required, name: required",
  ],
])("%# refuses what is wrong", (schema, given, expected) => {
  // Cleaned before it is checked, so the errors are those that remain once defaults and derived
  // values are in place.
  const errors = schema.errors(schema.clean(given));
  // Joins errors as "caption: minString", in the order in which the schema reports them; without
  // any the text is empty, which is how a case expects acceptance.
  expect(errors.map(({ name, type }) => `${name}: ${type}`).join(", ")).toBe(expected);
});
