import { table } from "./table";

// How long the client keeps a subscription after its last user has left, in minutes.
export const SUBSCRIBE_DEFAULT_EXPIRES = 1;
export const SUBSCRIBE_COUNTS_EXPIRES = 1;
export const SUBSCRIBE_LONG_EXPIRES = 1;
/** Dropped almost at once. */
export const SUBSCRIBE_INSTANT_EXPIRES = 0.001;
/** Never dropped. */
export const SUBSCRIBE_NEVER_EXPIRES = -1;

/** How many subscriptions are kept for a next user. */
export const SUBSCRIBE_CACHE_LIMIT = 20;

/** Offline publications look for changes every two minutes instead of following each one. */
export const OFFLINE_QUERY_OPTIONS = table({ disableOplog: true, pollingIntervalMs: 120_000 });
