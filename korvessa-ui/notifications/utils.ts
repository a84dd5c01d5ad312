import { _console } from "korvessa-utilities/common/console";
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

export const addToStateMap = <Key, Value>(
  map: ReadonlyMap<Key, Value>,
  entry: readonly [Key, Value],
): ReadonlyMap<Key, Value> => new Map([...map, entry]);

export const removeFromStateMap = <Key, Value>(
  map: ReadonlyMap<Key, Value>,
  key: Key,
): ReadonlyMap<Key, Value> => new Map([...map].filter(([present]) => present !== key));
