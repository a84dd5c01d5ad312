import { defaultConnection } from "korvessa-platform/client/default";
import { _console } from "korvessa-utilities/common/console";
import { memberOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { call } from "korvessa-utilities/lib/ddp/call";
import {
  invalidateMethod,
  subscribeMethod,
} from "korvessa-utilities/lib/ddp/method-poll-data/subscribe-with-method";

const FETCH = "notifications/notifications#fetch";

/** The `limit` newest notifications of the signed-in person, or those of the `ids`. */
type Terms = Readonly<{ limit: number } | { ids: readonly string[] }>;

/** Fetches notifications anew; they stand in the notifications collection when the callback is called. */
export function subscribeToNotificationMethod(terms: Terms, callback?: () => void): void {
  invalidateMethod(FETCH, terms);
  subscribeMethod(FETCH, terms, {
    onReady: callback,
    onError: (_methodName, error) => _console.error(`Error when fetching notifications: ${String(error)}`),
  });
}

/** Whether a notification that was put off may pop up now: what it tells of may have changed. Without an answer it may. */
export const isTimely = (_id: string): Promise<boolean> =>
  new Promise((resolve) => {
    if (!defaultConnection().status().connected) return resolve(true);
    const answer = (error: unknown, result: unknown): void => {
      const found = memberOf(result, COLLECTIONS_NAMES.NOTIFICATIONS);
      resolve(error !== undefined || (Array.isArray(found) && found.length > 0));
    };
    return call(FETCH, { ids: [_id] }, answer, undefined, { isRead: true, queueIfOffline: false });
  });

export const addToStateMap = <Key, Value>(
  map: ReadonlyMap<Key, Value>,
  entry: readonly [Key, Value],
): ReadonlyMap<Key, Value> => new Map([...map, entry]);

export const removeFromStateMap = <Key, Value>(
  map: ReadonlyMap<Key, Value>,
  key: Key,
): ReadonlyMap<Key, Value> => new Map([...map].filter(([present]) => present !== key));
