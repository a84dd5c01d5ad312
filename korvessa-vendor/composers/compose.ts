import type { ComponentType } from "react";

/** Turns a component that takes `Inner` into one that takes `Outer`. */
export type Enhancer<Inner, Outer> = (component: ComponentType<Inner>) => ComponentType<Outer>;

type Step = (component: never) => unknown;

export function compose<A, B>(a: Enhancer<B, A>): Enhancer<B, A>;
export function compose<A, B, C>(a: Enhancer<B, A>, b: Enhancer<C, B>): Enhancer<C, A>;
export function compose<A, B, C, D>(a: Enhancer<B, A>, b: Enhancer<C, B>, c: Enhancer<D, C>): Enhancer<D, A>;
export function compose<A, B, C, D, E>(
  a: Enhancer<B, A>,
  b: Enhancer<C, B>,
  c: Enhancer<D, C>,
  d: Enhancer<E, D>,
): Enhancer<E, A>;
export function compose<Inner, Outer>(...steps: Step[]): Enhancer<Inner, Outer>;
/**
 * One composer out of several. The first is the outermost: it receives the properties first. Where the steps
 * leave the types open, or for more than four, name them: `compose<ViewProps, OuterProps>(…)`.
 */
export function compose(...steps: unknown[]): Enhancer<object, object> {
  return (component) =>
    steps.reduceRight<ComponentType<object>>((inner, step) => {
      if (typeof step !== "function") throw new TypeError(`Not a composer: ${String(step)}`);
      return step(inner);
    }, component);
}
