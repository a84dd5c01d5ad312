import { currentTables } from "korvessa-platform/collection/tables";
import { equals } from "korvessa-platform/ejson";
import { queryKey } from "korvessa-platform/live/query-key";
import {
  Computation,
  currentComputation,
  nonreactive,
  settle,
} from "korvessa-platform/reactivity/computation";
import { ReactiveVariable } from "korvessa-platform/reactivity/variable";

/** How long an answer is kept up to date when nobody uses it, in milliseconds. */
const KEPT_FOR = 10_000;

/** An answer that follows what it was worked out from, as long as somebody uses it. */
class Kept<Answer> extends ReactiveVariable<Answer> {
  constructor(
    answer: Answer,
    readonly forget: (kept: Kept<Answer>) => void,
  ) {
    super(answer, equals);
  }

  protected override unused(): void {
    setTimeout(this.forget, KEPT_FOR, this).unref();
  }
}

/**
 * What many publications need to know, worked out once for all who ask the same. Inside a computation it is a
 * reactive source, which wakes only when the answer is another one. A call uses what is kept for its caller's
 * subscriptions, as long as that holds in its transaction.
 */
export class SharedAnswer<Question, Answer> {
  readonly #kept = new Map<string, Kept<Answer>>();

  constructor(readonly compute: (question: Question) => Answer) {}

  of(question: Question): Answer {
    const key = queryKey(question);
    if (!currentComputation()) {
      const kept = currentTables().hasToldAll && settle() ? this.#kept.get(key) : undefined;
      return kept ? kept.get() : this.compute(question);
    }
    return (this.#kept.get(key) ?? this.#keep(key, question)).get();
  }

  #keep(key: string, question: Question): Kept<Answer> {
    let kept: Kept<Answer> | undefined;
    const forget = (unused: Kept<Answer>): void => {
      if (unused.hasDependents()) return;
      source.stop();
      if (this.#kept.get(key) === unused) this.#kept.delete(key);
    };
    const source = nonreactive(
      () =>
        new Computation(() => {
          const found = this.compute(question);
          if (kept) kept.set(found);
          else kept = new Kept(found, forget);
        }),
    );
    if (!kept) throw new Error("A computation runs at once");
    this.#kept.set(key, kept);
    return kept;
  }
}
