/** What waits, by the network address that has brought it. Addresses take turns: none of them can hold up all others. */
export class Rotation<Item> {
  readonly #waiting = new Map<string, Item[]>();

  /** How much waits of one address. */
  countOf(address: string): number {
    return this.#waiting.get(address)?.length ?? 0;
  }

  add(address: string, item: Item): void {
    const items = this.#waiting.get(address);
    if (items) items.push(item);
    else this.#waiting.set(address, [item]);
  }

  /** The oldest of the address whose turn it is. */
  take(): Item | undefined {
    const [first] = this.#waiting;
    if (!first) return undefined;
    const [address, items] = first;
    const item = items.shift();
    this.#waiting.delete(address);
    if (items.length > 0) this.#waiting.set(address, items);
    return item;
  }
}
