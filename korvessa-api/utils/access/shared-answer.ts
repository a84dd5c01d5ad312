import { equals } from "korvessa-platform/ejson";
import { Computation, currentComputation, nonreactive } from "korvessa-platform/reactivity/computation";
import { ReactiveVariable } from "korvessa-platform/reactivity/variable";

type Kept<Answer> = { readonly answer: ReactiveVariable<Answer>; readonly source: Computation; users: number };

/** How long an answer is kept up to date when nobody uses it, in milliseconds. */
const KEPT_FOR = 10_000;

/**
 * What many publications need to know of a community, worked out once for all of them. Inside a computation it is a
 * reactive source, which wakes only when the answer is another one.
 */
export class SharedAnswer<Answer> {
  readonly #kept = new Map<string, Kept<Answer>>();

  constructor(readonly compute: (communityId: string) => Answer) {}

  of(communityId: string): Answer {
    const user = currentComputation();
    if (!user) return this.compute(communityId);
    const kept = this.#kept.get(communityId) ?? this.#keep(communityId);
    kept.users++;
    user.onInvalidate(() => {
      kept.users--;
      if (kept.users === 0) setTimeout(() => this.#forget(communityId, kept), KEPT_FOR).unref();
    });
    return kept.answer.get();
  }

  #keep(communityId: string): Kept<Answer> {
    const answer = new ReactiveVariable(
      nonreactive(() => this.compute(communityId)),
      equals,
    );
    const source = nonreactive(() => new Computation(() => answer.set(this.compute(communityId))));
    const kept: Kept<Answer> = { answer, source, users: 0 };
    this.#kept.set(communityId, kept);
    return kept;
  }

  #forget(communityId: string, kept: Kept<Answer>): void {
    if (kept.users > 0 || this.#kept.get(communityId) !== kept) return;
    kept.source.stop();
    this.#kept.delete(communityId);
  }
}
