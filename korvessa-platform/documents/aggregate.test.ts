/*
 * Runs pipelines over a few rows held in memory and compares the rows that come out. The helper
 * `run` does what a caller of the module does: it parts the pipeline with `plan`, fetches the
 * first rows with the selector, and gives the rest to `aggregate`. The same function answers for
 * the starting collection and for joins, and notes each selector in the order of asking. So the
 * tests can check results, the questions behind them, and refusals.
 */
import { type Pipeline, aggregate, plan } from "korvessa-platform/documents/aggregate";
import { compileSelector } from "korvessa-platform/documents/selector";
import type { Selector } from "korvessa-platform/documents/types";
import { expect, test } from "vitest";

/**
 * The gaps matter as much as the values: "m3" has neither files nor members, "c" has no points,
 * "x" has an empty list of children and "y" none at all. They lead the cases through absent fields
 * and joins without a match.
 */
const collections: Readonly<Record<string, readonly Readonly<Record<string, unknown>>[]>> = {
  meetings: [
    { _id: "m1", title: "One", filesIds: ["f1", "f2"], communityId: "c" },
    { _id: "m2", title: "Two", filesIds: ["f2"], communityId: "c" },
    { _id: "m3", title: "Three", communityId: "d" },
  ],
  members: [
    { _id: "a", meetingId: "m1", personId: "p", points: 3 },
    { _id: "b", meetingId: "m1", personId: "q", points: 4, isSent: true },
    { _id: "c", meetingId: "m2", personId: "p" },
  ],
  widgets: [
    { _id: "root", childrenIds: ["row"] },
    { _id: "row", childrenIds: ["x", "y"] },
    { _id: "x", childrenIds: [] },
    { _id: "y" },
  ],
};

/** Answers as a table does, and notes what it was asked. */
function run(collection: string, pipeline: Pipeline) {
  const asked: Selector[] = [];
  const from = (name: string, selector: Selector) => {
    asked.push(selector);
    const matches = compileSelector(selector);
    // A collection that is not listed answers with no rows. The first case relies on it: it joins
    // "files", which finds nothing, and its rows survive because the `$unwind` after it preserves
    // them.
    return (collections[name] ?? []).filter((row) => matches(row).matches);
  };
  const { selector, stages } = plan(pipeline);
  // The starting rows are fetched before `aggregate` is called, so the first entry of `asked` is
  // the selector from `plan`, and those of joins follow.
  return { rows: aggregate(from(collection, selector), stages, from), asked };
}

// In the first case member "a" leads to "m1" and its two files, and "c" to "m2" with one file and
// no points, which makes three rows with 3, 3 and 0. In the last, the search from "x" reaches
// "row" and then "root", and reversing puts "root" first. "row" appears twice there because its
// two children were unwound.
test.each<[string, string, Pipeline, readonly object[]]>([
  [
    "joins by a field or by the elements of a list, and keeps rows without a match when asked to",
    "members",
    [
      { $match: { personId: "p" } },
      { $lookup: { from: "meetings", localField: "meetingId", foreignField: "_id", as: "meeting" } },
      { $unwind: "$meeting" },
      { $unwind: { path: "$meeting.filesIds", preserveNullAndEmptyArrays: true } },
      { $lookup: { from: "files", localField: "meeting.filesIds", foreignField: "_id", as: "file" } },
      { $unwind: { path: "$file", preserveNullAndEmptyArrays: true } },
      { $project: { _id: 0, file: "$meeting.filesIds", points: { $ifNull: ["$points", 0] } } },
    ],
    [
      { file: "f1", points: 3 },
      { file: "f2", points: 3 },
      { file: "f2", points: 0 },
    ],
  ],
  [
    "joins with conditions on the joined rows and on variables",
    "meetings",
    [
      {
        $lookup: {
          from: "members",
          localField: "_id",
          foreignField: "meetingId",
          let: { community: "$communityId" },
          pipeline: [
            { $match: { isSent: { $ne: true }, $expr: { $eq: ["$$community", "c"] } } },
            { $project: { personId: 1, _id: 0 } },
          ],
          as: "members",
        },
      },
      { $project: { members: 1 } },
    ],
    [
      { _id: "m1", members: [{ personId: "p" }] },
      { _id: "m2", members: [{ personId: "p" }] },
      { _id: "m3", members: [] },
    ],
  ],
  [
    "groups by a value or by several, in the order of their first rows",
    "members",
    [
      {
        $group: {
          _id: { person: "$personId" },
          points: { $sum: "$points" },
          count: { $sum: 1 },
          in: { $addToSet: "$meetingId" },
        },
      },
      { $sort: { count: -1 } },
    ],
    [
      { _id: { person: "p" }, points: 3, count: 2, in: ["m1", "m2"] },
      { _id: { person: "q" }, points: 4, count: 1, in: ["m1"] },
    ],
  ],
  [
    "finds all ancestors, and reverses and reduces them",
    "widgets",
    [
      { $unwind: { path: "$childrenIds", preserveNullAndEmptyArrays: true } },
      {
        $graphLookup: {
          from: "widgets",
          startWith: "$_id",
          connectFromField: "_id",
          connectToField: "childrenIds",
          as: "ancestors",
        },
      },
      { $match: { _id: { $in: ["x", "row"] } } },
      {
        $addFields: {
          ancestors: { $map: { input: { $reverseArray: "$ancestors" }, in: { _id: "$$this._id" } } },
        },
      },
    ],
    [
      { _id: "row", childrenIds: "x", ancestors: [{ _id: "root" }] },
      { _id: "row", childrenIds: "y", ancestors: [{ _id: "root" }] },
      { _id: "x", ancestors: [{ _id: "root" }, { _id: "row" }] },
    ],
  ],
])("%s", (_, collection, pipeline, expected) => {
  // `toEqual` takes a key that holds undefined for an absent one, so "x", whose empty list was
  // unwound, is expected without `childrenIds`.
  expect(run(collection, pipeline).rows).toEqual(expected);
});

test("a match is asked of the collection before joins that do not concern it, and not before others", () => {
  const join = { $lookup: { from: "members", localField: "_id", foreignField: "meetingId", as: "members" } };
  const early = run("meetings", [join, { $match: { communityId: "d" } }]);
  // Filtering came first, so "m3" is the one row left to join, and the one id that members are
  // asked for.
  expect(early.asked).toEqual([{ communityId: "d" }, { meetingId: { $in: ["m3"] } }]);
  // The condition looks into `members`, which the join makes, so the match has to stay behind it.
  // "m1" is the one meeting with a member whose person is "q".
  const late = run("meetings", [join, { $match: { "members.personId": "q" } }]);
  expect(late.rows.map(({ _id }) => _id)).toEqual(["m1"]);
});

// Each of the three is refused in another place: the stage by the table of stages, `$function`
// when the expression is compiled, and `$accumulator` by the grouping. The patterns check that the
// message names the culprit.
test("stages and operators that run code, or that nobody knows, are refused by name", () => {
  expect(() => run("meetings", [{ $out: "x" }])).toThrow(/\$out/);
  expect(() => run("meetings", [{ $project: { a: { $function: {} } } }])).toThrow(/\$function/);
  expect(() => run("meetings", [{ $group: { _id: null, a: { $accumulator: {} } } }])).toThrow(
    /\$accumulator/,
  );
});
