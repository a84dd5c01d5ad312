import type { FindOptions } from "korvessa-platform/collection/collection";
import type { Selector } from "korvessa-platform/documents/types";
import type { CollectionClass } from "korvessa-collections/collections/helpers/stored";

/** Finding and fetching in one call, which a result cache can then remember. */
export const collectionEnhanceable =
  () =>
  <Base extends CollectionClass>(base: Base) =>
    class CollectionEnhanceable extends base {
      findFetch(selector?: Selector | string | null, options?: FindOptions): this["record"][] {
        return this.find(selector, options).fetch();
      }

      /** For collections with named queries. */
      findFetchBy<Given extends readonly unknown[], Found>(
        this: { findBy(...given: Given): { fetch(): Found[] } },
        ...given: Given
      ): Found[] {
        return this.findBy(...given).fetch();
      }
    };
