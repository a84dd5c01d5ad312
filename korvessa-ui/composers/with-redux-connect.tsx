/*
 * Puts one implementation over react-redux's `connect` behind several overloads, which differ only
 * in the types they promise for each mix of mappings. The implementation fills in whatever mapping
 * is left out, wraps the view in a component that logs its renders, and connects that. State and
 * handlers then reach the view through `merge`.
 */
import type { AppDispatch, StoreState } from "korvessa-ui/store-state";
import type { Composer } from "korvessa-ui/util/compose/composer";
import { logPerformance } from "korvessa-utilities/common/logs/performance";
import { getDisplayName } from "korvessa-vendor/composers";
import { isEqual, omit } from "korvessa-vendor/lodash";
import type { ComponentType } from "korvessa-vendor/react";
import { legacy_connect as connect } from "korvessa-vendor/react-redux";

/**
 * `never[]` lets creators with parameters of any type fit.
 */
type Creators = Readonly<Record<string, (...given: never[]) => unknown>>;

/** Action creators as the view gets them: calling one dispatches its action. */
export type Bound<Actions> = {
  /**
   * A creator typed `(id) => (dispatch) => Promise<void>` becomes `(id) => Promise<void>`, as
   * dispatching a thunk returns the thunk's own result. A creator of a plain action keeps that
   * action as its result.
   */
  [Name in keyof Actions]: Actions[Name] extends (...given: infer Given) => infer Action
    ? (...given: Given) => Action extends (...inner: never[]) => infer Result ? Result : Action
    : Actions[Name];
};

type WithDispatch = Readonly<{ dispatch: AppDispatch }>;
type MapState<Mapped, Needed> = (state: StoreState, props: Needed) => Mapped;
type MapDispatch<Handlers, Needed> = (dispatch: AppDispatch, props: Needed) => Handlers;

/** What else may decide about drawing again; the comparison of the mapped state is always the one below. */
type ConnectOptions = Readonly<{
  areStatesEqual?: (next: StoreState, previous: StoreState) => boolean;
  areOwnPropsEqual?: (next: object, previous: object) => boolean;
}>;

/**
 * Comparing in depth lets a `mapState` build new objects on every call without a new render. In
 * return, state has to be replaced and not changed in place: an object that was altered still
 * equals itself, and the view would keep showing the old content.
 */
const areStatePropsEqual = (next: object, previous: object): boolean =>
  isEqual(omit(next, "dispatch"), omit(previous, "dispatch"));

/**
 * Binds a view to the store. It is drawn again only when the mapped state has other content than before. Without an
 * action mapping it gets `dispatch`.
 */
export function withReduxConnect(): Composer<WithDispatch>;
export function withReduxConnect<Mapped extends object, Needed extends object = object>(
  mapState: MapState<Mapped, Needed>,
): Composer<Mapped & WithDispatch, Needed>;
/**
 * With an action mapping, `dispatch` itself is no longer added unless the handlers include it.
 */
export function withReduxConnect<Handlers extends object, Needed extends object = object>(
  mapState: null | undefined,
  mapDispatch: MapDispatch<Handlers, Needed>,
): Composer<Handlers, Needed>;
export function withReduxConnect<Actions extends Creators>(
  mapState: null | undefined,
  mapDispatch: Actions,
): Composer<Bound<Actions>>;
export function withReduxConnect<
  Mapped extends object,
  Handlers extends object,
  Needed extends object = object,
>(
  mapState: MapState<Mapped, Needed>,
  mapDispatch: MapDispatch<Handlers, Needed>,
): Composer<Mapped & Handlers, Needed>;
export function withReduxConnect<
  Mapped extends object,
  Actions extends Creators,
  Needed extends object = object,
>(mapState: MapState<Mapped, Needed>, mapDispatch: Actions): Composer<Mapped & Bound<Actions>, Needed>;
/**
 * The view gets just what `merge` returns, so the component's own properties are lost unless it
 * passes them on.
 */
export function withReduxConnect<
  Mapped extends object,
  Handlers extends object,
  Merged extends object,
  Needed extends object = object,
>(
  mapState: MapState<Mapped, Needed> | null | undefined,
  mapDispatch: MapDispatch<Handlers, Needed> | null | undefined,
  merge: (mapped: Mapped, handlers: Handlers, props: Needed) => Merged,
  options?: ConnectOptions,
): Composer<Merged, Needed>;
/**
 * In the default merge the later spread wins: with an own `siteId` of `a` and a mapped one of `b`,
 * the view gets `b`, and a handler of the same name would replace both.
 */
export function withReduxConnect(
  mapState?: MapState<object, object> | null,
  mapDispatch?: MapDispatch<object, object> | Creators | null,
  merge = (mapped: object, handlers: object, props: object): object => ({ ...props, ...mapped, ...handlers }),
  options: ConnectOptions = {},
) {
  return (View: ComponentType<object>): ComponentType<object> => {
    // Made once for each wrapped view. Made during a render, it would be a new component type each
    // time, and React would mount the view afresh.
    const Logged = (props: object) => {
      logPerformance("Render from connect");
      return <View {...props} />;
    };
    Logged.displayName = getDisplayName(View);
    // `areStatePropsEqual` comes after the caller's options, so they cannot replace it.
    return connect(
      mapState ?? (() => ({})),
      mapDispatch ?? ((dispatch: AppDispatch) => ({ dispatch })),
      merge,
      { ...options, areStatePropsEqual },
    )(Logged);
  };
}
