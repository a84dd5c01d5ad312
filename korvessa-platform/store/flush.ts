import { type FileHandle, open } from "node:fs/promises";
import { dirname } from "node:path";
import { letPass } from "korvessa-platform/turns";

/** Somebody who never stops writing keeps a store from closing for so many flushes. */
const MOST_ROUNDS = 50;

/**
 * Brings the write-ahead log onto the disk, for all who wait at once: whoever asks while a flush is running
 * shares the next one, since the present one may have missed their writes.
 */
export class Flush {
  #log: FileHandle | undefined;
  #running: Promise<void> | undefined;
  #next: Promise<void> | undefined;
  #isDone = true;

  constructor(readonly file: string) {}

  /** Says that there is something new to flush. */
  written(): void {
    this.#isDone = false;
  }

  /** Resolves when all that was written before is on the disk. */
  wait(): Promise<void> {
    if (this.#next) return this.#next;
    if (this.#running) {
      this.#next = this.#running.then(() => this.#start());
      return this.#next;
    }
    return this.#isDone ? Promise.resolve() : this.#start();
  }

  /**
   * After a failed flush nobody can tell what has reached the disk, and a second one would report success. So
   * the failed one stays the running one, and all who follow learn its error.
   */
  #start(): Promise<void> {
    this.#next = undefined;
    this.#running = this.#flush().then(() => {
      this.#running = undefined;
    });
    letPass(this.#running);
    return this.#running;
  }

  async #flush(): Promise<void> {
    // The calls that came in together are all answered before the flush begins.
    await new Promise((resolve) => setImmediate(resolve));
    this.#isDone = true;
    this.#log ??= await this.#open();
    await this.#log.datasync();
  }

  async #open(): Promise<FileHandle> {
    const folder = await open(dirname(this.file), "r");
    try {
      await folder.sync();
    } finally {
      await folder.close();
    }
    return open(`${this.file}-wal`, "r");
  }

  async close(): Promise<void> {
    let rounds = 0;
    do {
      await this.wait();
      const log = this.#log;
      // Whoever writes while it closes opens it anew.
      this.#log = undefined;
      await log?.close();
    } while ((this.#log || this.#running) && ++rounds < MOST_ROUNDS);
  }
}
