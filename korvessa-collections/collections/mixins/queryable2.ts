/*
 * Turns the name of a query and its terms into a selector, and reads or writes with it. Reads and
 * writes both pass their terms through `#permittedTerms`, which leaves them alone unless a class
 * above says that it supports permissions. `queryFor` then builds the query, or gives nothing when
 * the terms are refused. A refused read yields an empty cursor, and a refused write returns 0
 * without touching the collection.
 */
import type { FindOptions, WriteCallback, WriteOptions } from "korvessa-platform/collection/collection";
import type { Cursor } from "korvessa-platform/collection/cursor";
import type { Modifier, Selector } from "korvessa-platform/documents/types";
import { NoCallerError } from "korvessa-platform/methods/invocation";
import type { CollectionClass } from "korvessa-collections/collections/helpers/stored";
import { logMongoQueries } from "korvessa-utilities/common/logs/mongo-queries";
import type { Terms } from "korvessa-utilities/lib/query-builder/query-builder";
import {
  type FilterType,
  queryFor,
  type QuerySet,
  type TermsFor,
} from "korvessa-utilities/lib/query-builder/query-set";

/** The terms of a query; what others read of the same terms may travel along. */
type Given<Queries, Type extends string> = TermsFor<Queries, Type> & Terms;

/** A collection whose named queries are not known here. */
export type Queryable = {
  findBy(filterType: string, terms: Terms, options?: FindOptions): Cursor<unknown>;
  updateBy(
    filterType: string,
    terms: Terms,
    modifier: Modifier,
    options?: WriteOptions,
    callback?: WriteCallback,
  ): number;
  removeBy(filterType: string, terms: Terms, options?: WriteOptions, callback?: WriteCallback): number;
};

/** Reads and writes by the names of a collection's queries: `findBy("community", { communityId })`. */
const queryable2 =
  <Queries extends QuerySet = Readonly<{}>>(queries?: Queries) =>
  <Base extends CollectionClass>(base: Base) =>
    class Queryable extends base {
      /** Whether the caller's permissions narrow what they find. */
      get supportPermissions(): boolean {
        // While this is false, `transformTermsForPermissions` is not called. A mixin that narrows
        // what is found has to override both.
        return false;
      }

      transformTermsForPermissions(_filterType: string, terms: Terms): Terms {
        return terms;
      }

      /** Refused terms find nothing. The option `disablePermissionCheck` is for callers who count for all. */
      findBy<Type extends FilterType<Queries>>(
        filterType: Type,
        terms: Given<Queries, Type>,
        { disablePermissionCheck, ...options }: FindOptions = {},
      ): Cursor<this["record"]> {
        const permitted = disablePermissionCheck ? terms : this.#permittedTerms(filterType, terms);
        const query = queryFor(queries ?? {}, filterType)(permitted);
        if (!query) return this.find(null);
        const [selector, ownOptions] = query;
        // The caller's options come last and win over the query's own: a query with a limit of 50
        // that is read with `limit: 1` gives one document. `findOneBy` relies on this.
        return this.find(selector, { ...ownOptions, ...options });
      }

      findOneBy<Type extends FilterType<Queries>>(
        filterType: Type,
        terms: Given<Queries, Type>,
        options: FindOptions = {},
      ): this["record"] | undefined {
        // The limit follows the caller's options, so a larger one among them has no effect.
        // Nothing found gives undefined.
        return this.findBy(filterType, terms, { ...options, limit: 1 }).fetch()[0];
      }

      updateBy<Type extends FilterType<Queries>>(
        filterType: Type,
        terms: Given<Queries, Type>,
        modifier: Modifier,
        options?: WriteOptions,
        callback?: WriteCallback,
      ): number {
        const selector = this.#selectorForWriting(filterType, terms);
        // With no selector the write does not start, so `callback` is not called either.
        return selector ? this.update(selector, modifier, options, callback) : 0;
      }

      removeBy<Type extends FilterType<Queries>>(
        filterType: Type,
        terms: Given<Queries, Type>,
        options?: WriteOptions,
        callback?: WriteCallback,
      ): number {
        const selector = this.#selectorForWriting(filterType, terms);
        return selector ? this.remove(selector, options, callback) : 0;
      }

      #permittedTerms(filterType: string, terms: Terms): Terms {
        if (!this.supportPermissions) return terms;
        try {
          return this.transformTermsForPermissions(filterType, terms);
        } catch (error) {
          // Only the lack of a caller lets the terms through as they came. Other errors go on to
          // whoever asked, so a failure while permissions are worked out does not pass for a query
          // without limits.
          if (!(error instanceof NoCallerError)) throw error;
          logMongoQueries(`${this._name}#skipPermissions (${filterType}):`, terms);
          return terms;
        }
      }

      /** An empty list of ids stands for the whole community when it is read: nobody writes that by accident. */
      #selectorForWriting(filterType: string, terms: Terms): Selector | undefined {
        // Looks at the terms as the caller gave them, before permissions add to them. Only the
        // query named "ids" is stopped here.
        const { ids } = terms;
        if (filterType === "ids" && Array.isArray(ids) && ids.length === 0) return undefined;
        // Writes take the permission step whatever their options say: `disablePermissionCheck` is
        // read in `findBy` alone.
        const query = queryFor(queries ?? {}, filterType)(this.#permittedTerms(filterType, terms));
        // Only the selector is used for a write; the query's own options, such as a sort, are
        // dropped.
        return query ? query[0] : undefined;
      }
    };

export default queryable2;
