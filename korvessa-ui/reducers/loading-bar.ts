/*
 * Counts the running loads of each scope, so that overlapping loads keep a scope busy until the
 * last one hides.
 */
import * as actions from "korvessa-ui/actions/loading-bar";
import type { LoadingBarAction } from "korvessa-ui/actions/loading-bar";

/** By scope, how many things are loading. */
export type LoadingBarState = Readonly<Record<string, number>>;

export default function reducer(
  state: LoadingBarState = { [actions.DEFAULT_LOADING_SCOPE]: 0 },
  { type, payload }: LoadingBarAction,
): LoadingBarState {
  switch (type) {
    case actions.LOADING_BAR_SHOW:
      return { ...state, [payload.scope]: (state[payload.scope] ?? 0) + 1 };
    case actions.LOADING_BAR_HIDE:
      // A hide without a show stays at 0 instead of reaching -1, so the next show still gives 1.
      return { ...state, [payload.scope]: Math.max(0, (state[payload.scope] ?? 0) - 1) };
    case actions.LOADING_BAR_RESET:
      return { ...state, [payload.scope]: 0 };
    default:
      return state;
  }
}
