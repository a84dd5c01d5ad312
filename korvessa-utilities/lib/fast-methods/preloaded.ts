import type { Replica, Replicas } from "korvessa-platform/client/replica";
import { currentTables } from "korvessa-platform/collection/tables";
import { isFields } from "korvessa-platform/ejson";
import { keepDocuments } from "korvessa-utilities/lib/keep-documents";

/** What has come with the page and not yet over the connection: the ids by the names of their collections. */
const preloaded = new Map<string, Set<string>>();

/** Says which documents of a collection have come another way, until the connection has brought newer ones. */
export function notePreloaded(name: string, ids: Iterable<string>): void {
  preloaded.set(name, new Set([...(preloaded.get(name) ?? []), ...ids]));
}

/** Whether a document is still the one that has come another way: it may be older than the server's. */
export const isPreloaded = (name: string, id: string): boolean => preloaded.get(name)?.has(id) === true;

const idOf = (document: unknown): string => String(isFields(document) && document["_id"]);

/**
 * Puts documents that have come with the page, or in its place, where screens read them, until the connection has
 * brought newer ones. What is there already stays.
 */
export function keepPreloaded(byCollection: unknown): void {
  if (!isFields(byCollection)) return;
  for (const [name, documents] of Object.entries(byCollection)) {
    if (!Array.isArray(documents)) continue;
    const table = currentTables().open(name);
    const missing = documents.filter((one) => table.count({ selector: { _id: idOf(one) } }) === 0);
    keepDocuments({ [name]: missing });
    notePreloaded(name, missing.map(idOf));
  }
}

/** Lets each document that the connection brings take the place of the one that came with the page. */
export const replacingPreloaded = ({ open, names }: Replicas): Replicas => ({
  names,
  open(name) {
    const replica = open(name);
    const waiting = preloaded.get(name);
    if (!waiting?.size) return replica;
    const replacing: Replica = {
      begin: (size, reset) => replica.begin(size, reset),
      message(message) {
        const { msg, id } = message;
        if (msg === "added" && waiting.delete(id) && replica.getDocument(id))
          replica.message({ msg: "removed", id });
        replica.message(message);
      },
      end: () => replica.end(),
      saveOriginals: () => replica.saveOriginals(),
      retrieveOriginals: () => replica.retrieveOriginals(),
      getDocument: (id) => replica.getDocument(id),
    };
    return replacing;
  },
});

/** The initial data are here: what only the page knows is gone on the server. */
export function dropPreloaded(): void {
  for (const [name, ids] of preloaded) {
    if (ids.size > 0)
      currentTables()
        .open(name)
        .remove({ _id: { $in: [...ids] } });
  }
  preloaded.clear();
}
