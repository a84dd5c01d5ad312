import type { Entry } from "korvessa-importer/server/import/entries";
import { HeldUpRows } from "korvessa-importer/server/import/held-up-rows";
import { removeLeftovers } from "korvessa-importer/server/import/leftovers";
import { compareWithLast } from "korvessa-importer/server/import/losses";
import { noteMissing } from "korvessa-importer/server/import/missing";
import { refuseUnnamed } from "korvessa-importer/server/import/question";
import { completeEntry, RowWork, takeOutEntry } from "korvessa-importer/server/import/row-work";
import type { Task } from "korvessa-importer/server/import/run-import";
import type { RunList } from "korvessa-importer/server/import/read-list";
import { Walk } from "korvessa-importer/server/import/walk";
import { getCollection } from "korvessa-platform/collection/registry";
import type { ImportJob } from "korvessa-schema/models/data-import/import-job/import-job";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { IMPORT_JOB_DATA_SOURCES } from "korvessa-utilities/constants/data-import";

/**
 * Refuses a file that may be another list than it seems, and one that would take away most of what there is. Answers the notes of
 * those for whom and for what there is no row any more.
 */
async function checkList(
  { run, model, context }: RunList,
  { dataSource, fileInfo }: ImportJob,
): Promise<readonly string[]> {
  const isUnnamed = dataSource === IMPORT_JOB_DATA_SOURCES.FILE_UPLOAD && !fileInfo?.list;
  if (isUnnamed) await refuseUnnamed(model.find, context);
  return compareWithLast(context, run.importSettings?.acceptsLosses === true);
}

/** Imports a list, step by step. Answers for whom and for what it has no row any more. */
export async function importList(list: RunList, job: ImportJob, task: Task): Promise<readonly string[]> {
  const { run, model, context, staying, going } = list;
  const { signal } = task;
  const complete = (entry: Entry): Promise<void> => completeEntry(entry, list);
  const walk = new Walk(list, task);
  const heldUp = new HeldUpRows(list);
  /** After a stop the run goes on with the step in which it was. */
  const known = run.lastJsonContentIdx ?? -1;
  const note = (lastJsonContentIdx: number): void =>
    void getCollection(COLLECTIONS_NAMES.IMPORT_RUNS).update(run._id, { $set: { lastJsonContentIdx } });

  let missing: readonly string[] = [];
  if (known < 0) {
    missing = await checkList(list, job);
    note(0);
  }
  if (known < staying.length) {
    const rows = new RowWork(list);
    await walk.write(staying, {
      name: "bring",
      prepare: (entry, index) => rows.compare(entry, index),
      work: (entry) => heldUp.note(entry, rows.bring(entry)),
    });
    note(staying.length);
  }
  await heldUp.tryAgain(signal);
  if (model.complete) await walk.wait(staying, complete);
  if (going.length > 0) {
    const all = staying.length + going.length;
    if (known < all) {
      await walk.write(going, { name: "take out", work: (entry) => void takeOutEntry(entry, list) });
      note(all);
    }
    // What went has left its address or its time to others.
    for (const entry of await heldUp.tryAgain(signal)) await complete(entry);
  }
  removeLeftovers(list);
  return noteMissing(missing, context);
}
