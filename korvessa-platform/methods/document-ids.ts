import { currentInvocation } from "korvessa-platform/methods/invocation";
import { randomId } from "korvessa-platform/random";

/**
 * An id for a new document. Inside a method whose client has already run it ahead, the server comes to the
 * ids that the client has drawn, so what the client shows need not be exchanged for the stored document.
 */
export const newDocumentId = (collection: string | null): string =>
  currentInvocation()?.documentIds?.next(collection ?? "") ?? randomId();
