import type { ComponentType, FunctionComponent } from "react";

type Named = { readonly name: string; displayName?: string | undefined };

export const getDisplayName = (component: Named): string =>
  component.displayName || component.name || "Component";

/** Gives a component the name that the developer tools show. */
export const setDisplayName =
  (name: string) =>
  <Props>(component: ComponentType<Props>): ComponentType<Props> => {
    component.displayName = name;
    return component;
  };

/** Names a composed component after the one inside: "withProps(Card)". */
export function wrapped<Props>(
  composer: string,
  inner: Named,
  outer: FunctionComponent<Props>,
): FunctionComponent<Props> {
  outer.displayName = `${composer}(${getDisplayName(inner)})`;
  return outer;
}
