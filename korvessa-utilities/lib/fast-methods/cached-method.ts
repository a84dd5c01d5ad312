import { isFields } from "korvessa-platform/ejson";
import type { MethodInvocation } from "korvessa-platform/methods/invocation";
import { type MethodOptions, ValidatedMethod } from "korvessa-platform/methods/validated-method";
import { Cache } from "korvessa-utilities/common/cache";
import { getHostFromConnection } from "korvessa-utilities/lib/ddp/connection-helpers";
import { cacheKey } from "korvessa-utilities/lib/fast-methods/helpers";

export type CachedMethodOptions<Argument, Result> = MethodOptions<Argument, Result> &
  Readonly<{
    /** Answers equal calls of the same user from memory for a while; a function says for which arguments. */
    enableCache?: boolean | ((argument: Argument) => boolean) | undefined;
  }>;

const KEPT_MS = 200_000;

let results: Cache | undefined;

/** One for all methods and, where processes share a cache, for all of them. */
const openResults = (): Cache =>
  (results ??= new Cache({ useRedis: true, ttl: KEPT_MS, keyPrefix: "method", ignoreAppSettings: true }));

/** A call that names no community is answered for that of its host. */
function keyOf(name: string, { userId, connection }: MethodInvocation, argument: unknown): string {
  const given = isFields(argument) ? argument : { argument };
  const host = given["communityId"] ? undefined : getHostFromConnection(connection);
  return cacheKey(name, { ...given, ___userId: userId ?? "", ...(host && { ___host: host }) });
}

/** A method whose answers can be kept. Its arguments are checked before one is looked up. */
export class CachedValidatedMethod<Argument = unknown, Result = unknown> extends ValidatedMethod<
  Argument,
  Result
> {
  constructor({ enableCache, ...options }: CachedMethodOptions<Argument, Result>) {
    super(options);
    if (!enableCache) return;
    const { name, run } = this;
    const isCached: (argument: Argument) => boolean = enableCache === true ? () => true : enableCache;
    this.run = function (argument, ...more) {
      const isForCache = !this.isSimulation && Reflect.apply(isCached, undefined, [argument]);
      if (!isForCache) return run.call(this, argument, ...more);
      const key = keyOf(name, this, argument);
      const known = openResults().get(key);
      if (known) return known;
      // An empty answer is worked out anew each time.
      const keep = (result: unknown): unknown => {
        if (result) openResults().set(key, result);
        return result;
      };
      const result = run.call(this, argument, ...more);
      return result instanceof Promise ? result.then(keep) : keep(result);
    };
  }
}
