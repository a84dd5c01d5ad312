import { environmentVariable } from "korvessa-platform/environment";
import { setting } from "korvessa-platform/settings";

const firstFlag = (...values: unknown[]): boolean =>
  values.find((value): value is boolean => typeof value === "boolean") ?? true;

/**
 * Whether a write is told to the change feed. While change streams follow the store, they tell updates; inserts
 * and removals are always up to the write's own option and the settings.
 */
export function shouldPushToRedis({
  options,
  isInsertOrRemove = false,
}: Readonly<{ options?: Readonly<{ pushToRedis?: unknown }>; isInsertOrRemove?: boolean }> = {}): boolean {
  const isFollowed =
    environmentVariable("CHANGE_STREAMS_ENABLED") === "true" &&
    environmentVariable("CHANGE_STREAMS_FAILOVER_ENABLED") !== "true";
  if (isFollowed && !isInsertOrRemove) return false;
  return firstFlag(options?.pushToRedis, setting("redisOplog.mutationDefaults.pushToRedis"));
}
