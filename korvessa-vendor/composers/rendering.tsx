import type { ComponentType, ReactNode } from "react";
import type { Enhancer } from "./compose";
import { wrapped } from "./names";

/** Chooses the composer at each render by the properties; without a second one the component stays as it is. */
export const branch =
  <Props extends object>(
    test: (props: Props) => boolean,
    left: Enhancer<Props, Props>,
    right: Enhancer<Props, Props> = (component) => component,
  ): Enhancer<Props, Props> =>
  (component) => {
    const Left = left(component);
    const Right = right(component);
    return wrapped<Props>("branch", component, (props) =>
      test(props) ? <Left {...props} /> : <Right {...props} />,
    );
  };

/** Renders the given component in the place of the wrapped one. */
export const renderComponent =
  <Props extends object>(Other: ComponentType<Props>): Enhancer<Props, Props> =>
  (component) =>
    wrapped<Props>("renderComponent", component, (props) => <Other {...props} />);

const Nothing = (): null => null;

export const renderNothing = (_component: ComponentType<never>): ComponentType<object> => Nothing;

type WithRender<Props, Given> = Props & { children: (given: Given) => ReactNode };

/** A composer as a component: `<WithUser>{(props) => …}</WithUser>`. */
export const toRenderProps = <Inner extends object, Outer extends object>(
  enhance: Enhancer<WithRender<Inner, Inner>, WithRender<Outer, Inner>>,
): ComponentType<WithRender<Outer, Inner>> => enhance((props) => props.children(props));
