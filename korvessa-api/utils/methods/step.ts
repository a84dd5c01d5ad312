import { isFields, type Fields } from "korvessa-platform/ejson";
import type { MethodInvocation } from "korvessa-platform/methods/invocation";
import type { MethodMixin } from "korvessa-platform/methods/validated-method";

declare module "korvessa-platform/methods/invocation" {
  /** Set by `scoped`, from stored documents: who calls, and where. */
  interface MethodInvocation {
    accountId?: string | undefined;
    communityId?: string | undefined;
    siteId?: string | undefined;
    personId?: string | undefined;
    /** Narrows what `destroyable` removes. */
    additionalTerms?: Readonly<Fields> | undefined;
  }
}

/** Runs what the earlier mixins and the method itself do; absent when there is nothing more. */
export type Next = ((argument: unknown) => unknown) | undefined;

/**
 * A mixin that does something before, or instead of, what is wrapped: `step((call, argument, next) => …)`.
 * The argument is what the client sent: only the method's schema has checked it.
 */
export const step =
  (take: (call: MethodInvocation, argument: Readonly<Fields>, next: Next) => unknown): MethodMixin =>
  (options) => {
    const { run } = options;
    return {
      ...options,
      run(given, ...more) {
        const next: Next = run && ((argument) => run.call(this, argument, ...more));
        return take(this, isFields(given) ? given : {}, next);
      },
    };
  };
