/*
 * Gives a view `setLoading` and the loading state of the store, under a name worked out from the
 * options and the properties. Mounting enters the name as not loading, `setLoading` changes that
 * entry and unmounting removes it; the changed store comes back through the connection as
 * properties. Instances that arrive at the same name share one entry.
 */
import { remove, set } from "korvessa-ui/composers/with-loading/actions";
import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import type { AppDispatch, StoreState } from "korvessa-ui/store-state";
import type { Composer } from "korvessa-ui/util/compose/composer";
import {
  logPerformance,
  logPerformanceEnd,
  logPerformanceStart,
} from "korvessa-utilities/common/logs/performance";
import { Component } from "korvessa-vendor/react";
import type { ComponentType } from "korvessa-vendor/react";

type Options<Props> = Readonly<{
  name?: string | ((props: Props) => string);
  /** While it is loading, the whole screen counts as loading. */
  affectsGlobal?: boolean;
}>;

type Added = Readonly<{
  /** Says that this part of the screen is loading, or no longer. */
  setLoading: (loading: boolean, caller?: Readonly<{ callerName?: string }>) => void;
  loadingState: Readonly<{
    globalLoading: boolean;
    loadingStates: Readonly<Record<string, boolean>>;
    loading: boolean;
  }>;
  dispatch: AppDispatch;
}>;

type Connected = Readonly<{
  dispatch: AppDispatch;
  loadings: Omit<Added["loadingState"], "loading">;
}>;

/**
 * `toObject()` makes a new object each time. That draws nothing again by itself, because
 * `withReduxConnect` compares mapped state by content.
 */
const mapState = ({ loading }: StoreState): Pick<Connected, "loadings"> => ({
  loadings: {
    globalLoading: loading.get("globalLoading"),
    loadingStates: loading.get("loadingStates").toObject(),
  },
});

let count = 0;

/** Lets a component say that it is loading, and see what else is. */
export function withLoading<Needed extends object = object>(
  options?: Options<Needed>,
): Composer<Added, Needed>;
export function withLoading({ name, affectsGlobal = false }: Options<object> = {}) {
  return (View: ComponentType<Added>): ComponentType<object> => {
    count++;
    // The number belongs to the wrapped view, not to an instance: all instances of the third view
    // wrapped share `localLoader3`. A global loader gets no such name, so without one of its own
    // its `setLoading` throws.
    const fallback = name === undefined && !affectsGlobal ? `localLoader${count}` : undefined;
    const nameFor = (props: object): string | undefined =>
      (typeof name === "function" ? name(props) : name) ?? fallback;

    class WithLoading extends Component<Connected> {
      override componentDidMount(): void {
        this.#set(false);
      }

      override componentWillUnmount(): void {
        // The name is worked out again here, so a `name` function has to give the same result for
        // as long as the instance lives; only the entry under the present name is removed.
        const loader = nameFor(this.props);
        if (loader) this.props.dispatch(remove({ name: loader }));
      }

      #set(loading: boolean): boolean {
        const loader = nameFor(this.props);
        if (loader) this.props.dispatch(set({ loading, affectsGlobal, name: loader }));
        return loader !== undefined;
      }

      /**
       * As a field, the function stays the same from one render to the next and keeps its `this`
       * when the view passes it on.
       */
      readonly setLoading: Added["setLoading"] = (loading, { callerName = "" } = {}) => {
        const label = `${callerName}: setLoading`;
        logPerformance(`${label}:`, loading);
        // Start and end carry the same label only if the caller gives the same `callerName` both
        // times.
        (loading ? logPerformanceStart : logPerformanceEnd)(label);
        if (!this.#set(loading))
          throw new Error(
            "WithLoading: A name must be passed when using 'setLoadingState' and 'affectsGlobal' is true",
          );
      };

      override render() {
        const { loadings, ...props } = this.props;
        // Before mounting has entered the name, there is no entry, which counts as not loading.
        const loading = loadings.loadingStates[nameFor(this.props) ?? ""] ?? false;
        return <View {...props} setLoading={this.setLoading} loadingState={{ ...loadings, loading }} />;
      }
    }
    const Composed = withReduxConnect(mapState)(WithLoading);
    Composed.displayName = `WithLoading(${View.displayName ?? "Unknown"})`;
    return Composed;
  };
}

export default withLoading;
