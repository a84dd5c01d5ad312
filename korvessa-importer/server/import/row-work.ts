import { atWork } from "korvessa-importer/server/import/at-work";
import { noteStaying } from "korvessa-importer/server/import/called-off-seats";
import type { Outcome } from "korvessa-importer/server/import/context";
import type { Entry } from "korvessa-importer/server/import/entries";
import { toError } from "korvessa-importer/server/import/failures";
import { importRow, takeOut } from "korvessa-importer/server/import/import-record";
import { logCompletion, logRow, workAndLog } from "korvessa-importer/server/import/row-logs";
import type { RunList } from "korvessa-importer/server/import/read-list";
import { atomic } from "korvessa-platform/collection/tables";
import { currentStore } from "korvessa-platform/store/current";
import { attempt } from "korvessa-vendor/lodash";

/** While rows bring something new, every so many is compared all the same. */
const TRIED_ANEW = 10;

function importEntry({ record, fate, refusal, seats }: Entry, { model, context, read }: RunList): Outcome {
  if (refusal) throw refusal;
  const row = read(record);
  if (!seats) return importRow(row, fate, model, context);
  // A booking that is called off brings no session.
  if (!model.find(row, context)) return { how: "ignored" };
  const outcome = importRow(row, fate, model, context);
  return { ...outcome, notes: [...(outcome.notes ?? []), noteStaying(seats)] };
}

/** Writes what a row brings, all of it or nothing. */
export const writeEntry = (entry: Entry, list: RunList): Outcome =>
  atWork(() => atomic(() => importEntry(entry, list)));

/**
 * Brings the rows of a list one after the other. Each is compared first, which keeps nobody else from writing: of a list that comes
 * again most rows bring nothing new.
 */
export class RowWork {
  readonly #list: RunList;
  /** What has become of rows for which nothing was to be written. */
  readonly #settled = new Map<Entry, Outcome | Error>();
  #isNews = false;

  constructor(list: RunList) {
    this.#list = list;
  }

  compare(entry: Entry, index: number): void {
    // Rows that bring something new mostly follow each other, and have to be read again when they are written.
    if (this.#isNews && index % TRIED_ANEW !== 0) return;
    try {
      const outcome = currentStore().ifUnwritten(() => importEntry(entry, this.#list))?.result;
      this.#isNews = outcome === undefined;
      if (outcome) this.#settled.set(entry, outcome);
    } catch (error) {
      this.#settled.set(entry, toError(error));
    }
  }

  bring(entry: Entry): Outcome | Error {
    const settled = this.#settled.get(entry);
    this.#settled.delete(entry);
    return workAndLog(this.#list.run, entry.record, () => settled ?? this.#write(entry));
  }

  #write(entry: Entry): Outcome {
    const outcome = writeEntry(entry, this.#list);
    // A later row may be about the same record, and have been compared with what it was.
    if (outcome.how !== "ignored") this.#settled.clear();
    return outcome;
  }
}

/** Brings what needs all rows to be there: the people of sessions, and what belongs to them. */
export async function completeEntry(
  { record, fate, refusal }: Entry,
  { run, model, context, read }: RunList,
): Promise<void> {
  // A row that cannot be read has its log already.
  const row = attempt(read, record);
  if (row instanceof Error || fate !== "import" || refusal) return;
  try {
    const completion = await model.complete?.(row, context);
    if (completion) logCompletion(run, completion);
  } catch (error) {
    logRow(run, record, toError(error));
  }
}

/** Takes out what a row calls off. */
export const takeOutEntry = ({ record }: Entry, { run, model, context, read }: RunList): Outcome | Error =>
  workAndLog(run, record, () => atWork(() => atomic(() => takeOut(read(record), model, context))));
