/**
 * What waits, by the network address that has brought it. Addresses take turns: none of them can hold up all others. Of one
 * address, what has a lower rank comes first.
 */
export class Rotation<Item> {
  readonly #waiting = new Map<string, Item[][]>();

  /** How much of one address comes before something new of this rank. */
  countBefore(address: string, rank = 0): number {
    const lines = this.#waiting.get(address) ?? [];
    return lines.slice(0, rank + 1).reduce((sum, { length }) => sum + length, 0);
  }

  add(address: string, item: Item, rank = 0): void {
    const lines = this.#waiting.get(address) ?? [];
    while (lines.length <= rank) lines.push([]);
    lines[rank]?.push(item);
    this.#waiting.set(address, lines);
  }

  /** The oldest of the address whose turn it is, or the newest. */
  take(isNewest = false): Item | undefined {
    const [first] = this.#waiting;
    if (!first) return undefined;
    const [address, lines] = first;
    const line = lines.find(({ length }) => length > 0);
    const item = isNewest ? line?.pop() : line?.shift();
    this.#waiting.delete(address);
    if (lines.some(({ length }) => length > 0)) this.#waiting.set(address, lines);
    return item;
  }
}
