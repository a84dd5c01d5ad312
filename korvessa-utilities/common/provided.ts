/**
 * Something that this layer needs at call time and only a later layer has. The later module hands it in when it
 * loads, so that neither imports the other in a circle.
 */
export class Provided<Value> {
  #value: Value | undefined;

  constructor(readonly name: string) {}

  provide(value: Value): void {
    this.#value = value;
  }

  /** Nothing in a process that does without the later layer. */
  find(): Value | undefined {
    return this.#value;
  }

  get(): Value {
    if (this.#value === undefined) throw new Error(`Nothing has provided ${this.name}`);
    return this.#value;
  }
}
