import type { Observer } from "korvessa-platform/collection/table";
import { chooseFields } from "korvessa-platform/documents/fields";
import type { Document, FieldChoice } from "korvessa-platform/documents/types";
import { equalValues } from "korvessa-platform/documents/values";
import { type Computation, Dependency, type Dependent } from "korvessa-platform/reactivity/computation";

/** What a view belongs to. */
export type ViewOwner = Readonly<{
  /** Nobody follows the view any more. */
  leftBy(view: View): void;
}>;

/** The computations that depend on a view, and who else waits for its next change. */
class Watchers extends Dependency {
  constructor(readonly view: View) {
    super();
  }

  protected override unused(): void {
    this.view.left();
  }
}

/** Those who follow one live query and ask for the same fields. Changes of other fields do not reach them. */
export class View implements Required<Observer> {
  #observers: Set<Observer> | undefined;
  #watchers: Watchers | undefined;

  constructor(
    /** The same for equal choices of fields. */
    readonly key: string,
    readonly fields: FieldChoice | undefined,
    readonly owner: ViewOwner,
  ) {}

  get isEmpty(): boolean {
    return !this.#observers?.size && !this.#watchers?.hasDependents();
  }

  /** Somebody follows the view no more. */
  left(): void {
    if (this.isEmpty) this.owner.leftBy(this);
  }

  /** Brings the present documents, then what happens to them. */
  observe(observer: Observer, present: readonly Document[]): () => void {
    for (const document of present) observer.added?.(this.choose(document), null);
    const observers = (this.#observers ??= new Set());
    observers.add(observer);
    return () => {
      observers.delete(observer);
      this.left();
    };
  }

  depend(computation: Computation): void {
    (this.#watchers ??= new Watchers(this)).depend(computation);
  }

  /** Calls back once. */
  watch(changed: () => void): () => void {
    const watchers = (this.#watchers ??= new Watchers(this));
    const watcher: Dependent = {
      invalidate() {
        watchers.leave(watcher);
        guard(changed);
      },
    };
    watchers.join(watcher);
    return () => watchers.leave(watcher);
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
    this.#watchers?.changed();
    if (this.#observers) for (const observer of Array.from(this.#observers)) guard(() => tell(observer));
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
