import type { Cache } from "korvessa-platform/cache/cache";
import type { CachedTable } from "korvessa-platform/cache/cached-table";
import type { Replica, ReplicaMessage } from "korvessa-platform/client/replica";
import type { Document } from "korvessa-platform/documents/types";
import { type Fields, clone, isFields } from "korvessa-platform/ejson";

/** Fields of fields are merged; everything else, lists too, takes the place of what was there. */
function merge(present: unknown, incoming: unknown): unknown {
  if (incoming === undefined) return present;
  if (!isFields(present) || !isFields(incoming)) return incoming;
  const merged: Fields = { ...present };
  for (const [name, value] of Object.entries(incoming)) merged[name] = merge(present[name], value);
  return merged;
}

/** How the connection writes into one collection of the cache. */
export class CacheReplica implements Replica {
  constructor(
    readonly table: CachedTable,
    readonly cache: Cache,
  ) {}

  /** A reset spares what has come another way than by a subscription: those documents say so by `__noReset`. */
  begin(_size: number, reset: boolean): void {
    this.cache.pause();
    if (!reset) return;
    for (const document of this.table.select({ selector: {} }))
      if (!document["__noReset"]) this.table.put(document._id, undefined);
  }

  message(message: ReplicaMessage): void {
    const { id } = message;
    const present = this.table.read(id);
    switch (message.msg) {
      case "added":
        if (present) this.#warn("Expected not to find a document already present for an add");
        this.#put(id, present ? merge(present, message.fields) : message.fields);
        return;
      case "changed":
        if (present) this.#put(id, { ...present, ...message.fields });
        else this.#warn("Expected to find a document to change");
        return;
      case "removed":
        if (present) this.table.put(id, undefined);
        else this.#warn("Expected to find a document already present for removed");
        return;
      case "replace":
        if (present) this.#put(id, message.replace);
        return;
      default:
        throw new Error("I don't know how to deal with this message");
    }
  }

  /** The table keeps a copy without absent fields. */
  #put(id: string, fields: unknown): void {
    this.table.put(id, isFields(fields) ? clone({ ...fields, _id: id }) : undefined);
  }

  #warn(text: string): void {
    console.warn(text, this.table.name);
  }

  end(): void {
    this.cache.resume();
  }

  saveOriginals(): void {
    this.table.saveOriginals();
  }

  retrieveOriginals(): ReadonlyMap<string, Document | undefined> {
    return this.table.retrieveOriginals();
  }

  getDocument(id: string): Document | undefined {
    return this.table.read(id);
  }
}
