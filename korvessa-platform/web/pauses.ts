import { monitorEventLoopDelay } from "node:perf_hooks";

/** Each look wakes the process. */
const RESOLUTION = 25;
const MINUTE = 60_000;
const NANOSECONDS = 1e6;

/** Measures how long the process's other work had to wait while one piece of it ran. */
export class PauseMeter {
  readonly #histogram = monitorEventLoopDelay({ resolution: RESOLUTION });
  readonly #timer = setInterval(() => this.#turn(), MINUTE).unref();
  #lastMinute = 0;

  constructor() {
    this.#histogram.enable();
  }

  #current(): number {
    return Math.max(0, Math.round(this.#histogram.max / NANOSECONDS) - RESOLUTION);
  }

  #turn(): void {
    this.#lastMinute = this.#current();
    this.#histogram.reset();
  }

  /** The longest pause of the last minute or two, in milliseconds. */
  longest(): number {
    return Math.max(this.#current(), this.#lastMinute);
  }

  stop(): void {
    clearInterval(this.#timer);
    this.#histogram.disable();
  }
}
