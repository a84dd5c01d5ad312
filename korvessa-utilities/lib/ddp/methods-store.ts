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
  const calls = localforage.createInstance({ name: `offline-${communityId}`, storeName: "methods" });
  return {
    async iterate(visit) {
      const found: (readonly [StoredCall, string])[] = [];
      await calls.iterate<StoredCall, void>((call, key) => void found.push([call, key]));
      for (const [call, key] of found) await visit(call, key);
    },
    setItem: (key, call) => calls.setItem(key, call),
    removeItem: (key) => calls.removeItem(key),
  };
}
