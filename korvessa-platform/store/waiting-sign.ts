import { closeSync, constants, openSync, readSync, writeSync } from "node:fs";
import { randomBytes } from "node:crypto";

const SIZE = 8;

/**
 * Tells a process that writes in batches that others wait for the database: a few bytes in a file beside it, which
 * whoever waits changes each time that they look in vain.
 */
export class WaitingSign {
  readonly #file: number;
  readonly #bytes = Buffer.alloc(SIZE);
  #seen = "";

  constructor(database: string) {
    this.#file = openSync(`${database}-waiting`, constants.O_RDWR | constants.O_CREAT, 0o600);
    this.isRaised();
  }

  raise(): void {
    writeSync(this.#file, randomBytes(SIZE), 0, SIZE, 0);
  }

  /** Whether somebody has waited since this was last asked. */
  isRaised(): boolean {
    readSync(this.#file, this.#bytes, 0, SIZE, 0);
    const present = this.#bytes.toString("latin1");
    const isNew = present !== this.#seen;
    this.#seen = present;
    return isNew;
  }

  close(): void {
    closeSync(this.#file);
  }
}
