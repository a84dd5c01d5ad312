/*
 * Completes the options of inserts, updates and removals on their way down to the layers that
 * store them. The three overrides differ in where they look for a community, the new document or
 * the selector, and in whether they count as an insert or removal. Off the server the options pass
 * unchanged.
 */
import type { NewDocument, WriteOptions } from "korvessa-platform/collection/collection";
import type { UpdateResult } from "korvessa-platform/collection/table";
import type { Modifier, Selector } from "korvessa-platform/documents/types";
import { isServer } from "korvessa-platform/environment";
import type { Fields } from "korvessa-platform/ejson";
import type { CollectionClass } from "korvessa-collections/collections/helpers/stored";
import { logRedisNamespace } from "korvessa-utilities/common/logs/redis-namespace";
import { shouldPushToRedis } from "korvessa-utilities/common/should-push-to-redis";

/**
 * Decides for each write whether the change feed tells it, and where: on the channel that the caller names, else
 * on that of its community. The layers beneath find both in the options, as `pushToRedis` and `channel`.
 */
export const redisNamespaceble = <Base extends CollectionClass>(base: Base) =>
  class RedisNamespaceable extends base {
    protected override add(document: NewDocument, options: WriteOptions): string {
      return super.add(document, this.#addressed(document, options, true));
    }

    /**
     * An update by `_id` alone has no community in its selector, so its channel has to come from
     * the options.
     */
    protected override write(selector: Selector, modifier: Modifier, options: WriteOptions): UpdateResult {
      return super.write(selector, modifier, this.#addressed(selector, options, false));
    }

    protected override erase(selector: Selector, options: WriteOptions): number {
      return super.erase(selector, this.#addressed(selector, options, true));
    }

    #addressed(
      { communityId }: Readonly<Fields>,
      options: WriteOptions,
      isInsertOrRemove: boolean,
    ): WriteOptions {
      if (!isServer) return options;
      const pushToRedis = shouldPushToRedis({
        options: { pushToRedis: options["pushToRedis"] },
        isInsertOrRemove,
      });
      // The first one present wins: a `communityId` in the options goes before that of the
      // document or selector.
      const channel = options["channel"] ?? options["communityId"] ?? communityId;
      if ("channel" in options || "pushToRedis" in options)
        logRedisNamespace(`${this._name}:`, { pushToRedis, channel });
      // A community given as a condition, such as `{ $in: [...] }`, is no string and adds no
      // channel.
      return { ...options, pushToRedis, ...(typeof channel === "string" && { channel }) };
    }
  };
