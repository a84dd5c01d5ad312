import { atomic, currentTables } from "korvessa-platform/collection/tables";
import { isFields } from "korvessa-platform/ejson";

/**
 * Puts documents where the browser's screens read them, by the names of their collections. They have not come by
 * a subscription, so they are marked as what a new connection must leave there.
 */
export function keepDocuments(byCollection: unknown): void {
  if (!isFields(byCollection)) return;
  atomic(() => {
    for (const [name, documents] of Object.entries(byCollection)) {
      if (!Array.isArray(documents)) continue;
      const table = currentTables().open(name);
      for (const document of documents) {
        const _id = isFields(document) ? document["_id"] : undefined;
        if (typeof _id !== "string") continue;
        table.remove({ _id });
        table.insert({ ...document, _id, __noReset: true });
      }
    }
  });
}
