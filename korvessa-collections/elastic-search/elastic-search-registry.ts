/*
 * Keeps the indexes in one static list, which the call at the end of the module fills when the
 * module is first loaded. Lookups go through that list by the name of an index or of a collection
 * that feeds it, and one collection may feed several. `buildIndex` reads a main document afresh
 * from its collection and lets the index describe it.
 */
import type { ElasticSearchIndex } from "korvessa-collections/elastic-search/elastic-search-index";
import type { ElasticSearchRelation } from "korvessa-collections/elastic-search/elastic-search-relation";
import { MeetingsIndex } from "korvessa-collections/elastic-search/indexes/meetings-index";
import { MessagesIndex } from "korvessa-collections/elastic-search/indexes/messages-index";
import { SystemEventESIndex } from "korvessa-collections/elastic-search/indexes/system-event-index";
import { UsersESIndex } from "korvessa-collections/elastic-search/indexes/users-index";
import type { Fields } from "korvessa-platform/ejson";

/** All indexes, and what they hold of a stored document. */
export class ElasticSearchRegistry {
  static readonly indexes: ElasticSearchIndex[] = [];

  static register(declarations: Readonly<Record<string, ElasticSearchIndex>>): void {
    for (const index of Object.values(declarations)) {
      // Names are compared one entry at a time, so indexes that precede a duplicate stay
      // registered when this throws. The keys of `declarations` play no part.
      if (this.getIndexByName(index.name)) throw new Error("The index name must be unique.");
      this.indexes.push(index);
    }
  }

  static getIndexByName(name: string): ElasticSearchIndex | undefined {
    return this.indexes.find((index) => index.name === name);
  }

  static getIndexesByCollectionName(name: string): ElasticSearchIndex[] {
    return this.indexes.filter((index) => index.hasCollection(name));
  }

  /** Of each index that a collection feeds, how it does. */
  static getBindingsByName(name: string): ElasticSearchRelation[] {
    // An index that the collection does not feed gives undefined here; the empty array in its
    // place vanishes in `flatMap`.
    return this.indexes.flatMap((index) => index.getBindingByName(name) ?? []);
  }

  /** What an index is to hold of a document; null when that is gone. */
  static async buildIndex(
    index: ElasticSearchIndex,
    id: string,
  ): Promise<Readonly<Fields & { _id: string }> | null> {
    const { table } = index.getMainBinding().getCollection();
    const [document] = table.find({ selector: { _id: id, removedAt: null } });
    // The spread comes last, so a `build` that answered `_id` or `_updatedAt` itself would replace
    // the values set here.
    return document ? { _id: id, _updatedAt: new Date(), ...(await index.build(document)) } : null;
  }
}

ElasticSearchRegistry.register({
  USERS: UsersESIndex,
  MEETINGS: MeetingsIndex,
  MESSAGES: MessagesIndex,
  SYSTEM_EVENTS: SystemEventESIndex,
});
