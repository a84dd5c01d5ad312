/*
 * The client library is awaited on the server alone, since the import here is of types and
 * vanishes from the running code.
 */
import type * as IoRedis from "ioredis";
import { absentOnClient } from "korvessa-vendor/server-only";

const library: typeof IoRedis = KORVESSA_SIDE === "server" ? await import("ioredis") : absentOnClient();

export type { RedisOptions } from "ioredis";
export type Redis = IoRedis.Redis;
/**
 * Shares its name with the type above, so one import serves both `new Redis()` and annotations.
 */
export const { Redis } = library;
