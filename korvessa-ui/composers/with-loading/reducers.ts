/*
 * Remembers which named loaders are loading and derives from them whether the whole screen is.
 * Both actions change the map or the set of names and then go through one helper, which works out
 * `globalLoading` anew, so the flag cannot drift from the entries.
 */
import type { LoadingAction } from "korvessa-ui/composers/with-loading/actions";
import { LOADING_REMOVE, LOADING_SET } from "korvessa-ui/composers/with-loading/actions";
import { Map, Set } from "korvessa-vendor/immutable";
import type { MapOf } from "korvessa-vendor/immutable";

export type LoadingState = MapOf<{
  /** Whether a loader that counts for the whole screen is loading. */
  globalLoading: boolean;
  loadingStates: Map<string, boolean>;
  globalLoaders: Set<string>;
}>;

const initial: LoadingState = Map({
  globalLoading: false,
  loadingStates: Map<string, boolean>(),
  globalLoaders: Set<string>(),
});

function withLoaders(
  state: LoadingState,
  loadingStates: Map<string, boolean>,
  globalLoaders: Set<string>,
): LoadingState {
  // With `a` loading, `b` idle and only `b` in the set, this is false; it turns true once `b`
  // loads.
  const globalLoading = globalLoaders.some((name) => loadingStates.get(name) === true);
  return state
    .set("loadingStates", loadingStates)
    .set("globalLoaders", globalLoaders)
    .set("globalLoading", globalLoading);
}

export default function reducer(state: LoadingState = initial, action: LoadingAction): LoadingState {
  const loadingStates = state.get("loadingStates");
  const globalLoaders = state.get("globalLoaders");
  switch (action.type) {
    case LOADING_SET: {
      const { name, loading, affectsGlobal } = action.payload;
      // A name that was once added as global stays so until it is removed, even if a later action
      // has `affectsGlobal` false.
      return withLoaders(
        state,
        loadingStates.set(name, loading),
        affectsGlobal ? globalLoaders.add(name) : globalLoaders,
      );
    }
    case LOADING_REMOVE: {
      const { name } = action.payload;
      return withLoaders(state, loadingStates.delete(name), globalLoaders.delete(name));
    }
    default:
      return state;
  }
}
