/** Values on the device, by a text. */
export interface DeviceStore {
  getItem(key: string): Promise<unknown>;
  setItem(key: string, value: unknown): Promise<void>;
  removeItem(key: string): Promise<void>;
  keys(): Promise<string[]>;
  length(): Promise<number>;
}

const resultOf = <Result>(request: IDBRequest<Result>): Promise<Result> =>
  new Promise((resolve, reject) => {
    request.addEventListener("success", () => resolve(request.result));
    request.addEventListener("error", () => reject(request.error));
  });

const endOf = (transaction: IDBTransaction): Promise<void> =>
  new Promise((resolve, reject) => {
    transaction.addEventListener("complete", () => resolve());
    transaction.addEventListener("abort", () => reject(transaction.error));
  });

const VALUES = "values";

/** In milliseconds. */
const OPEN_AGAIN_AFTER = 1000;

function openDatabase(name: string): Promise<IDBDatabase> {
  const request = indexedDB.open(name, 1);
  request.addEventListener("upgradeneeded", () => request.result.createObjectStore(VALUES));
  return resultOf(request);
}

/**
 * Begins a transaction to which nothing is added later. It says so at once: else it would wait for a page that is just
 * being left, which Safari keeps as it is for the way back, and until then nobody could write.
 */
function transact<Result>(transaction: IDBTransaction, act: (values: IDBObjectStore) => Result): Result {
  const result = act(transaction.objectStore(VALUES));
  transaction.commit();
  return result;
}

/** The keys of one store; a list comes after every text. */
const allOf = (store: string): IDBKeyRange => IDBKeyRange.bound([store], [store, []]);

/**
 * The browser's database with any number of stores by name. They lie in one table, since a new table can only be made
 * while no other tab has the database open.
 */
export class DeviceDatabase {
  readonly #database: IDBDatabase;

  private constructor(database: IDBDatabase) {
    this.#database = database;
    // Another tab wants to delete it.
    database.addEventListener("versionchange", () => database.close());
  }

  static async open(name: string): Promise<DeviceDatabase> {
    const database = await openDatabase(name).catch(async () => {
      // A browser may fail once, and the page would stay without a database for hours.
      await new Promise((resolve) => setTimeout(resolve, OPEN_AGAIN_AFTER));
      return openDatabase(name);
    });
    return new DeviceDatabase(database);
  }

  close(): void {
    this.#database.close();
  }

  #read<Result>(read: (values: IDBObjectStore) => IDBRequest<Result>): Promise<Result> {
    return resultOf(transact(this.#database.transaction(VALUES), read));
  }

  /** All of it, or nothing, is on the device when the promise is kept. */
  #write(write: (values: IDBObjectStore) => void): Promise<void> {
    const transaction = this.#database.transaction(VALUES, "readwrite");
    transact(transaction, write);
    return endOf(transaction);
  }

  store(name: string): DeviceStore {
    return {
      getItem: (key) => this.#read<unknown>((values) => values.get([name, key])),
      setItem: (key, value) => this.#write((values) => values.put(value, [name, key])),
      removeItem: (key) => this.#write((values) => values.delete([name, key])),
      keys: async () => {
        const keys = await this.#read((values) => values.getAllKeys(allOf(name)));
        return keys.flatMap((key) => (Array.isArray(key) && typeof key[1] === "string" ? key[1] : []));
      },
      length: () => this.#read((values) => values.count(allOf(name))),
    };
  }

  /** All values of a store. */
  values(store: string): Promise<unknown[]> {
    return this.#read<unknown[]>((values) => values.getAll(allOf(store)));
  }

  /** Stores many values at once. */
  setItems(store: string, items: readonly (readonly [key: string, value: unknown])[]): Promise<void> {
    return this.#write((values) => {
      for (const [key, value] of items) values.put(value, [store, key]);
    });
  }

  removeItems(store: string, keys: readonly string[]): Promise<void> {
    return this.#write((values) => {
      for (const key of keys) values.delete([store, key]);
    });
  }

  /** Empties a store. */
  clear(store: string): Promise<void> {
    return this.#write((values) => values.delete(allOf(store)));
  }
}
