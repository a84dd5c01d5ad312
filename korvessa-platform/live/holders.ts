const NOBODY: readonly never[] = [];

/** Who holds which document, so that its changes find them. Ten thousand people hold some each. */
export class Holders<Holder> {
  readonly #byId = new Map<string, Holder[]>();

  of(id: string): readonly Holder[] {
    return this.#byId.get(id) ?? NOBODY;
  }

  add(id: string, holder: Holder): void {
    const holders = this.#byId.get(id);
    if (holders) holders.push(holder);
    else this.#byId.set(id, [holder]);
  }

  delete(id: string, holder: Holder): void {
    const holders = this.#byId.get(id);
    if (!holders) return;
    if (holders.length === 1 && holders[0] === holder) this.#byId.delete(id);
    else holders.splice(holders.indexOf(holder), 1);
  }
}
