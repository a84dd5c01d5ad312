/*
 * Checks live queries against a plain source that answers each question from scratch. A test
 * writes to the source, which returns the change, and passes that change on to the live queries;
 * the write must come first, because the live queries may ask the source again while they apply
 * it. Followers rebuild their lists from what observers are told, so a wrong place or a missing
 * message shows up as a different list or an error. The tests cover random changes, shared queries
 * and windows, watchers that are called once, and observers that throw or write.
 */
import { expect, test } from "vitest";
import type { Observer, Query } from "korvessa-platform/collection/table";
import { chooseFields } from "korvessa-platform/documents/fields";
import { compileSelector } from "korvessa-platform/documents/selector";
import { compileSort } from "korvessa-platform/documents/sort";
import type { Document } from "korvessa-platform/documents/types";
import type { Change, Source } from "korvessa-platform/live/change";
import { LiveQueries } from "korvessa-platform/live/live-queries";

/** Documents in the order of insertion, asked in the plainest way. */
class PlainSource implements Source {
  readonly documents = new Map<string, Document>();
  readonly #order = new Map<string, number>();
  /**
   * Grows with each number given and never goes back, so a document that is removed and written
   * again comes after those that stayed.
   */
  #count = 0;
  /**
   * Counts calls of find, by which a test sees whether a window was refilled from the source.
   */
  asked = 0;

  write(id: string, after: Document | undefined): Change {
    const before = this.documents.get(id);
    // Setting a key that a Map already has keeps its place, and a deleted key that is set again
    // goes to the end. The order of the values thus agrees with the numbers below.
    if (after) this.documents.set(id, after);
    else this.documents.delete(id);
    if (!before) this.#order.set(id, ++this.#count);
    // The change carries no before, so the live queries have to rely on what they hold themselves.
    return { collection: "talks", id, after };
  }

  find(_collection: string, { selector, sort, skip = 0, limit, fields }: Query): Document[] {
    this.asked++;
    const matches = compileSelector(selector);
    const found = [...this.documents.values()].filter((document) => matches(document).matches);
    // The sort is stable: documents that compare as equal stay in the order of insertion.
    if (sort) found.sort(typeof sort === "function" ? sort : compileSort(sort));
    // With skip 3 and limit 5 this is slice(3, 8). A limit of 0 means no limit, as a missing one
    // does.
    const shown = found.slice(skip, limit ? skip + limit : undefined);
    return fields ? shown.map((document) => chooseFields(document, fields)) : shown;
  }

  order(_collection: string, id: string): number | undefined {
    return this.#order.get(id);
  }
}

/** Keeps a list as an observer hears of it, and fails when what it hears does not fit. */
function follower(): Observer & { list: Document[] } {
  // This array is changed in place and never replaced, so a test can read it at any time.
  const list: Document[] = [];
  // Null stands for the end of the list; an id that is not there is an error, so a message that
  // comes too early or too late fails.
  const place = (id: string | null): number => {
    if (id === null) return list.length;
    const found = list.findIndex(({ _id }) => _id === id);
    if (found < 0) throw new Error(`${id} is not in the list`);
    return found;
  };
  return {
    list,
    added: (document, before) => {
      if (list.some(({ _id }) => _id === document._id)) throw new Error(`${document._id} is there already`);
      list.splice(place(before), 0, document);
    },
    changed: (document) => list.splice(place(document._id), 1, document),
    // The document is taken out before the new place is looked up. Moving a before c in [a, b, c]
    // leaves [b, c], where c is at 1, and gives [b, a, c]; the old place 2 would give [b, c, a].
    moved: (document, before) => {
      list.splice(place(document._id), 1);
      list.splice(place(before), 0, document);
    },
    removed: (document) => list.splice(place(document._id), 1),
  };
}

/** The same numbers in each run. */
function numbersFrom(seed: number): (below: number) => number {
  let state = seed;
  return (below) => {
    // Math.imul keeps the low 32 bits exact, where a plain product could be rounded, and the shift
    // by zero makes the state unsigned.
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0;
    // The quotient is below 1, so the result runs from 0 to below - 1: a state of 2 ** 31 with
    // below 8 gives 4.
    return Math.floor((state / 2 ** 32) * below);
  };
}

const byTitleBackwards = (one: Document, other: Document): number =>
  String(other["title"]).localeCompare(String(one["title"]));

/**
 * Together these cover insertion order, sorts by field and by function, windows with skip and
 * limit, choice by id, conditions within lists, and fields that are kept or left out.
 */
const QUERIES: readonly Query[] = [
  { selector: {} },
  { selector: { hall: "a" }, sort: { title: 1 } },
  { selector: { hall: "a", speakers: "p3" }, sort: [["starts", -1]], limit: 4 },
  {
    selector: { $or: [{ hall: "b" }, { speakers: { $in: ["p1", "p2"] } }] },
    sort: { starts: 1 },
    skip: 3,
    limit: 5,
  },
  { selector: { starts: { $gte: new Date(5000) } }, limit: 3 },
  { selector: { hall: { $ne: "c" } }, skip: 2 },
  { selector: { _id: "t7" }, limit: 1 },
  { selector: { _id: { $in: ["t1", "t2", "t30"] } }, fields: { title: 1 } },
  { selector: { seats: { $elemMatch: { row: "r1", free: true } } }, sort: byTitleBackwards, limit: 6 },
  { selector: { $and: [{ hall: "a" }, { title: /2/ }] }, sort: { title: -1 }, fields: { starts: 0 } },
];

test("after every change a live answer is what asking again would give", () => {
  const random = numbersFrom(7);
  const pick = <Value>(values: readonly [Value, ...Value[]]): Value =>
    values[random(values.length)] ?? values[0];
  const source = new PlainSource();
  const live = new LiveQueries(source);
  // The values come from small ranges on purpose of the queries: starts has only ten possible
  // times, so equal sort keys are frequent and the order of insertion has to decide.
  const talk = (id: string): Document => ({
    _id: id,
    hall: pick(["a", "a", "b", "c"]),
    title: `Talk ${random(25)}`,
    starts: new Date(random(10) * 1000),
    speakers: Array.from({ length: random(3) }, () => `p${random(5)}`),
    seats: [{ row: pick(["r1", "r2"]), free: random(2) === 0 }],
  });
  // Only t0 to t19 exist at first, while the steps below draw from t0 to t39, so that new
  // documents also arrive.
  for (let number = 0; number < 20; number++) source.write(`t${number}`, talk(`t${number}`));

  const followers = QUERIES.map((query) => {
    const observer = follower();
    live.observe("talks", query, observer);
    return { query, observer };
  });
  for (let step = 0; step < 3000; step++) {
    // Sometimes several writes are done before the first of their changes is told.
    const changes = Array.from({ length: random(8) === 0 ? 3 : 1 }, () => {
      const id = `t${random(40)}`;
      // A document that exists is removed about one time in three and otherwise replaced; one that
      // does not exist is written.
      return source.write(id, source.documents.has(id) && random(3) === 0 ? undefined : talk(id));
    });
    live.apply(changes);
    // Compared after each step, so a failure names the first step and the query that went astray.
    for (const { query, observer } of followers)
      expect(observer.list, `step ${step}, ${JSON.stringify(query)}`).toEqual(source.find("talks", query));
  }
});

test("equal queries are one, and a window asks the source only when it runs short", () => {
  const source = new PlainSource();
  for (let number = 10; number < 50; number++) source.write(`t${number}`, { _id: `t${number}`, hall: "a" });
  const live = new LiveQueries(source);
  // Builds a new object at each call, so queries must be found equal by their content and not by
  // identity.
  const query = () => ({ selector: { hall: "a" }, sort: { _id: 1 } as const, limit: 10 });
  const observers = Array.from({ length: 5 }, () => {
    const observer = follower();
    live.observe("talks", query(), observer);
    return observer;
  });
  expect([live.size, source.asked]).toEqual([1, 1]);
  // Removes t10 to t19, the whole first window. No second question is allowed, so the live query
  // must have held t20 to t29 in reserve.
  for (let number = 10; number < 20; number++) live.apply([source.write(`t${number}`, undefined)]);
  expect(source.asked).toBe(1);
  // The eleventh removal leaves too few for a window of ten, and the source is asked once more.
  live.apply([source.write("t20", undefined)]);
  expect(source.asked).toBe(2);
  for (const { list } of observers)
    expect(list.map(({ _id }) => _id)).toEqual(live.answer("talks", query())?.map(({ _id }) => _id));
});

test("a watcher is called once, and only for what it asked for", () => {
  const source = new PlainSource();
  source.write("t1", { _id: "t1", title: "One", hall: "a" });
  const live = new LiveQueries(source);
  const heard: string[] = [];
  const watch = (name: string, query: Query) => live.watch("talks", query, () => heard.push(name));
  watch("titles", { selector: {}, fields: { title: 1 } });
  watch("halls", { selector: {}, fields: { hall: 1 } });
  const stop = watch("stopped", { selector: {} });
  stop();
  // Only the title differs, so the watcher of titles is called and the one of halls is not. The
  // next change of title calls nobody, as that watcher has had its one call.
  live.apply([source.write("t1", { _id: "t1", title: "Two", hall: "a" })]);
  live.apply([source.write("t1", { _id: "t1", title: "Three", hall: "a" })]);
  live.apply([source.write("t1", { _id: "t1", title: "Three", hall: "a" })]);
  expect(heard).toEqual(["titles"]);
  // A removal takes the hall away too, which reaches the watcher that was still waiting.
  live.apply([source.write("t1", undefined)]);
  expect(heard).toEqual(["titles", "halls"]);
});

test("an observer that fails or writes disturbs nobody", () => {
  const source = new PlainSource();
  const live = new LiveQueries(source);
  const errors: unknown[] = [];
  const { error } = console;
  console.error = (...parts: unknown[]) => errors.push(parts);
  try {
    live.observe(
      "talks",
      { selector: {} },
      {
        added: ({ _id }) => {
          // Writes from within the message about t1, so a second change is applied while the first
          // is still being told.
          if (_id === "t1") live.apply([source.write("t2", { _id: "t2" })]);
          throw new Error("broken");
        },
      },
    );
    const observer = follower();
    live.observe("talks", { selector: {} }, observer);
    live.apply([source.write("t1", { _id: "t1" })]);
    expect(observer.list.map(({ _id }) => _id)).toEqual(["t1", "t2"]);
    // One error for t1 and one for t2: the observer that threw is still told of the next document.
    expect(errors).toHaveLength(2);
  } finally {
    // Put back even when an expectation fails, so that later tests log as usual.
    console.error = error;
  }
});
