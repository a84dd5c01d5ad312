/** The two numbers that a thread shares with the one that has started it. */
const INSIDE = 0;
const IS_SHUT = 1;

/** Milliseconds between two looks whether the thread has come out. */
const LOOK_AGAIN = 2;
/** A process that ends waits no longer than this for a thread. */
const PATIENCE = 10_000;

/**
 * The way into the database's driver for a thread that will be ended. Whoever is ended within the driver takes the whole
 * process along: it creates values when a call returns, which a thread that ends no longer can. So the gate is shut
 * first; who comes to it then waits there for the end.
 */
export class ThreadGate {
  readonly #state: Int32Array;

  constructor(readonly memory = new SharedArrayBuffer(8)) {
    this.#state = new Int32Array(memory);
  }

  /** Makes a call of the driver in the thread. */
  pass<Result>(call: () => Result): Result {
    Atomics.add(this.#state, INSIDE, 1);
    try {
      if (Atomics.load(this.#state, IS_SHUT) === 0) return call();
    } finally {
      Atomics.sub(this.#state, INSIDE, 1);
      Atomics.notify(this.#state, INSIDE);
    }
    for (;;) Atomics.wait(this.#state, IS_SHUT, 1);
  }

  /** Resolves when the thread can be ended. */
  async shut(): Promise<void> {
    Atomics.store(this.#state, IS_SHUT, 1);
    while (Atomics.load(this.#state, INSIDE) > 0)
      await new Promise((resolve) => setTimeout(resolve, LOOK_AGAIN));
  }

  /** The same for a process that is ending and cannot wait for promises any more. */
  shutNow(): void {
    Atomics.store(this.#state, IS_SHUT, 1);
    const end = performance.now() + PATIENCE;
    for (let inside = 1; inside > 0 && performance.now() < end;) {
      inside = Atomics.load(this.#state, INSIDE);
      if (inside > 0) Atomics.wait(this.#state, INSIDE, inside, LOOK_AGAIN);
    }
  }
}
