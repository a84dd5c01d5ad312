import type { Composer } from "korvessa-ui/util/compose/composer";
import { getDisplayName } from "korvessa-vendor/composers";
import { Component } from "korvessa-vendor/react";
import type { ComponentType } from "korvessa-vendor/react";
import { shallowEqual } from "korvessa-vendor/react-redux";

export type ComposeOptions = Readonly<{
  /** The container's name in the developer tools. */
  composerName?: string;
}>;

/** Takes what is to be added to the view's properties. An error goes to the nearest error boundary. */
export type OnData<Added> = (error: unknown, data?: Added) => void;

/**
 * Brings data for as long as the container is on the page, or until a watched property changes. Answers what ends
 * it.
 */
export type Loader<Props, Added> = (
  props: Props,
  onData: OnData<Added>,
  environment: ComposeOptions,
  container: Readonly<{ _unmounted?: boolean }>,
) => () => void;

export type WatchOptions<Props> = Readonly<{
  /** The loader starts again when one of these properties changes; without the list, when any does. */
  propsToWatch?: (keyof Props & string) | readonly (keyof Props & string)[];
  /** Decides instead of the list. */
  shouldSubscribe?: (props: Props, next: Props) => boolean;
}>;

type AnyProps = Readonly<Record<string, unknown>>;
type Delivery = Readonly<{ error: unknown } | { data: object | undefined }>;

function hasToRestart(
  { propsToWatch, shouldSubscribe }: WatchOptions<AnyProps>,
  props: AnyProps,
  next: AnyProps,
): boolean {
  if (shouldSubscribe) return shouldSubscribe(props, next);
  if (!propsToWatch) return !shallowEqual(props, next);
  return [propsToWatch].flat().some((name) => !Object.is(props[name], next[name]));
}

/**
 * A container around a view: it runs a loader and gives the view what this delivers, over the incoming properties.
 * Until the first delivery it renders nothing.
 */
export function composeDefaults(
  composeOptions?: ComposeOptions,
): <Added extends object, Needed extends object = object>(
  loader: Loader<Needed, Added>,
  options?: WatchOptions<Needed>,
) => Composer<Added, Needed>;
export function composeDefaults(composeOptions: ComposeOptions = {}) {
  const { composerName = "composeDefaults" } = composeOptions;
  return (loader: Loader<AnyProps, object>, options: WatchOptions<AnyProps> = {}) =>
    (View: ComponentType<AnyProps>): ComponentType<AnyProps> =>
      class Container extends Component<AnyProps, { delivery?: Delivery }> {
        static displayName = `${composerName}(${getDisplayName(View)})`;

        override state: { delivery?: Delivery } = {};
        _unmounted = false;
        #stop: () => void = () => {};

        override componentDidMount(): void {
          this._unmounted = false;
          this.#start();
        }

        override componentDidUpdate(previous: AnyProps): void {
          if (previous === this.props || !hasToRestart(options, previous, this.props)) return;
          this.#stop();
          this.#start();
        }

        override componentWillUnmount(): void {
          this._unmounted = true;
          this.#stop();
        }

        #start(): void {
          // A loader that has ended may still deliver what it had asked for: that is no longer wanted.
          let isWanted = true;
          const onData: OnData<object> = (error, data) => {
            if (isWanted) this.setState({ delivery: error ? { error } : { data } });
          };
          const stop = loader(this.props, onData, composeOptions, this);
          this.#stop = () => {
            isWanted = false;
            stop();
          };
        }

        override render() {
          const { delivery } = this.state;
          if (!delivery) return null;
          if ("error" in delivery) throw delivery.error;
          return <View {...this.props} {...delivery.data} />;
        }
      };
}
