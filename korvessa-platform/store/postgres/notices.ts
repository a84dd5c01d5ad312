const CHANNEL = "korvessa_changes";
export const LISTEN_SQL = `LISTEN ${CHANNEL}`;
export const NOTIFY_SQL = `NOTIFY ${CHANNEL}`;

/**
 * In milliseconds. A notice wakes a connection of every server, and no two transactions with one can end together. So it is
 * a transaction of its own, and changes that follow each other closely share one.
 */
const EVERY = 10;

/** Notifies the others when there are changes. */
export class Notices {
  #isWanted = false;
  #at = -Infinity;
  #timer: NodeJS.Timeout | undefined;

  /** The function gives a notice, or answers false. */
  constructor(readonly give: () => Promise<boolean>) {}

  /** A request was carried out, which may have brought changes, or ended a transaction that kept a notice back. */
  answered(hasNews: boolean): void {
    this.#isWanted ||= hasNews;
    if (!this.#isWanted || this.#timer) return;
    const pause = this.#at + EVERY - performance.now();
    if (pause <= 0) void this.giveNow();
    else this.#timer = setTimeout(() => void this.giveNow(), pause);
  }

  async giveNow(): Promise<void> {
    clearTimeout(this.#timer);
    this.#timer = undefined;
    if (!this.#isWanted) return;
    this.#isWanted = false;
    this.#at = performance.now();
    if (!(await this.give())) this.#isWanted = true;
  }
}
