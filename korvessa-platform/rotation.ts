/** What waits in several lines, as one for each network address. They take turns: none of them can hold up all others. */
export class Rotation<Item> {
  readonly #waiting = new Map<string, Item[]>();

  get isEmpty(): boolean {
    return this.#waiting.size === 0;
  }

  count(line: string): number {
    return this.#waiting.get(line)?.length ?? 0;
  }

  add(line: string, item: Item): void {
    const items = this.#waiting.get(line) ?? [];
    items.push(item);
    this.#waiting.set(line, items);
  }

  /** The oldest of the line whose turn it is, or the newest. */
  take(isNewest = false): Item | undefined {
    const [first] = this.#waiting;
    if (!first) return undefined;
    const [line, items] = first;
    const item = isNewest ? items.pop() : items.shift();
    this.#waiting.delete(line);
    if (items.length > 0) this.#waiting.set(line, items);
    return item;
  }
}
