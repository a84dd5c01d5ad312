import { isPlainObject, omit } from "korvessa-vendor/lodash";
import { Cache } from "./cache";
import type { CacheOptions } from "./cache";

export { Cache, useSharedCacheStore } from "./cache";
export type { CacheOptions } from "./cache";
export { contentKey } from "./content-key";

/** What a caller puts among the options of a cached method's call to have it run anew. */
type SkipCache = { skipMethodCacheable?: boolean };

const asksToSkip = (argument: unknown): argument is SkipCache =>
  typeof argument === "object" &&
  argument !== null &&
  isPlainObject(argument) &&
  "skipMethodCacheable" in argument;

/** Takes the request to bypass the cache out of a cached method's arguments. */
export function methodCacheableArgumentsAnalyze(given: readonly unknown[]): {
  skipMethodCacheable: boolean;
  resolvedArguments: unknown[];
} {
  return {
    skipMethodCacheable: given.some(
      (argument) => asksToSkip(argument) && Boolean(argument.skipMethodCacheable),
    ),
    resolvedArguments: given.map((argument) =>
      asksToSkip(argument) ? omit(argument, "skipMethodCacheable") : argument,
    ),
  };
}

/** Takes results for equal arguments from a cache of that name. A result that counts as false is not kept. */
export function memoizeWithCache<Given extends unknown[], Result>(
  call: (...given: Given) => Result,
  name: string,
  options: Omit<CacheOptions, "keyPrefix"> = {},
): (...given: Given) => Result {
  const cache = new Cache<Result>({ ...options, keyPrefix: name });
  return (...given) => {
    const known = cache.get(given);
    if (known) return known;
    const result = call(...given);
    if (result) cache.set(given, result);
    return result;
  };
}
