import { Component as ReactComponent, PureComponent, createElement } from "react";
import type { ComponentType, ErrorInfo } from "react";
import type { Enhancer } from "./compose";
import { getDisplayName } from "./names";

/** Renders again only when the test says so. */
export const shouldUpdate =
  <Props extends object>(test: (props: Props, next: Props) => boolean): Enhancer<Props, Props> =>
  (Component) =>
    class extends ReactComponent<Props> {
      static displayName = `shouldUpdate(${getDisplayName(Component)})`;

      override shouldComponentUpdate(next: Props): boolean {
        return test(this.props, next);
      }

      override render() {
        return <Component {...this.props} />;
      }
    };

/** Renders again only when a property has become another value. */
export const pure = <Props extends object>(Component: ComponentType<Props>): ComponentType<Props> =>
  class extends PureComponent<Props> {
    static displayName = `pure(${getDisplayName(Component)})`;

    override render() {
      return <Component {...this.props} />;
    }
  };

export type Lifecycle<Props, State> = {
  componentDidMount?(): void;
  componentDidUpdate?(props: Readonly<Props>, state: Readonly<State>): void;
  componentWillUnmount?(): void;
  componentDidCatch?(error: Error, info: ErrorInfo): void;
  shouldComponentUpdate?(props: Readonly<Props>, state: Readonly<State>): boolean;
};

/**
 * Runs steps in the life of a component; in them `this` is the component around it. What they put into the
 * state reaches the wrapped component as further properties.
 */
export const lifecycle =
  <Props extends object, State extends object = object>(
    steps: Lifecycle<Props, State> & ThisType<ReactComponent<Props, Partial<State>>>,
  ): Enhancer<Props & Partial<State>, Props> =>
  (Component) => {
    class Lifecycled extends ReactComponent<Props, Partial<State>> {
      static displayName = `lifecycle(${getDisplayName(Component)})`;

      override state: Partial<State> = {};

      override render() {
        return createElement(Component, { ...this.props, ...this.state });
      }
    }
    Object.assign(Lifecycled.prototype, steps);
    return Lifecycled;
  };
