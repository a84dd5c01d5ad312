import { noteUse, ResultCache } from "korvessa-collections/collections/helpers/result-cache";
import { aroundMethod } from "korvessa-collections/helpers/around-method";
import type { ClassOf } from "korvessa-collections/helpers/mix";
import { type CacheOptions, methodCacheableArgumentsAnalyze } from "korvessa-utilities/common/cache";
import { _console } from "korvessa-utilities/common/console";

type Cacheable = Readonly<{ _id: string; collectionName: string }>;

const isCacheable = (record: object): record is Cacheable =>
  "_id" in record && "collectionName" in record && typeof record.collectionName === "string";

/** One cache for each method name, whatever records have the method. */
const caches = new Map<string, ResultCache<unknown>>();

/** Remembers for a while what a method of a record has answered. A write to what it has read makes it forget. */
export const methodCacheableShared =
  (options: Omit<CacheOptions, "keyPrefix">, methodName?: string) =>
  <Base extends ClassOf<Cacheable>>(base: Base): Base => {
    if (!methodName) {
      _console.warn("Can not cache method without the name of it");
      return base;
    }
    const keyPrefix = `method-shared-${methodName}`;
    const cache =
      caches.get(methodName) ?? new ResultCache({ ...options, keyPrefix, ignoreAppSettings: true });
    caches.set(methodName, cache);
    return aroundMethod(base, methodName, (record, given, call) => {
      const { resolvedArguments, skipMethodCacheable } = methodCacheableArgumentsAnalyze(given);
      if (skipMethodCacheable || !isCacheable(record)) return call(resolvedArguments);
      return cache.recall([record._id, ...resolvedArguments], () => {
        // The record was read before: its own fields count too.
        noteUse(record.collectionName);
        return call(resolvedArguments);
      });
    });
  };
