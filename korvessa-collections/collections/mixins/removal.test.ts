/*
 * Builds a small collection from the real mixins and follows removals through to what they leave
 * behind: notes in `RemovedItems` for the phones, marks and jobs for deferred work, and reports
 * for outside systems. A test writes to `cards` and then reads those other collections or the
 * `reported` array. Store and array are renewed before each test, since the counts of jobs and
 * notes start from nothing.
 */
import { testStore } from "korvessa-platform/store/testing";
import { stored } from "korvessa-collections/collections/helpers/stored";
import { type ReportedWrite, scheduleWebhooksWith } from "korvessa-collections/collections/helpers/webhooks";
import { JobsCollection } from "korvessa-collections/collections/jobs/server-jobs";
import hooks from "korvessa-collections/collections/mixins/hooks";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import removable from "korvessa-collections/collections/mixins/removable";
import trackRemoves from "korvessa-collections/collections/mixins/track-removes";
import trackable from "korvessa-collections/collections/mixins/virtual/trackable";
import { webhookable } from "korvessa-collections/collections/mixins/webhookable";
import RemovedItems from "korvessa-collections/collections/offline/removed-items";
import { mix } from "korvessa-collections/helpers/mix";
import byIds from "korvessa-collections/query-builders/by-community-and-ids";
import bySelection from "korvessa-collections/query-builders/by-selection";
import { Id, schema } from "korvessa-platform/schema/schema";
import { afterEach, beforeEach, expect, test } from "vitest";

const communityId = "aaaaaaaaaaaaaaaaa";
const ADA = "bbbbbbbbbbbbbbbbb";
const BOB = "ccccccccccccccccc";

/**
 * The limit of five characters lets "gone" through and makes "much too long", with thirteen, fail
 * in the test of deferred removal.
 */
const cardSchema = schema({
  text: { type: String, max: 5, optional: true },
  personId: { ...Id, optional: true },
  communityId: Id,
});

/**
 * The names given to `queryable2` decide what can be asked for below: `byIds` answers to "ids" and
 * `bySelection` to "selection".
 */
class Cards extends mix(
  stored({ name: "cards", schema: cardSchema }),
  hooks,
  removable,
  trackRemoves(),
  trackable(),
  webhookable(),
  queryable2({ byIds, bySelection }),
) {}

const cards = new Cards();
let reported: ReportedWrite[] = [];

beforeEach(() => {
  testStore();
  reported = [];
  scheduleWebhooksWith((write) => void reported.push(write));
});
// Takes the receiver away again, so that later writes do not land in this array.
afterEach(() => scheduleWebhooksWith(undefined));

const insert = (personId?: string, text = "a"): string => cards.insert({ personId, text, communityId });
const notes = () =>
  RemovedItems.find({}).map(({ personId, itemIds, communityId: of }) => [personId, itemIds, of]);

test("phones learn what was removed, owner by owner", () => {
  const [a, b, c, d] = [insert(ADA), insert(BOB), insert(ADA), insert()];
  cards.remove({ communityId });
  // One note for each owner, in the order in which the owners first turn up. A card without a
  // person gets a note too, with no owner.
  expect(notes()).toEqual([
    [ADA, [a, c], communityId],
    [BOB, [b], communityId],
    [undefined, [d], communityId],
  ]);
  RemovedItems.remove({});
  const [e, f] = [insert(ADA), insert(BOB)];
  // This selector names no community, yet the notes must carry it, so it has to come from the
  // removed cards themselves.
  cards.remove({ _id: { $in: [e, f] } });
  expect(notes()).toEqual([
    [ADA, [e], communityId],
    [BOB, [f], communityId],
  ]);
});

test("a large removal marks the records at once and leaves the rest to a job", () => {
  const selected = [insert(), insert()];
  const other = insert();
  cards.removeManyBy(
    "selection",
    { selected },
    { communityId },
    { defer: true, deferWithValues: { text: "gone" } },
  );
  const marked = { removedAt: expect.any(Date), text: "gone" };
  expect(selected.map((id) => cards.findOne(id))).toMatchObject([marked, marked]);
  // `other` is in the same community but not in `selected`, so the mark must not reach it.
  expect(cards.findOne(other)).not.toHaveProperty("removedAt");
  const params = {
    selected,
    collectionName: "cards",
    filterType: "selection",
    scope: { communityId },
    includingAccount: false,
  };
  // The job keeps `selected` apart from `scope`, as the caller passed them, so that the same query
  // can be put together again later.
  expect(JobsCollection.find({}).fetch()).toMatchObject([{ type: "REMOVE_MANY", data: params }]);

  cards.removeManyBy("selection", { selected }, { communityId }, { defer: true, skipJob: true });
  // Without `selected` in the terms no job is due, though the mark is still set. The count
  // therefore stays at one after both calls.
  cards.removeManyBy("ids", { ids: [other] }, { communityId }, { defer: true });
  expect(JobsCollection.find({}).count()).toBe(1);
  expect(cards.findOne(other)).toHaveProperty("removedAt");

  const refused = { defer: true, deferWithValues: { text: "much too long" } };
  // The marking update fails on the schema before the job is created, so the number of jobs must
  // not change.
  expect(() => cards.removeManyBy("selection", { selected }, { communityId }, refused)).toThrow("invalid");
  expect(JobsCollection.find({}).count()).toBe(1);

  // Without `defer` the two selected cards go at once, and only `other` is left.
  cards.removeManyBy("selection", { selected }, { communityId });
  expect(cards.find({}).count()).toBe(1);
});

test("an empty list of ids removes and changes nothing, though it finds the whole community", () => {
  insert();
  const terms = { communityId, ids: [] };
  // The same terms find one card when read, so the zeros below come from the guard on writing and
  // not from an empty collection.
  expect(cards.findBy("ids", terms).count()).toBe(1);
  expect(cards.removeBy("ids", terms)).toBe(0);
  expect(cards.updateBy("ids", terms, { $set: { text: "b" } })).toBe(0);
  expect(() => cards.removeBy("selection", { selected: ["x"], communityId })).not.toThrow();
});

test("outside systems hear of a write, with the document as it was and is", () => {
  const id = insert(ADA);
  // The card stops matching this selector as soon as its text is "b", yet the report must still
  // hold it as it was and as it is.
  cards.update({ _id: id, text: "a" }, { $set: { text: "b" } });
  // Nothing matches, so the upsert inserts, and it is reported as an insert.
  cards.upsert({ text: "c", communityId }, { $set: { personId: BOB } });
  // Left out of the reports, but stored: the removal below shows the text as "d".
  cards.update(id, { $set: { text: "d" } }, { noWebhooks: true });
  cards.remove({ communityId, _id: id });
  // No community stands in this selector, and no fifth report is expected. The comparison checks
  // the length of the list as well.
  cards.remove({ text: "c" });
  const write = { collectionName: "cards", communityId };
  expect(reported).toMatchObject([
    { ...write, hookActionType: "AFTER_INSERT", selector: id, document: { _id: id, text: "a" } },
    {
      ...write,
      hookActionType: "AFTER_UPDATE",
      document: { _id: id, text: "b" },
      previousDocument: { text: "a" },
      modifier: { $set: { text: "b" } },
    },
    { ...write, hookActionType: "AFTER_INSERT", document: { text: "c" } },
    { ...write, hookActionType: "AFTER_REMOVE", removedItems: [{ _id: id, text: "d" }] },
  ]);
});
