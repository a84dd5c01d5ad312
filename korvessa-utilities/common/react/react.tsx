import { extendWithComposition } from "korvessa-utilities/common/objects";
import {
  Children,
  cloneElement,
  Component,
  Fragment,
  isValidElement,
  type ReactElement,
  type ReactNode,
} from "korvessa-vendor/react";

/** Joins elements: `elements.reduce(reduceElements(","), undefined)` gives "a, b, c". */
export const reduceElements =
  (separator: ReactNode) =>
  (joined: ReactNode, element: ReactNode, index: number): ReactNode =>
    index === 0 ? (
      element
    ) : (
      <Fragment key={index}>
        {joined}
        {separator} {element}
      </Fragment>
    );

type Properties = Readonly<Record<string, unknown>>;
type AnyElement = ReactElement<Properties>;

const toElement = (child: ReactNode): AnyElement | undefined =>
  isValidElement<Properties>(child) ? child : undefined;

/** The element's own properties win over the extra ones. */
const withProperties = (element: AnyElement, extra: Properties, key: number): AnyElement =>
  cloneElement(element, { ...extendWithComposition({}, extra, element.props), key });

const toList = (children: ReactNode): ReactNode[] => (Array.isArray(children) ? children : [children]);

/** Gives components further properties. Elements of the page, like a "div", stay as they are. */
export const cloneElementShallowly = (children: ReactNode, extra: Properties): ReactNode[] =>
  toList(children).map((child, index) => {
    const element = toElement(child);
    return element && typeof element.type !== "string" ? withProperties(element, extra, index) : child;
  });

/** The same for every element at every depth, those of the page included. */
export const cloneElementDeeply = (children: ReactNode, extra: Properties): ReactNode[] =>
  toList(children).map((child, index) => {
    const element = toElement(child);
    if (!element) return child;
    const clone = withProperties(element, extra, index);
    const { children: inner } = element.props;
    if (!isNode(inner) || Children.count(inner) === 0) return clone;
    return cloneElement(clone, {}, ...cloneElementDeeply(inner, extra));
  });

/** Functions as children belong to the component that calls them. */
const isNode = (value: unknown): value is ReactNode =>
  value !== undefined && value !== null && typeof value !== "function";

type Handlers = Readonly<Record<string, unknown>>;

type StatefulRender<Props, State> = (props: Props, state: Partial<State>, methods: Handlers) => ReactNode;

/**
 * A component class around a render function. Whoever extends the class gives it `statefulMethods`, and
 * `propHandlers` that take the place of given properties.
 */
export function makeStateful<Props extends object, State extends object>(
  render: StatefulRender<Props, State>,
) {
  return class Stateful extends Component<Props, Partial<State>> {
    static displayName = render.name;
    override state: Partial<State> = {};
    statefulMethods: Handlers = {};
    propHandlers?: Partial<Props>;

    override render(): ReactNode {
      return render({ ...this.props, ...this.propHandlers }, this.state, this.statefulMethods);
    }
  };
}
