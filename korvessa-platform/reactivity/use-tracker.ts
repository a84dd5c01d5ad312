import { type Computation, autorun, nonreactive } from "korvessa-platform/reactivity/computation";
import { useEffect, useReducer, useState } from "korvessa-vendor/react";

/** A component that was drawn but never shown gives back what it follows after this time. */
const ABANDONED = 2000;

/** A value, and whether what it was read from has changed since. */
class Reading<Value> {
  readonly value: Value;
  readonly #computation: Computation;
  readonly #abandoned: ReturnType<typeof setTimeout>;
  #changed: (() => void) | undefined;

  constructor(read: () => Value) {
    let result = (): Value => {
      throw new Error("The value was not read");
    };
    this.#computation = nonreactive(() =>
      autorun((computation) => {
        if (computation.firstRun) {
          const value = read();
          result = () => value;
        } else {
          computation.stop();
          this.#changed?.();
        }
      }),
    );
    this.value = result();
    this.#abandoned = setTimeout(() => this.#computation.stop(), ABANDONED);
  }

  get isOutdated(): boolean {
    return this.#computation.stopped || this.#computation.invalidated;
  }

  /** Calls back when the value must be read again, which may be at once. */
  follow(changed: () => void): () => void {
    clearTimeout(this.#abandoned);
    if (this.#computation.stopped) changed();
    else this.#changed = changed;
    return () => {
      this.#changed = undefined;
      this.#computation.stop();
    };
  }
}

/** The latest reading of one component. */
class Tracker<Value> {
  #reading: Reading<Value> | undefined;
  #dependencies: readonly unknown[] = [];

  read(
    read: () => Value,
    dependencies: readonly unknown[] | undefined,
    drawAgain: () => void,
  ): Reading<Value> {
    const isSame =
      dependencies?.length === this.#dependencies.length &&
      dependencies.every((dependency, index) => Object.is(dependency, this.#dependencies[index]));
    if (this.#reading && isSame) {
      if (this.#reading.isOutdated) this.#reading = this.#readAgain(this.#reading, read, drawAgain);
    } else this.#reading = new Reading(read);
    this.#dependencies = dependencies ?? [];
    return this.#reading;
  }

  /** What is seen stays until the code has arrived that its next value needs, and does not vanish meanwhile. */
  #readAgain(last: Reading<Value>, read: () => Value, drawAgain: () => void): Reading<Value> {
    try {
      return new Reading(read);
    } catch (thrown) {
      if (!(thrown instanceof Promise)) throw thrown;
      void thrown.then(drawAgain, drawAgain);
      return last;
    }
  }
}

/**
 * The value of a function that reads reactive sources. The component is drawn again when one of them changes.
 * With dependencies the function runs again only when these change too, without them at each drawing.
 */
export function useTracker<Value>(read: () => Value, dependencies?: readonly unknown[]): Value {
  const [tracker] = useState(() => new Tracker<Value>());
  const [, drawAgain] = useReducer((count: number) => count + 1, 0);
  const reading = tracker.read(read, dependencies, drawAgain);
  useEffect(() => reading.follow(drawAgain), [reading]);
  return reading.value;
}
