import { defaultConnection } from "korvessa-platform/client/default";
import { type Computation, autorun, nonreactive } from "korvessa-platform/reactivity/computation";
import { _console } from "korvessa-utilities/common/console";
import { getDisplayName } from "korvessa-vendor/composers";
import { Component } from "korvessa-vendor/react";
import type { ComponentType, PropsWithChildren, ReactNode } from "korvessa-vendor/react";

type Props = PropsWithChildren<
  Readonly<{
    /** What is inside, for the log. */
    name: string;
    /** When it changes, what has failed is tried again. */
    version?: string | number | undefined;
    /** Stands in the place of what has failed. */
    fallback?: ReactNode;
  }>
>;

type State = Readonly<{ hasFailed: boolean; version?: string | number | undefined }>;

/** Keeps a failure to the part of the page in which it happens. */
export class ErrorCatcher extends Component<Props, State> {
  static getDerivedStateFromError = () => ({ hasFailed: true });

  static getDerivedStateFromProps = ({ version }: Props, state: State): State | null =>
    version === state.version ? null : { hasFailed: false, version };

  override state: State = { hasFailed: false, version: this.props.version };

  #waiting: Computation | undefined;

  override componentDidCatch(error: Error): void {
    _console.error(`${this.props.name} could not be shown`, error);
    const isConnected = (): boolean => defaultConnection().status().connected;
    if (nonreactive(isConnected)) return;
    // Its code may be what could not be fetched: it is tried again when there is a connection.
    this.#waiting?.stop();
    this.#waiting = nonreactive(() =>
      autorun((computation) => {
        if (!isConnected()) return;
        computation.stop();
        this.setState({ hasFailed: false });
      }),
    );
  }

  override componentWillUnmount(): void {
    this.#waiting?.stop();
  }

  override render() {
    if (!this.state.hasFailed) return this.props.children;
    if (this.props.fallback) return this.props.fallback;
    return <p role="alert">This part of the page could not be shown. Load the page again to retry.</p>;
  }
}

/** Shows a message in the place of a view that fails. */
export const withErrorCatcher =
  () =>
  <Needed extends object>(View: ComponentType<Needed>): ComponentType<Needed> => {
    const name = getDisplayName(View);
    const WithErrorCatcher = (props: Needed) => (
      <ErrorCatcher name={name}>
        <View {...props} />
      </ErrorCatcher>
    );
    WithErrorCatcher.displayName = `withErrorCatcher(${name})`;
    return WithErrorCatcher;
  };
