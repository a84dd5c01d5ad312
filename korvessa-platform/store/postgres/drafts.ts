/** A document of the database: its place in the order of insertion, and its text. */
export type Stored = Readonly<{ number: number; text: string }>;

/** What a transaction has made of a document. One that it has removed has no text. */
export type Draft = Readonly<{
  id: string;
  stored: Stored | undefined;
  number: number;
  text: string | undefined;
}>;

/** New documents follow all others, in their own order. */
export const NEW = 2 ** 52;

/** What a transaction has written, until it sends it at its end. */
export class Drafts {
  readonly #collections = new Map<string, Map<string, Draft>>();
  /** How far large works have come. */
  readonly #marks = new Map<string, number | undefined>();
  readonly #undo: (() => void)[] = [];
  #added = 0;
  /** Whether a part with writes has failed: whether the database had refused one of them before, nobody knows. */
  isInDoubt = false;

  /** Whether anything was written. */
  get isEmpty(): boolean {
    return this.#undo.length === 0;
  }

  /** Those of a collection, by id; nothing when there are none. */
  of(collection: string): ReadonlyMap<string, Draft> | undefined {
    return this.#collections.get(collection);
  }

  /** Notes a new document, or a new text in the place of what was found. */
  write(collection: string, id: string, text: string | undefined, found?: Stored): void {
    let drafts = this.#collections.get(collection);
    if (!drafts) this.#collections.set(collection, (drafts = new Map()));
    const own = drafts;
    const present = own.get(id);
    this.#undo.push(() => (present ? own.set(id, present) : own.delete(id)));
    const stored = present ? present.stored : found && { number: found.number, text: found.text };
    own.set(id, { id, stored, number: found?.number ?? NEW + this.#added++, text });
  }

  setMark(name: string, position: number | undefined): void {
    const isThere = this.#marks.has(name);
    const before = this.#marks.get(name);
    this.#undo.push(() => (isThere ? this.#marks.set(name, before) : this.#marks.delete(name)));
    this.#marks.set(name, position);
  }

  /** Those set here; their positions are absent where the work is done. */
  get marks(): ReadonlyMap<string, number | undefined> {
    return this.#marks;
  }

  /** A part of the work that can fail alone. */
  part<Result>(work: () => Result): Result {
    const before = this.#undo.length;
    try {
      return work();
    } catch (error) {
      this.isInDoubt ||= this.#undo.length > before;
      while (this.#undo.length > before) this.#undo.pop()?.();
      throw error;
    }
  }

  /**
   * Documents of the database come first, and in the same order for everybody: so two transactions never wait for each
   * other. New ones follow, and find free what they need.
   */
  inOrder(): readonly (readonly [collection: string, draft: Draft])[] {
    const all = [...this.#collections].flatMap(([collection, drafts]) =>
      [...drafts.values()].map((draft) => [collection, draft] as const),
    );
    const byPlace = ([one, { number }]: (typeof all)[number], [other, draft]: (typeof all)[number]) =>
      Number(number >= NEW) - Number(draft.number >= NEW) ||
      (one < other ? -1 : one > other ? 1 : number - draft.number);
    return all.toSorted(byPlace);
  }
}
