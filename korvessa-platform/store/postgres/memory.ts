/** In characters: what is read lately by one process, most of it within a few seconds. */
const LARGEST = 64_000_000;
const LARGEST_TEXT = 100_000;

/**
 * The texts of documents that this process has read lately, by collection and id. Whoever changes one has it dropped:
 * this process at once, others as soon as their change is heard of.
 */
export class Memory {
  readonly #texts = new Map<string, string>();
  #size = 0;

  static #key = (collection: string, id: string): string => `${collection} ${id}`;

  find(collection: string, id: string): string | undefined {
    return this.#texts.get(Memory.#key(collection, id));
  }

  keep(collection: string, id: string, text: string): void {
    if (text.length > LARGEST_TEXT) return;
    this.drop(collection, id);
    this.#texts.set(Memory.#key(collection, id), text);
    this.#size += text.length;
    // The oldest come first.
    for (const [key, old] of this.#texts) {
      if (this.#size <= LARGEST) break;
      this.#texts.delete(key);
      this.#size -= old.length;
    }
  }

  drop(collection: string, id: string): void {
    const key = Memory.#key(collection, id);
    this.#size -= this.#texts.get(key)?.length ?? 0;
    this.#texts.delete(key);
  }

  clear(): void {
    this.#texts.clear();
    this.#size = 0;
  }
}
