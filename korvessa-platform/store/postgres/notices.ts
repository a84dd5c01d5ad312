const CHANNEL = "korvessa_changes";
export const LISTEN_SQL = `LISTEN ${CHANNEL}`;
/** Says who has written: they know of their own changes already. */
export const notifySql = (writer: string): string => `NOTIFY ${CHANNEL}, '${writer}'`;

/**
 * In milliseconds. A notice wakes a connection of every server, and no two transactions with one can end together. So it is
 * a transaction of its own, and whoever gets one looks by themselves for some time: what is written then needs none.
 */
const EVERY = 100;
export const LOOKS_FOR = 2 * EVERY;

/** Notifies the others when there are changes, unless they are looking. */
export class Notices {
  #isWanted = false;
  #at = -Infinity;

  /** The function gives a notice, or answers false. */
  constructor(readonly give: () => Promise<boolean>) {}

  /** A request was carried out, which may have brought changes, or ended a transaction that kept a notice back. */
  answered(hasNews: boolean): void {
    this.#isWanted ||= hasNews && performance.now() >= this.#at + EVERY;
    void this.giveNow();
  }

  async giveNow(): Promise<void> {
    if (!this.#isWanted) return;
    this.#isWanted = false;
    const before = this.#at;
    this.#at = performance.now();
    if (await this.give()) return;
    this.#at = before;
    this.#isWanted = true;
  }
}
