/*
 * The channel is `redisNamespace`, while its lines begin with `[redis namespace]`.
 */
import { debugTo } from "./helpers";

export const logRedisNamespace = debugTo("redisNamespace", "[redis namespace]");
