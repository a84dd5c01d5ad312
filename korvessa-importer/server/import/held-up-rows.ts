import type { Outcome } from "korvessa-importer/server/import/context";
import type { Entry } from "korvessa-importer/server/import/entries";
import { notePicture } from "korvessa-importer/server/import/pictures";
import { logArrival, logRow } from "korvessa-importer/server/import/row-logs";
import { writeEntry } from "korvessa-importer/server/import/row-work";
import type { RunList } from "korvessa-importer/server/import/read-list";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { othersTurn } from "korvessa-platform/turns";
import type { ImportRunLog } from "korvessa-schema/models/data-import/import-run-log/import-run-log";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { attempt } from "korvessa-vendor/lodash";

type Log = ImportRunLog & Readonly<{ _id: string }>;

/** So often rows are tried again in all: of thousands that wait for each other some come with the next import. */
const MOST_TRIES = 10_000;

/**
 * Rows that only another one may have held up: a session moves with its talks, an address passes to another person. They are those
 * that were refused, and those that have come without their address.
 */
export class HeldUpRows {
  readonly #list: RunList;
  /** The records, as texts, whose address was somebody else's, who may have left it since. */
  readonly #waiting = new Set<string>();

  constructor(list: RunList) {
    this.#list = list;
  }

  /** Hears what has become of a row. */
  note({ record }: Entry, outcome: Outcome | Error): void {
    if (!(outcome instanceof Error) && outcome.isWaiting) this.#waiting.add(JSON.stringify(record));
  }

  /** Tries them again for as long as some of them come. Answers those that have. */
  async tryAgain(signal: AbortSignal): Promise<readonly Entry[]> {
    const came: Entry[] = [];
    let isMoving = true;
    for (let round = 0, tries = 0; isMoving && tries < MOST_TRIES; round++) {
      const logs = this.#findLogs();
      // Each may have made room for the one before it: hours that follow each other move from the last one on.
      const some = await this.#tryEach(round % 2 === 0 ? logs : logs.toReversed(), signal);
      came.push(...some);
      isMoving = some.length > 0;
      tries += logs.length;
    }
    return came;
  }

  #findLogs(): readonly Log[] {
    const { _id: importRunId, communityId } = this.#list.run;
    const isWaiting = { inputRowRaw: { $in: [...this.#waiting] } };
    const isHeldUp = this.#waiting.size > 0 ? { $or: [{ errored: true }, isWaiting] } : { errored: true };
    return getCollection(COLLECTIONS_NAMES.IMPORT_RUN_LOGS)
      .find({ importRunId, communityId, ...isHeldUp })
      .fetch();
  }

  async #tryEach(logs: readonly Log[], signal: AbortSignal): Promise<readonly Entry[]> {
    if (logs.length === 0) return [];
    const open = this.#list.staying.filter(({ fate, refusal }) => fate === "import" && !refusal);
    const byText = new Map(open.map((entry) => [JSON.stringify(entry.record), entry]));
    const came: Entry[] = [];
    for (const log of logs) {
      await othersTurn();
      signal.throwIfAborted();
      const entry = byText.get(log.inputRowRaw);
      if (entry && this.#try(entry, log)) came.push(entry);
    }
    return came;
  }

  /** Answers whether a row has come. */
  #try(entry: Entry, log: Log): boolean {
    const { run } = this.#list;
    const outcome = attempt(writeEntry, entry, this.#list);
    if (outcome instanceof Error) return false;
    if (this.#waiting.has(log.inputRowRaw)) {
      if (outcome.isWaiting || outcome.how === "ignored") return false;
      this.#waiting.delete(log.inputRowRaw);
      logArrival(run, log, outcome);
      return true;
    }
    atomic(() => {
      getCollection(COLLECTIONS_NAMES.IMPORT_RUN_LOGS).remove(log._id);
      logRow(run, entry.record, outcome);
    });
    notePicture(run, outcome);
    return true;
  }
}
