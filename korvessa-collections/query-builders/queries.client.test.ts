/*
 * Runs the example cases against the browser's cache: the documents of one collection go into a
 * fresh cache, then the query of every example must give the expected ids in the expected order.
 */
import { expect, test } from "vitest";
import { allCases } from "korvessa-collections/query-builders/all-cases";
import { HERE, documentsOf, idOf } from "korvessa-collections/query-builders/query-cases";
import { Cache } from "korvessa-platform/cache/cache";
import { queryFor } from "korvessa-utilities/lib/query-builder/query-set";

test.each(allCases)("the browser finds the same $collection in the same order", (cases) => {
  const table = new Cache().open(cases.collection);
  for (const document of documentsOf(cases)) table.insert(document);
  for (const [type, terms, found] of cases.finds) {
    const query = queryFor(cases.queries, type)({ communityId: HERE, ...terms });
    // Refused terms give false here, which must equal the false in the example.
    const ids = query && table.find({ selector: query[0], ...query[1] }).map(({ _id }) => _id);
    expect(ids, `${type} ${JSON.stringify(terms)}`).toEqual(found && found.map(idOf));
  }
});
