/*
 * Runs the fetchers for made-up people, sessions, private meetings and organizations against a
 * store that is set up before each test. `beforeEach` inserts an import job with a fixed seed and
 * amounts, and `fetchFake` reads that job back and hands it to the fetcher registered for a model.
 * Tests that need people in the community add them first, because the fetchers draw their ids from
 * the stored profiles.
 */
import "korvessa-collections/collections";
import { getIntegrationByKey } from "korvessa-importer/constants/feed-data-source";
import { getCollection } from "korvessa-platform/collection/registry";
import { randomId } from "korvessa-platform/random";
import { testStore } from "korvessa-platform/store/testing";
import { FEED_DATA_SOURCE_NAMES } from "korvessa-utilities/constants/data-feeds";
import { type DATA_MODEL_NAMES } from "korvessa-utilities/constants/data-import";
import type { ValueOf } from "korvessa-utilities/constants/table";
import { times } from "korvessa-vendor/lodash";
import { beforeEach, expect, test } from "vitest";

const communityId = randomId();
const community = {
  _id: communityId,
  startsAt: new Date("2030-05-01T22:00Z"),
  endsAt: new Date("2030-05-02T21:59Z"),
  timeZone: "Europe/Oslo",
};
const jobs = getCollection("import-jobs");
const profiles = getCollection("people-profiles");
const noHooks = { noHooks: true };

let jobId: string;

beforeEach(() => {
  testStore();
  jobId = jobs.insert({
    communityId,
    dataSource: "DataFeed",
    dataModelName: "People",
    status: "queued",
    feedInfo: {
      name: "Trial",
      dataSource: FEED_DATA_SOURCE_NAMES.FAKE_DATA,
      active: true,
      dataFeedSettings: {
        seed: 7,
        peopleAmount: 25,
        meetingsAmount: 20,
        privateMeetingsAmount: 20,
        organizationsAmount: 3,
      },
    },
  });
});

/**
 * The ids run from P0 upwards. `externalId` is what the fetchers refer to people by, so a profile
 * without it would not turn up in a meeting.
 */
const addPeople = (count: number): void => {
  for (const index of times(count))
    profiles.insert({ personId: randomId(), communityId, membership: { externalId: `P${index}` } }, noHooks);
};

async function fetchFake(model: ValueOf<typeof DATA_MODEL_NAMES>, isTest = false) {
  const job = jobs.findOne(jobId);
  const fetcher = getIntegrationByKey(FEED_DATA_SOURCE_NAMES.FAKE_DATA)?.dataFetchers[model];
  if (!job || !fetcher) throw new Error(`No job or no fetcher for ${model}`);
  return fetcher(job, community, null, { isTest });
}

/**
 * A column may hold a list of ids or, as `requestorId` does, a single one. Callers that flatten
 * the result get plain ids from both.
 */
const idsIn = (records: readonly object[], column: string): string[][] =>
  records.map((record) => Reflect.get(record, column));

test("equal seeds give equal people, and the feed is switched off", async () => {
  // Both fetches run at the same time and share one generator. They still agree, because it is
  // seeded anew for each record.
  const [first, second] = await Promise.all([fetchFake("People"), fetchFake("People")]);
  expect(second).toEqual(first);
  expect(first.jsonArray).toHaveLength(25);
  // The raw data is a sample of the first ten records, not all 25.
  expect(JSON.parse(first.rawData)).toEqual(first.jsonArray.slice(0, 10));
  expect(new Set(first.jsonArray.map(({ id }) => id)).size).toBe(25);
  for (const { email } of first.jsonArray) expect(email).toMatch(/^[a-z]+\.[a-z]+@example\.com$/i);
  expect(jobs.findOne(jobId)?.feedInfo?.active).toBe(false);
  // Without this the last check would pass on the state that the earlier fetches left behind.
  jobs.activateAllDataFeeds(communityId);
  expect((await fetchFake("People", true)).jsonArray).toEqual(first.jsonArray.slice(0, 1));
  expect(jobs.findOne(jobId)?.feedInfo?.active).toBe(false);
});

test("sessions and private meetings are held during the event by a few of its people, for the others", async () => {
  addPeople(30);
  for (const [model, hosts, guests] of [
    ["Agenda", "speakerIds", "attendeeIds"],
    ["Private Meetings", "requestorId", "acceptedIds"],
  ] as const) {
    const { jsonArray } = await fetchFake(model);
    expect(jsonArray).toEqual((await fetchFake(model)).jsonArray);
    const hostIds = new Set(idsIn(jsonArray, hosts).flat());
    const guestIds = new Set(idsIn(jsonArray, guests).flat());
    // Of 30 people, 4 percent is 1.2, rounded up to 2 hosts, which leaves 28 others. The 20
    // meetings made from the fixed seed are enough for each of them to turn up at least once.
    expect([hostIds.size, guestIds.size]).toEqual([2, 28]);
    expect([...hostIds].filter((id) => guestIds.has(id))).toEqual([]);
    // Oslo is two hours ahead of UTC in May, so the event lasts from 00:00 to 23:59 on 2 May
    // there. A time formatted in UTC could fall on 1 May.
    for (const { startsAt } of jsonArray) expect(startsAt).toMatch(/^05\/02\/2030 \d\d:\d\d$/);
  }
  const { jsonArray } = await fetchFake("Organizations");
  expect(idsIn(jsonArray, "staffIds").every((ids) => ids.length >= 2 && ids.length <= 20)).toBe(true);
});

// No people means no hosts, so the draw for a requester is empty and becomes null. The number of
// meetings does not depend on people.
test("an event without people has meetings without them", async () => {
  expect((await fetchFake("Private Meetings")).jsonArray[0]).toMatchObject({
    requestorId: null,
    acceptedIds: [],
  });
});
