import { equals } from "korvessa-platform/ejson";
import { queryKey } from "korvessa-platform/live/query-key";
import { Computation, currentComputation, nonreactive } from "korvessa-platform/reactivity/computation";
import { ReactiveVariable } from "korvessa-platform/reactivity/variable";

type Kept<Answer> = {
  readonly key: string;
  readonly answer: ReactiveVariable<Answer>;
  readonly source: Computation;
  users: number;
};

/** How long an answer is kept up to date when nobody uses it, in milliseconds. */
const KEPT_FOR = 10_000;

/**
 * What many publications need to know, worked out once for all who ask the same. Inside a computation it is a
 * reactive source, which wakes only when the answer is another one.
 */
export class SharedAnswer<Question, Answer> {
  readonly #kept = new Map<string, Kept<Answer>>();

  constructor(readonly compute: (question: Question) => Answer) {}

  of(question: Question): Answer {
    const user = currentComputation();
    if (!user) return this.compute(question);
    const key = queryKey(question);
    const kept = this.#kept.get(key) ?? this.#keep(key, question);
    kept.users++;
    user.onInvalidate(() => {
      kept.users--;
      if (kept.users === 0) setTimeout(() => this.#forget(kept), KEPT_FOR).unref();
    });
    return kept.answer.get();
  }

  #keep(key: string, question: Question): Kept<Answer> {
    let answer: ReactiveVariable<Answer> | undefined;
    const source = nonreactive(
      () =>
        new Computation(() => {
          const found = this.compute(question);
          if (answer) answer.set(found);
          else answer = new ReactiveVariable(found, equals);
        }),
    );
    if (!answer) throw new Error("A computation runs at once");
    const kept: Kept<Answer> = { key, answer, source, users: 0 };
    this.#kept.set(key, kept);
    return kept;
  }

  #forget(kept: Kept<Answer>): void {
    if (kept.users > 0 || this.#kept.get(kept.key) !== kept) return;
    kept.source.stop();
    this.#kept.delete(kept.key);
  }
}
