import { Component as ReactComponent } from "react";
import type { Enhancer } from "./compose";
import { getDisplayName } from "./names";

type AnyProps = Record<string, unknown>;

const mapValues = <Value, Result>(
  values: Readonly<Record<string, Value>>,
  change: (value: Value) => Result,
): Record<string, Result> =>
  Object.fromEntries(Object.entries(values).map(([name, value]) => [name, change(value)]));
type Call = (...given: never[]) => unknown;

type Handlers<Props> = Readonly<Record<string, (props: Props) => Call>>;
type Handled<Table extends Handlers<never>> = { [Name in keyof Table]: ReturnType<Table[Name]> };
/** All that the handlers of a table want to see of the properties. */
type SeenBy<Table extends Handlers<never>> = {
  [Name in keyof Table]: (props: Parameters<Table[Name]>[0]) => void;
}[keyof Table] extends (props: infer Props) => void
  ? Props
  : never;

/**
 * Adds handlers that see the properties of the moment at which they are called, and stay the same functions
 * as long as the component lives: `withHandlers({ onSave: (props) => (values) => props.save(values) })`.
 */
export function withHandlers<Table extends Handlers<never>>(
  handlers: Table,
): Enhancer<SeenBy<Table> & Handled<Table>, SeenBy<Table>>;
export function withHandlers(handlers: Handlers<AnyProps>): Enhancer<AnyProps, AnyProps> {
  return (Component) =>
    class extends ReactComponent<AnyProps> {
      static displayName = `withHandlers(${getDisplayName(Component)})`;

      readonly handlers = mapValues(
        handlers,
        (handler) =>
          (...given: never[]) =>
            handler(this.props)(...given),
      );

      override render() {
        return <Component {...this.props} {...this.handlers} />;
      }
    };
}

type Updates<State, Props> = Readonly<
  Record<string, (state: State, props: Props) => (...given: never[]) => Partial<State> | undefined>
>;
type Updated<Table extends Readonly<Record<string, (state: never, props: never) => Call>>> = {
  [Name in keyof Table]: (...given: Parameters<ReturnType<Table[Name]>>) => void;
};

/** Keeps a state, adds it to the properties, and adds handlers that answer with the members to change. */
export function withStateHandlers<
  Outer extends object,
  State extends object,
  Table extends Updates<State, Outer>,
>(
  initial: State | ((props: Outer) => State),
  handlers: Table,
): Enhancer<Outer & State & Updated<Table>, Outer>;
export function withStateHandlers(
  initial: AnyProps | ((props: AnyProps) => AnyProps),
  handlers: Updates<AnyProps, AnyProps>,
): Enhancer<AnyProps, AnyProps> {
  return keepState(initial, handlers);
}

function keepState(
  initial: AnyProps | ((props: AnyProps) => AnyProps),
  handlers: Updates<AnyProps, AnyProps>,
): Enhancer<AnyProps, AnyProps> {
  return (Component) =>
    class extends ReactComponent<AnyProps, AnyProps> {
      static displayName = `withStateHandlers(${getDisplayName(Component)})`;

      override state = typeof initial === "function" ? initial(this.props) : initial;

      readonly handlers = mapValues(
        handlers,
        (handler) =>
          (...given: never[]) =>
            this.setState((state, props) => handler(state, props)(...given) ?? null),
      );

      override render() {
        return <Component {...this.props} {...this.state} {...this.handlers} />;
      }
    };
}

type Next<Value> = Value | ((value: Value) => Value);

/** Keeps one value and adds it and its setter to the properties, under the given names. */
export function withState<Outer extends object, Value, Name extends string, Setter extends string>(
  name: Name,
  setter: Setter,
  initial: Value | ((props: Outer) => Value),
): Enhancer<Outer & Record<Name, Value> & Record<Setter, (next: Next<Value>) => void>, Outer>;
export function withState(name: string, setter: string, initial: unknown): Enhancer<AnyProps, AnyProps> {
  return keepState(
    (props: AnyProps): AnyProps => ({ [name]: typeof initial === "function" ? initial(props) : initial }),
    {
      [setter]: (state: AnyProps) => (next: unknown) => ({
        [name]: typeof next === "function" ? next(state[name]) : next,
      }),
    },
  );
}

/** Adds properties that are made anew only when one of the named properties, or the test, has changed. */
export const withPropsOnChange = <Added extends object, Outer extends object>(
  changes: readonly (keyof Outer)[] | ((props: Outer, next: Outer) => boolean),
  make: (props: Outer) => Added,
): Enhancer<Outer & Added, Outer> => {
  const changed =
    typeof changes === "function"
      ? changes
      : (props: Outer, next: Outer) => changes.some((name) => !Object.is(props[name], next[name]));
  return (Component) =>
    class extends ReactComponent<Outer> {
      static displayName = `withPropsOnChange(${getDisplayName(Component)})`;

      #made: { props: Outer; added: Added } | undefined;

      override render() {
        if (!this.#made || changed(this.#made.props, this.props)) {
          this.#made = { props: this.props, added: make(this.props) };
        }
        return <Component {...this.props} {...this.#made.added} />;
      }
    };
};
