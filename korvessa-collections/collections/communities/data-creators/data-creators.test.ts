/*
 * Checks the first data of a community from both ends: by inserting communities and reading the
 * jobs that this leaves behind, and by calling the creators and their tables directly. Each test
 * starts with a new store, so the helpers make their own account and community. The counts in the
 * expectations follow from the tables of kinds and creators, so a new row or creator changes them.
 */
import type { WriteOptions } from "korvessa-platform/collection/collection";
import { getCollection } from "korvessa-platform/collection/registry";
import { testStore } from "korvessa-platform/store/testing";
import "korvessa-collections/collections";
import {
  createDefaults,
  getDataCreators,
} from "korvessa-collections/collections/communities/data-creators/data-creators";
import {
  allCreatorAndGroupsValues,
  nestedSelectableCreatorsData,
} from "korvessa-collections/collections/communities/data-creators/data-creator-types";
import { surveys } from "korvessa-collections/collections/communities/data-creators/defaults/surveys/surveys";
import "korvessa-communication/server/setup/communication";
import { beforeEach, expect, test, vi } from "vitest";

// Runs before the imports, so modules that read the settings while they load already find the
// development environment.
vi.hoisted(() => {
  globalThis.korvessaSettings = { public: { environment: "development" } };
});

const communities = getCollection("communities");

// Silences log and warn only; what goes to console.error still shows up in the test output.
beforeEach(() => {
  testStore();
  for (const method of ["log", "warn"] as const) vi.spyOn(console, method).mockReturnValue(undefined);
});

/**
 * Fields given here win over the default name and account; the options go to the insert unchanged,
 * which is how a test turns samples off.
 */
const create = (fields: object, options: WriteOptions = {}): string => {
  const accountId = getCollection("accounts").insert({ companyName: "Acme" });
  return communities.insert({ accountId, name: "Spring Fair", ...fields }, options);
};

/**
 * Takes the two ids out of the job data, as they differ from run to run, and leaves what was asked
 * for.
 */
const samplesFor = (communityId: string): unknown[] =>
  getCollection("jobs")
    .find({ type: "CREATE_SAMPLES", "data.communityId": communityId })
    .map(({ data: { accountId: _accountId, communityId: _communityId, ...wanted } }) => wanted);

test("in development events get samples of what they have switched on", () => {
  const labels = { meetings: { label: { size: 5, labelSetId: expect.any(String) } } };
  const people = { user: { size: 200 } };
  const companies = { organizations: { organization: { size: 50 }, label: { size: 2 } } };
  const sessions = { meetings: { meeting: { size: 50 }, label: { size: 5 } } };
  const ofMeetings = { features: ["MEETINGS", "ORGANIZATIONS"] };
  // Two equal label jobs come first, one for Tracks and one for Keywords, since MEETINGS_CONFIG
  // stands before SAMPLES; the last job holds all other samples together.
  expect(samplesFor(create(ofMeetings))).toMatchObject([
    labels,
    labels,
    { ...people, ...companies, ...sessions },
  ]);
  // The option drops the SAMPLES kind, but the label jobs come from the meetings configuration,
  // which is not marked as sample data, so they stay.
  expect(samplesFor(create(ofMeetings, { sampleData: false }))).toMatchObject([labels, labels]);
  expect(samplesFor(create({ features: [] }))).toEqual([people]);
});

test("later creators know what earlier ones have answered", () => {
  const seen: unknown[] = [];
  // Both creators answer under the same key, so that the test can tell merging from replacing.
  const tell = (source: string) => () => ({ targetLabelsIdBySourceId: { [source]: "copy" } });
  createDefaults([tell("one"), [tell("two"), (context) => void seen.push(context)]], {
    communityId: "c",
    accountId: "a",
  });
  // The contexts are merged only at the top level: the whole object from "one" gives way to that
  // from "two". The creator inside the nested list sees it too, because lists are flattened first.
  expect(seen).toEqual([{ communityId: "c", accountId: "a", targetLabelsIdBySourceId: { two: "copy" } }]);
  // The numbers of creators for forums, people, meetings, organizations, samples and permissions;
  // kinds without a default creator have no entry.
  expect(getDataCreators().map((entry) => [entry].flat().length)).toEqual([1, 2, 4, 2, 1, 2]);
  // Nothing takes the place of permissions that are to be copied: there are no copies of them.
  expect(getDataCreators({ sampleData: false, typesToCopyFromPrevEvent: ["PERMISSIONS"] })).toHaveLength(4);
});

test("settings are offered as one group", () => {
  // Eight kinds stand alone and the four settings share one node, which makes nine.
  expect(Object.keys(nestedSelectableCreatorsData)).toHaveLength(9);
  expect(nestedSelectableCreatorsData["SETTINGS"]?.children?.map(({ title }) => title)).toEqual([
    "People & Profile Settings",
    "Communication Settings",
    "Metadata & SEO Settings",
    "Single Sign On Settings",
  ]);
  expect(allCreatorAndGroupsValues).toHaveLength(17);
});

// The table of default creators has no entry for SURVEYS, so the test calls the creator itself.
test("members can rate sessions once a community has the survey for it", () => {
  const communityId = create({ features: ["SURVEYS"] });
  surveys({ communityId, accountId: "" });
  const survey = getCollection("surveys").findOne({ communityId });
  const questions = survey?.getAttributes().map(({ name, type, surveyId }) => [name, type, surveyId]);
  expect(questions).toEqual([
    ["sessionContentRate", "Rating", survey?._id],
    ["sessionSpeakersRate", "Rating", survey?._id],
    ["sessionSatisfactionRate", "Rating", survey?._id],
    ["sessionFeedback", "RichText", survey?._id],
  ]);
});
