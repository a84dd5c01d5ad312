/**
 * Tells the values that only come back from those that are new. A form may hand a value back when more has been typed
 * already: taking it for another text would undo what was typed since, and move the caret.
 */
export class Echoes {
  #expected: (string | null)[] = [];

  expect(value: string | null): void {
    this.#expected.push(value);
  }

  /** Whether a value was written here: it is the present one, or one that was reported and has not come back yet. */
  isEcho(value: string | null, present: string | null): boolean {
    const index = value === present ? this.#expected.length - 1 : this.#expected.indexOf(value);
    this.#expected = this.#expected.slice(index + 1);
    return value === present || index >= 0;
  }
}
