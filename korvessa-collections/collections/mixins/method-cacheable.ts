import { isFields } from "korvessa-platform/ejson";
import { environmentVariable } from "korvessa-platform/environment";
import { ResultCache } from "korvessa-collections/collections/helpers/result-cache";
import type { CollectionClass } from "korvessa-collections/collections/helpers/stored";
import { aroundMethod } from "korvessa-collections/helpers/around-method";
import { type CacheOptions, methodCacheableArgumentsAnalyze } from "korvessa-utilities/common/cache";
import { _console } from "korvessa-utilities/common/console";
import { isApp } from "korvessa-utilities/lib/app/is-app";

/** Documents that a test has marked are always read anew. */
const isMarked = (result: unknown): boolean =>
  Array.isArray(result) ? result.some(isMarked) : isFields(result) && Boolean(result["disabledCache"]);

/**
 * Remembers for a while what a method of the collection has answered: in the attendee app, where the same
 * documents are read for every screen. A write makes it forget.
 */
export const methodCacheable =
  (options: Omit<CacheOptions, "keyPrefix">, methodName?: string) =>
  <Base extends CollectionClass>(base: Base): Base => {
    if (!methodName) {
      _console.warn("Can not cache method without the name of it");
      return base;
    }
    const caches = new WeakMap<object, ResultCache<unknown>>();
    return aroundMethod(base, methodName, (collection, given, call) => {
      const { resolvedArguments, skipMethodCacheable } = methodCacheableArgumentsAnalyze(given);
      const compute = (): unknown => call(resolvedArguments);
      if (!isApp || skipMethodCacheable) return compute();
      if (environmentVariable("isTest")) {
        const result = compute();
        if (isMarked(result)) return result;
      }
      const cache =
        caches.get(collection) ?? new ResultCache({ ...options, keyPrefix: `method-${methodName}` });
      caches.set(collection, cache);
      return cache.recall(resolvedArguments, compute);
    });
  };
