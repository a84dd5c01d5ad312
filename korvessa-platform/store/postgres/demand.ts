import type { Source } from "korvessa-platform/store/postgres/query-cache";
import type { Dependence } from "korvessa-platform/store/postgres/traits";

/** A document that others have changed, and by which question it was asked for. */
type Changed = Readonly<{ question: string; source: Source; dependence: Dependence }>;

/** In numbers of documents: so many are known that others have changed lately. */
const LARGEST = 2000;

/** So often a document is read anew, while others change it, before somebody here has asked for it again. */
const PATIENCE = 30;

/** So many are read anew with one message. */
const AT_ONCE = 10;

/**
 * Which documents to read anew when others have changed them: those that were asked for again after such a change, as the
 * counters of a busy event. They come with a message that is sent anyway, and nobody waits for one of their own.
 */
export class Demand {
  /** How often each may still be read without having been asked for. None for those that were not missed yet. */
  readonly #left = new Map<string, number>();
  readonly #changed = new Map<string, Changed>();

  /** Somebody asks for a document. */
  ask(question: string): void {
    if (this.#left.has(question)) this.#left.set(question, PATIENCE);
  }

  /** It was read. */
  have(question: string): void {
    this.#changed.delete(question);
  }

  /** Others have changed one that was remembered. */
  miss(changed: Changed): void {
    const { question } = changed;
    const left = this.#left.get(question) ?? 0;
    // The longest unchanged come first.
    this.#left.delete(question);
    this.#left.set(question, Math.max(0, left - 1));
    if (left > 0) this.#changed.set(question, changed);
    for (const [oldest] of this.#left) {
      if (this.#left.size <= LARGEST) break;
      this.#left.delete(oldest);
    }
  }

  /** Somebody needs it as it is now. */
  want(changed: Changed): void {
    this.#changed.set(changed.question, changed);
  }

  /** Those to read now: the last that were changed. */
  take(): readonly Changed[] {
    const wanted = [...this.#changed.values()].slice(-AT_ONCE);
    this.#changed.clear();
    return wanted;
  }

  clear(): void {
    this.#left.clear();
    this.#changed.clear();
  }
}
