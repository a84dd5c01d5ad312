import type { Entry } from "korvessa-importer/server/import/entries";
import type { Task } from "korvessa-importer/server/import/run-import";
import type { RunList } from "korvessa-importer/server/import/read-list";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import { getCollection } from "korvessa-platform/collection/registry";
import { inBatches } from "korvessa-platform/store/batches";
import { currentStore } from "korvessa-platform/store/current";
import { othersTurn } from "korvessa-platform/turns";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

type Writing = Readonly<{
  /** Under this name it goes on after a stop. */
  name: string;
  work: (entry: Entry) => void;
  prepare?: (entry: Entry, index: number) => void;
}>;

/** Goes through the entries of a list, as long as nobody stops it and its event is there, and tells how far it is. */
export class Walk {
  readonly #list: RunList;
  readonly #task: Task;
  readonly #total: number;
  #done = 0;

  constructor(list: RunList, task: Task) {
    const { staying, going, model } = list;
    this.#list = list;
    this.#task = task;
    this.#total = staying.length * (model.complete ? 2 : 1) + going.length;
  }

  /** In short turns, between which others write. */
  async write(entries: readonly Entry[], { name, work, prepare }: Writing): Promise<void> {
    const { length } = this.#task;
    const one = (entry: Entry): void => {
      this.#requireEvent();
      work(entry);
      this.#tell();
    };
    await inBatches(currentStore(), entries, one, {
      mark: `${name} ${this.#list.run._id}`,
      ...(prepare && { prepare }),
      ...(length !== undefined && { length }),
    });
  }

  /** For what takes long. */
  async wait(entries: readonly Entry[], work: (entry: Entry) => Promise<void>): Promise<void> {
    for (const entry of entries) {
      this.#requireEvent();
      await work(entry);
      this.#tell();
      await othersTurn();
    }
  }

  /** An event can be removed while thousands of rows come into it. */
  #requireEvent(): void {
    this.#task.signal.throwIfAborted();
    const { communityId } = this.#list.run;
    const { COMMUNITIES } = COLLECTIONS_NAMES;
    if (!getCollection(COMMUNITIES).findOne(communityId, { fields: { _id: 1 } }))
      throw new ImporterError("Event Gone", "The event was removed");
  }

  #tell(): void {
    this.#task.onProgress?.(++this.#done, this.#total);
  }
}
