import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { isFields } from "korvessa-platform/ejson";

type Receive = (terms: object, result: unknown) => void;

const receivers = new Map<string, Receive>();

/** Says what becomes of a method's answers, when they are not documents by the names of their collections. */
export function receiveAnswersOf(methodName: string, receive: Receive): void {
  receivers.set(methodName, receive);
}

/**
 * Puts documents where screens read them: {`notifications`: [{`_id`, …}]}. They have not come by a subscription,
 * so they say that a new connection must leave them there.
 */
function keepDocuments(result: unknown): void {
  if (!isFields(result)) return;
  atomic(() => {
    for (const [name, documents] of Object.entries(result)) {
      if (!Array.isArray(documents)) continue;
      const { table } = getCollection(name);
      for (const document of documents) {
        if (!isFields(document) || typeof document["_id"] !== "string") continue;
        const { _id, ...fields } = document;
        table.remove({ _id });
        table.insert({ ...fields, _id: document["_id"], __noReset: true });
      }
    }
  });
}

export const receive = (methodName: string, terms: object, result: unknown): void =>
  (receivers.get(methodName) ?? ((_, answer) => keepDocuments(answer)))(terms, result);
