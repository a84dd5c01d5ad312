import { BeginAnewError } from "korvessa-platform/collection/table";
import type { Document, Selector } from "korvessa-platform/documents/types";
import type { Job } from "korvessa-platform/jobs/job";
import { eachInBatches } from "korvessa-platform/store/batches";
import { currentStore } from "korvessa-platform/store/current";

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
  const refusals = new Map<string, unknown>();
  await eachInBatches(currentStore(), collectionName, selector, (document) => {
    job.signal.throwIfAborted();
    refusals.delete(document._id);
    try {
      work(document);
    } catch (error) {
      if (error instanceof BeginAnewError) throw error;
      refusals.set(document._id, error);
    }
  });
  for (const refusal of refusals.values()) throw refusal;
}
