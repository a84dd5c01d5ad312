/*
 * Finds or works out how long a list is, under an id that is generated from its terms. A stored
 * count is looked up by that id alone, while buildFromTerms counts through the given collection
 * and leaves the place of the range to countBefore.
 */
import type { Cursor } from "korvessa-platform/collection/cursor";
import type { Document } from "korvessa-platform/documents/types";
import { stored } from "korvessa-collections/collections/helpers/stored";
import { countBefore } from "korvessa-collections/collections/meta/place-in-order";
import Count from "korvessa-collections/models/meta/count";
import countSchema from "korvessa-schema/models/meta/count";
import type { Terms } from "korvessa-utilities/lib/query-builder/query-builder";

type Countable = {
  readonly _name: string | null;
  findBy(filterType: string, terms: Terms, options: { limit: number; skip: number }): Cursor<unknown>;
};

/** How long the lists are that the browser shows. */
class Counts extends stored({ name: "counts", schema: countSchema, record: Count }) {
  /**
   * The id is set aside while the schema cleans the rest, and is then put back as it was stored.
   */
  static override transform({ _id, ...document }: Document): Count {
    return new Count({ ...countSchema.clean(document), _id });
  }

  findOneByTerms(terms: Terms): Count | undefined {
    return this.findOne(Count.generateId(terms));
  }

  /** Counts what the browser has. */
  buildFromTerms(collection: Countable, filterType: string, terms: Terms): Count {
    // Zero for limit and skip replaces the paging of the terms, so that the count does not depend
    // on the page shown.
    const count = (counted: Terms) => collection.findBy(filterType, counted, { limit: 0, skip: 0 }).count();
    // countBefore names skip and limit in each of its reads, so both are there to be turned into
    // numbers.
    const find = (wanted: Terms) =>
      collection
        .findBy(filterType, wanted, { limit: Number(wanted["limit"]), skip: Number(wanted["skip"]) })
        .documents();
    // The total leaves out the search but keeps the range.
    const { searchBy: _filters, ...unfiltered } = terms;
    const beforeCount = countBefore(terms, { find, count });
    return new Count({
      collectionName: collection._name,
      terms,
      beforeCount,
      filterCount: beforeCount + count(terms),
      totalCount: count(unfiltered),
    });
  }
}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    counts: Counts;
  }
}

export default new Counts();
