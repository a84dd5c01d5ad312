import { Dependency } from "korvessa-platform/reactivity/computation";

/** One value that computations can depend on. Setting an equal value wakes nobody. */
export class ReactiveVariable<T> extends Dependency {
  #value: T;

  constructor(
    value: T,
    readonly equals: (one: T, other: T) => boolean = Object.is,
  ) {
    super();
    this.#value = value;
  }

  get(): T {
    this.depend();
    return this.#value;
  }

  set(value: T): void {
    if (this.equals(this.#value, value)) return;
    this.#value = value;
    this.changed();
  }
}
