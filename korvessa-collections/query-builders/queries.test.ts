/*
 * Checks the named queries against the example documents, in an embedded store and in a cache that
 * are filled once and shared by the tests. Beyond the right results, the tests ask that operators
 * in place of terms reach no other community, that no query lacks an example, and that the
 * database searches by index.
 */
import { expect, test } from "vitest";
import indexes from "korvessa-collections/indexes";
import { allCases } from "korvessa-collections/query-builders/all-cases";
import {
  type QueryCases,
  ELSEWHERE,
  HERE,
  documentsOf,
  idOf,
} from "korvessa-collections/query-builders/query-cases";
import { Cache } from "korvessa-platform/cache/cache";
import { Engine } from "korvessa-platform/store/engine";
import { Layout } from "korvessa-platform/store/layout";
import { narrow } from "korvessa-platform/store/narrow";
import { embeddedStore } from "korvessa-platform/store/testing";
import { queryFor } from "korvessa-utilities/lib/query-builder/query-set";

const tableIndexes = new Map(Object.entries(indexes));

/**
 * One run for each example, so that a failure names its collection and query.
 */
const runs = allCases.flatMap((cases) =>
  cases.finds.map(([type, terms, found]) => ({
    cases,
    name: `${cases.collection}, ${type}`,
    type,
    terms,
    found,
  })),
);

const store = embeddedStore();
const cache = new Cache();
// Both keepers get the same documents, twins included, before a test runs.
for (const cases of allCases) {
  for (const keeper of [store, cache]) {
    const table = keeper.open(cases.collection, tableIndexes.get(cases.collection));
    for (const document of documentsOf(cases)) table.insert(document);
  }
}

test.each(runs)("$name: $terms finds $found", ({ cases, type, terms, found }) => {
  const query = queryFor(cases.queries, type)({ communityId: HERE, ...terms });
  // A refusal must be expected and an expected refusal must happen: if just one of the two is
  // false, toBe fails.
  if (!query || !found) {
    expect(query).toBe(found);
    return;
  }
  const [selector, options] = query;
  for (const keeper of [store, cache])
    expect(
      keeper
        .open(cases.collection)
        .find({ selector, ...options })
        .map(({ _id }) => _id),
    ).toEqual(found.map(idOf));
});

const OPERATORS = [{ $ne: null }, { $exists: true }, { $gt: "" }, { $not: { $type: 3 } }, { $regex: "." }];

test("whatever a client sends in the place of a term, a query that stays here finds nothing from elsewhere", () => {
  // Names that end with Z are twins, so an example that finds one is meant to cross communities
  // and is left out.
  const staysHere = runs.filter(({ found }) => found && !found.some((name) => name.endsWith("Z")));
  const escapes = staysHere.flatMap(({ cases, name, type, terms }) => {
    const elsewhere = documentsOf(cases).filter(({ communityId }) => communityId === ELSEWHERE);
    const ids = elsewhere.map(({ _id }) => _id);
    const known = { communityId: HERE, ...terms };
    // The last three names are not terms of the example; they try to slip a condition into the
    // selector.
    const names = [...Object.keys(known), "_id", "$or", "$where"];
    const given = names.flatMap((key) => OPERATORS.map((operator) => ({ ...known, [key]: operator })));
    // Terms with one key beside the community give 5 names times 5 operators, and with the empty
    // $or 26 attempts.
    return [...given, { ...known, $or: [{}] }].flatMap((hostile) => {
      const query = queryFor(cases.queries, type)(hostile);
      // The options are left out, so that a limit can't hide a document from elsewhere.
      const found = query ? store.open(cases.collection).find({ selector: query[0] }) : [];
      return found.some(({ _id }) => ids.includes(_id)) ? [{ name, hostile }] : [];
    });
  });
  expect(escapes).toEqual([]);
});

test("every query has an example", () => {
  // Compares the functions themselves, because an example may use a filter type that differs from
  // the key, as "search" does for bySearch.
  const missing = (cases: QueryCases) =>
    Object.keys(cases.queries).filter(
      (name) => !cases.finds.some(([type]) => queryFor(cases.queries, type) === cases.queries[name]),
    );
  expect(allCases.flatMap((cases) => missing(cases).map((name) => `${cases.collection}, ${name}`))).toEqual(
    [],
  );
});

test("no query looks through a whole collection, unless it asks for all accounts", () => {
  const engine = new Engine(store.engine.file);
  const scans = runs.flatMap(({ cases, name, type, terms, found }) => {
    const query = queryFor(cases.queries, type)({ communityId: HERE, ...terms });
    const layout = Layout.read(engine, cases.collection);
    // What can find nothing is answered without looking.
    if (!query || !layout || !found || found.length === 0) return [];
    const { sql, values } = narrow(layout, query[0]);
    const plan = engine.all(
      `EXPLAIN QUERY PLAN SELECT document FROM ${layout.table} WHERE ${sql || 1}`,
      values,
    );
    // The fourth column of SQLite's plan holds the detail, which starts with SCAN when no index
    // narrows the rows.
    return plan.some((row) => String(row[3]).startsWith(`SCAN ${cases.collection}@`))
      ? [{ name, terms }]
      : [];
  });
  engine.close();
  expect(scans).toEqual([{ name: "communities, search", terms: { accountOptional: true, types: [1] } }]);
});
