import { getDisplayName } from "korvessa-vendor/composers";
import type { ComponentType } from "korvessa-vendor/react";

/** What a view asks for, as far as a composer does not add it; what it adds must be of the kind that is asked for. */
type Fitting<Props, Added> = {
  [Name in keyof Props]: Name extends keyof Added
    ? Added[Name] extends Props[Name]
      ? Props[Name]
      : Added[Name]
    : Props[Name];
};

/**
 * Adds one ability to a view. The composed component asks its parent for the view's properties without those
 * `Added`, and for those that the composer itself has `Needed`.
 */
export interface Composer<Added extends object, Needed extends object = object> {
  <Props extends Fitting<Props, Added>>(
    view: ComponentType<Props>,
  ): ComponentType<Omit<Props, keyof Added> & Needed>;
  /** Exists only for the compiler. */
  readonly adds?: Added;
  readonly needs?: Needed;
}

type Composed<Steps> = Steps extends readonly [infer Outer, ...infer Inner]
  ? Outer extends Composer<infer Added, infer Needed>
    ? Inner extends readonly []
      ? Outer
      : Composed<Inner> extends Composer<infer InnerAdded, infer InnerNeeded>
        ? Composer<Omit<Added, keyof InnerAdded> & InnerAdded, Omit<InnerNeeded, keyof Added> & Needed>
        : never
    : never
  : never;

type Step = (view: never) => unknown;

/** One composer out of several. The first is the outermost: what it adds, those after it can use. */
export function compose<const Steps extends readonly Step[]>(...steps: Steps): Composed<Steps>;
export function compose(...steps: readonly ((view: unknown) => unknown)[]) {
  return (view: unknown) => steps.reduceRight((inner, step) => step(inner), view);
}

/** A composer that adds what a function makes of the properties. The function may call hooks. */
export function adds<Added extends object, Needed extends object = object>(
  name: string,
  use: (props: Needed) => Added,
): Composer<Added, Needed>;
export function adds(name: string, use: (props: object) => object) {
  return (View: ComponentType<object>): ComponentType<object> => {
    const Composed = (props: object) => <View {...props} {...use(props)} />;
    Composed.displayName = `${name}(${getDisplayName(View)})`;
    return Composed;
  };
}
