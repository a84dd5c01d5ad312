/*
 * Declares an index of the search engine by joining the relations that feed it with the function
 * that makes its entries. The constructor picks out the one main relation and then hands the index
 * to its relations, so that each leads back to it. A lookup by collection name afterwards finds
 * the relation through which that collection feeds the index.
 */
import type { ElasticSearchRelation } from "korvessa-collections/elastic-search/elastic-search-relation";
import type { Document } from "korvessa-platform/documents/types";
import type { Fields } from "korvessa-platform/ejson";

type Options = Readonly<{
  name: string;
  aggregations?: Readonly<Fields>;
  computedFields?: Readonly<Fields>;
  collections: readonly ElasticSearchRelation[];
  /** Makes of a main document what the index holds of it. */
  build: (document: Document) => Readonly<Fields> | Promise<Readonly<Fields>>;
}>;

/** What one index of the search engine holds, and whose changes it follows. */
export class ElasticSearchIndex {
  readonly name: string;
  readonly aggregations: Readonly<Fields>;
  readonly computedFields: Readonly<Fields>;
  readonly collections: readonly ElasticSearchRelation[];
  readonly build: Options["build"];
  readonly #main: ElasticSearchRelation;

  constructor({ name, aggregations = {}, computedFields = {}, collections, build }: Options) {
    // The checks come before the first assignment and before `setIndex`, so a declaration that
    // throws leaves its relations untouched.
    const [main, ...others] = collections.filter(({ isMain }) => isMain);
    if (others.length > 0) throw new Error("There must be only one main relation.");
    if (!main) throw new Error("There must be a main relation.");
    if (typeof build !== "function") throw new Error("Every index must have a build function.");
    this.name = name;
    this.aggregations = aggregations;
    this.computedFields = computedFields;
    this.collections = collections;
    this.build = build;
    this.#main = main;
    // A relation remembers one index only: given to a second `ElasticSearchIndex`, it would point
    // to that one from then on.
    for (const relation of collections) relation.setIndex(this);
  }

  hasCollection(name: string): boolean {
    return this.getBindingByName(name) !== undefined;
  }

  getBindingByName(name: string): ElasticSearchRelation | undefined {
    return this.collections.find((relation) => relation.hasName(name));
  }

  getMainBinding(): ElasticSearchRelation {
    return this.#main;
  }

  getRelatedBindings(): readonly ElasticSearchRelation[] {
    return this.collections.filter(({ isMain }) => !isMain);
  }
}
