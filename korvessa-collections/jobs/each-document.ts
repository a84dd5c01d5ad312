import { currentTables } from "korvessa-platform/collection/tables";
import type { Document, Selector } from "korvessa-platform/documents/types";
import type { Job } from "korvessa-platform/jobs/job";
import { eachInBatches } from "korvessa-platform/store/batches";
import { Store } from "korvessa-platform/store/store";

/**
 * Does a job's work on all documents that match, a few at a time. One that is refused holds up none of the others;
 * the job fails afterwards, with the first refusal.
 */
export async function eachDocument(
  job: Job,
  collectionName: string,
  selector: Selector,
  work: (document: Document) => void,
): Promise<void> {
  const store = currentTables();
  if (!(store instanceof Store)) throw new Error("Only a server's store can be worked through");
  const refusals: unknown[] = [];
  await eachInBatches(store, collectionName, selector, (document) => {
    job.signal.throwIfAborted();
    try {
      work(document);
    } catch (error) {
      refusals.push(error);
    }
  });
  if (refusals.length > 0) throw refusals[0];
}
