import { _console } from "korvessa-utilities/common/console";
import { debounce } from "korvessa-vendor/lodash";

/** How long a behaviour that was done is still repeated when the list is drawn again: pictures may have moved it. */
const SETTLING = 300;

/** Runs a list's own operations. Each runs after what has called it, and again until it says that it is done. */
export class Behaviors {
  readonly #perform: (name: string, argument: unknown) => boolean;
  readonly #arguments = new Map<string, unknown>();
  /** What was asked for last. */
  #wanted: string | undefined;
  #pending: string | undefined;
  readonly #settle = debounce(() => (this.#pending = undefined), SETTLING);

  constructor(perform: (name: string, argument: unknown) => boolean) {
    this.#perform = perform;
  }

  get isPending(): boolean {
    return this.#pending !== undefined;
  }

  run(name: string, argument: unknown): void {
    this.#arguments.set(name, argument);
    this.#wanted = name;
    this.#try(name);
  }

  /** To be called when the list has been drawn. */
  goOn(): void {
    if (this.#pending) this.#try(this.#pending);
  }

  end(): void {
    this.#settle.cancel();
  }

  /** It gets what it was called with last. */
  #try(name: string): void {
    setTimeout(() => {
      let isDone = false;
      try {
        isDone = this.#perform(name, this.#arguments.get(name));
      } catch (error) {
        _console.warn(`The list cannot do "${name}" yet`, error);
      }
      if (isDone) return this.#settle();
      // What was done before neither ends this waiting nor takes its place.
      this.#settle.cancel();
      this.#pending = this.#wanted;
    });
  }
}
