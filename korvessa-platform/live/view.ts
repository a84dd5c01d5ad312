import type { Observer } from "korvessa-platform/collection/table";
import { chooseFields } from "korvessa-platform/documents/fields";
import type { Document, FieldChoice } from "korvessa-platform/documents/types";
import { equalValues } from "korvessa-platform/documents/values";

/** Those who follow one live query and ask for the same fields. Changes of other fields do not reach them. */
export class View implements Required<Observer> {
  readonly #observers = new Set<Observer>();
  readonly #watchers = new Set<() => void>();

  constructor(readonly fields: FieldChoice | undefined) {}

  get isEmpty(): boolean {
    return this.#observers.size === 0 && this.#watchers.size === 0;
  }

  /** Brings the present documents, then what happens to them. */
  observe(observer: Observer, present: readonly Document[]): () => void {
    for (const document of present) observer.added?.(this.choose(document), null);
    this.#observers.add(observer);
    return () => this.#observers.delete(observer);
  }

  watch(changed: () => void): () => void {
    // Two who hand in the same function are still two.
    const watcher = () => changed();
    this.#watchers.add(watcher);
    return () => this.#watchers.delete(watcher);
  }

  choose(document: Document): Document {
    return this.fields ? chooseFields(document, this.fields) : document;
  }

  added(document: Document, before: string | null): void {
    const chosen = this.choose(document);
    this.#tell((observer) => observer.added?.(chosen, before));
  }

  changed(document: Document, previous: Document): void {
    const chosen = this.choose(document);
    const chosenBefore = this.choose(previous);
    if (equalValues(chosen, chosenBefore)) return;
    this.#tell((observer) => observer.changed?.(chosen, chosenBefore));
  }

  moved(document: Document, before: string | null): void {
    const chosen = this.choose(document);
    this.#tell((observer) => observer.moved?.(chosen, before));
  }

  removed(document: Document): void {
    const chosen = this.choose(document);
    this.#tell((observer) => observer.removed?.(chosen));
  }

  #tell(tell: (observer: Observer) => void): void {
    const watchers = [...this.#watchers];
    this.#watchers.clear();
    for (const watcher of watchers) guard(watcher);
    for (const observer of Array.from(this.#observers)) guard(() => tell(observer));
  }
}

/** The write is done and others wait for its news: a failing reader is reported and passed over. */
function guard(work: () => void): void {
  try {
    work();
  } catch (error) {
    console.error("Whoever follows a query failed to take a change:", error);
  }
}
