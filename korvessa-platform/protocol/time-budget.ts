import { standstill } from "korvessa-platform/standstill";

/** In milliseconds of the server's time. A page that opens, and all it asks for, needs a tenth. */
const AT_ONCE = 1000;

/** Of each further millisecond that passes. */
const SHARE = 0.25;

/** How much of the server's time one connection may take up: whoever asks for more has to wait, and nobody else. */
export class TimeBudget {
  #left = AT_ONCE;
  #countedAt = performance.now();

  /** Does a piece of the connection's work. */
  spend<Result>(work: () => Result): Result {
    const now = () => performance.now() - standstill();
    const start = now();
    try {
      return work();
    } finally {
      this.#left -= now() - start;
    }
  }

  /** The milliseconds until the connection's next message may be taken. */
  get wait(): number {
    const now = performance.now();
    this.#left = Math.min(AT_ONCE, this.#left + SHARE * (now - this.#countedAt));
    this.#countedAt = now;
    return Math.max(0, -this.#left / SHARE);
  }
}
