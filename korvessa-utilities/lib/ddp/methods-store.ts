import localforage from "korvessa-vendor/localforage";

/**
 * A call that was made while the client counted as offline. It is kept under the key that the server knows it
 * by, so it is carried out once, however often it arrives.
 */
export type StoredCall = Readonly<{
  methodName: string;
  /** The argument as extended JSON. */
  terms: string;
  /** Milliseconds since 1970. */
  methodDate: number;
  /** Whose call it is. On a shared phone the next user does not make it. */
  userId: string | null;
  /** Since when the server has had a fault of its own with it, in milliseconds since 1970. */
  failingSince?: number | undefined;
  /** Its user knows nothing of it, as of a statistic. */
  isUnnoticed?: boolean | undefined;
  /** The server does not carry it out. It stays until its user has read why. */
  refusal?: Refusal | undefined;
}>;

export type Refusal = Readonly<{
  error?: string | undefined;
  reason?: string | undefined;
  /** Whom the call was about, where only the server knows that. */
  personFullName?: string | undefined;
}>;

/** Where offline calls are kept on the device until they are answered. */
export interface MethodsStore {
  /** Ends when all entries were visited, or fails with the visit that does. */
  iterate(visit: (call: StoredCall, key: string) => Promise<void> | void): Promise<unknown>;
  setItem(key: string, call: StoredCall): Promise<unknown>;
  removeItem(key: string): Promise<unknown>;
}

declare global {
  /** Set by the offline database; absent where nothing works offline. */
  var methodsStore: MethodsStore | undefined;
}

/** The queue of one community in the browser's database. */
export function openMethodsStore(communityId: string): MethodsStore {
  const name = `offline-${communityId}`;
  const calls = localforage.createInstance({ name, storeName: "methods" });
  // A page may end before the browser's database has what it was given: until then the call lies here.
  const onTheWay = `${name}/on-the-way/`;
  const takeThoseOnTheWay = async (): Promise<void> => {
    for (const place of Object.keys(localStorage)) {
      const text = place.startsWith(onTheWay) ? localStorage.getItem(place) : null;
      if (text === null) continue;
      await calls.setItem(place.slice(onTheWay.length), JSON.parse(text));
      localStorage.removeItem(place);
    }
  };
  return {
    async iterate(visit) {
      await takeThoseOnTheWay();
      const found: (readonly [StoredCall, string])[] = [];
      await calls.iterate<StoredCall, void>((call, key) => void found.push([call, key]));
      for (const [call, key] of found) await visit(call, key);
    },
    async setItem(key, call) {
      try {
        localStorage.setItem(onTheWay + key, JSON.stringify(call));
      } catch {
        // There is room for it in the database alone.
      }
      await calls.setItem(key, call);
      localStorage.removeItem(onTheWay + key);
    },
    removeItem(key) {
      localStorage.removeItem(onTheWay + key);
      return calls.removeItem(key);
    },
  };
}
