import type { Enhancer } from "./compose";
import { wrapped } from "./names";

/** Hands on what the function makes of the properties, and nothing else. */
export const mapProps =
  <Inner extends object, Outer>(map: (props: Outer) => Inner): Enhancer<Inner, Outer> =>
  (Component) =>
    wrapped<Outer>("mapProps", Component, (props) => <Component {...map(props)} />);

/** Adds properties, given or made from those received; they win over received ones. */
export const withProps = <Added extends object, Outer extends object = object>(
  added: Added | ((props: Outer) => Added),
): Enhancer<Outer & Added, Outer> =>
  mapProps((props) => ({ ...props, ...(typeof added === "function" ? added(props) : added) }));

/** Values for properties that are absent; null counts as given. */
export const defaultProps = <Defaults extends object, Outer extends object = object>(
  defaults: Defaults,
): Enhancer<Outer & Defaults, Outer & Partial<Defaults>> =>
  mapProps((props: Outer & Partial<Defaults>): Outer & Defaults => {
    const given = Object.entries(props).filter(([, value]) => value !== undefined);
    return { ...props, ...defaults, ...Object.fromEntries(given) };
  });

type AnyProps = Record<string, unknown>;

/** Renames properties, by a table from the old name to the new one. */
export const renameProps = (names: Readonly<Record<string, string>>): Enhancer<AnyProps, AnyProps> =>
  mapProps((props: AnyProps) =>
    Object.fromEntries(Object.entries(props).map(([name, value]) => [names[name] ?? name, value])),
  );
