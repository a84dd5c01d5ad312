/**
 * Reactive computations: a function that reads reactive sources runs again after one of them has changed.
 * Changes are gathered: all computations that they concern run once, in one flush after the current task.
 */

let current: Computation | undefined;
let waiting: Computation[] = [];
const afterwards: (() => void)[] = [];
let scheduled = false;
let isFlushing = false;

/** More rounds than this in one flush mean that computations keep waking each other. */
const MAX_RUNS = 10_000;

export type ComputationOptions = Readonly<{
  /** Takes an error of a later run. Without it the error is thrown in a task of its own and the computation goes on. */
  onError?: (error: unknown) => void;
  /** Runs instead of the shared flush, for those who gather changes in their own rhythm. */
  schedule?: (rerun: () => void) => void;
}>;

export class Computation {
  firstRun = true;
  stopped = false;
  invalidated = false;
  /** What it has read since its run began. */
  #sources: Dependency[] = [];
  #cleanups: (() => void)[] = [];
  readonly #stops: (() => void)[] = [];

  constructor(
    readonly run: (computation: Computation) => void,
    readonly options: ComputationOptions = {},
  ) {
    const parent = current;
    parent?.onInvalidate(() => this.stop());
    try {
      this.#compute();
    } catch (error) {
      this.stop();
      throw error;
    }
    this.firstRun = false;
  }

  #compute(): void {
    this.invalidated = false;
    runIn(this, () => this.run(this));
  }

  /** Called once, before the next run or at the end, whichever comes first. */
  onInvalidate(cleanup: () => void): void {
    if (this.invalidated || this.stopped) cleanup();
    else this.#cleanups.push(cleanup);
  }

  /** Stays with a source until the next run, or until the end. */
  read(source: Dependency): void {
    if (this.invalidated || this.stopped) source.leave(this);
    else this.#sources.push(source);
  }

  onStop(callback: () => void): void {
    if (this.stopped) callback();
    else this.#stops.push(callback);
  }

  invalidate(): void {
    if (this.invalidated || this.stopped) return;
    this.invalidated = true;
    // One change can concern ten thousand computations: those that are not run at once are not cleaned up at once.
    if (this.options.schedule) this.options.schedule(() => this.rerun());
    else {
      this.#cleanUp();
      waiting.push(this);
      scheduleFlush();
    }
  }

  /** Runs again if something has changed since the last run. */
  rerun(): void {
    if (!this.invalidated || this.stopped) return;
    this.#cleanUp();
    try {
      this.#compute();
    } catch (error) {
      if (this.options.onError) this.options.onError(error);
      else
        queueMicrotask(() => {
          throw error;
        });
    }
  }

  stop(): void {
    if (this.stopped) return;
    this.stopped = true;
    this.#cleanUp();
    for (const callback of this.#stops) callback();
  }

  #cleanUp(): void {
    const [sources, cleanups] = [this.#sources, this.#cleanups];
    [this.#sources, this.#cleanups] = [[], []];
    nonreactive(() => {
      for (const source of sources) source.leave(this);
      for (const cleanup of cleanups) cleanup();
    });
  }
}

function runIn<Result>(computation: Computation | undefined, work: () => Result): Result {
  const previous = current;
  current = computation;
  try {
    return work();
  } finally {
    current = previous;
  }
}

/** Runs the function now and again whenever something that it has read changes. Ends with an enclosing computation. */
export const autorun = (run: (computation: Computation) => void, options?: ComputationOptions): Computation =>
  new Computation(run, options);

/** Reads without a dependency, and starts computations that do not end with the enclosing one. */
export const nonreactive = <Result>(work: () => Result): Result => runIn(undefined, work);

export const currentComputation = (): Computation | undefined => current;

/** True while code runs whose reads are watched. */
export const isReactive = (): boolean => current !== undefined;

/** Who wants to hear of a change. */
export type Dependent = Readonly<{ invalidate(): void }>;

/** A source that computations can depend on. Ten thousand readers keep some each: it is as small as it can be. */
export class Dependency {
  readonly #dependents = new Set<Dependent>();

  /** Makes the current computation depend on this source. Answers whether it did not before. */
  depend(computation = current): boolean {
    if (!computation || this.#dependents.has(computation)) return false;
    this.#dependents.add(computation);
    computation.read(this);
    return true;
  }

  /** Tells somebody else than a computation of each change, until they leave. */
  join(dependent: Dependent): void {
    this.#dependents.add(dependent);
  }

  leave(dependent: Dependent): void {
    if (this.#dependents.delete(dependent) && this.#dependents.size === 0) this.unused();
  }

  /** The last dependent has left. */
  protected unused(): void {}

  changed(): void {
    for (const dependent of [...this.#dependents]) dependent.invalidate();
  }

  hasDependents(): boolean {
    return this.#dependents.size > 0;
  }
}

function scheduleFlush(): void {
  if (scheduled) return;
  scheduled = true;
  queueMicrotask(flush);
}

/** Runs everything that waits, now. */
export function flush(): void {
  scheduled = true;
  isFlushing = true;
  try {
    for (let runs = 0; waiting.length > 0 || afterwards.length > 0; runs++) {
      if (runs > MAX_RUNS) {
        waiting = [];
        throw new Error("Reactive computations keep changing what they read");
      }
      const next = waiting.shift();
      if (next) next.rerun();
      else afterwards.shift()?.();
    }
  } finally {
    scheduled = false;
    isFlushing = false;
  }
}

/**
 * Brings everything up to date that waits, for who is about to use it. Answers whether it is: while computations run, some
 * have yet to hear of the others.
 */
export function settle(): boolean {
  if (isFlushing) return false;
  if (scheduled) flush();
  return true;
}

/** Runs once, when all that waits now has run. */
export function afterFlush(task: () => void): void {
  afterwards.push(task);
  scheduleFlush();
}
