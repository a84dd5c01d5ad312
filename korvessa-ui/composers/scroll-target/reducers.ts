/*
 * Keeps a scroll flag for each mounted target. A target enters with its flag down, a start raises
 * it, a stop lowers it, and leaving deletes the entry.
 */
import * as actions from "korvessa-ui/composers/scroll-target/actions";
import type { ScrollTargetAction } from "korvessa-ui/composers/scroll-target/actions";
import { Map } from "korvessa-vendor/immutable";
import type { MapOf } from "korvessa-vendor/immutable";

/** By a target's name, whether it is to scroll into view. */
export type ScrollTargetState = Map<string, MapOf<{ scrolling: boolean }>>;

const initial: ScrollTargetState = Map();

/**
 * Unknown names are ignored, so a request for a target that is not mounted is lost and does not
 * wait for it.
 */
const setScrolling = (state: ScrollTargetState, name: string, scrolling: boolean): ScrollTargetState =>
  state.has(name) ? state.set(name, Map({ scrolling })) : state;

export default function reducer(
  state: ScrollTargetState = initial,
  action: ScrollTargetAction,
): ScrollTargetState {
  switch (action.type) {
    case actions.SCROLL_TARGET_INITIALIZE:
      // Initializing a known name again keeps its flag, even a raised one.
      return state.has(action.payload.name)
        ? state
        : state.set(action.payload.name, Map({ scrolling: false }));
    case actions.SCROLL_TARGET_DESTROY:
      return state.delete(action.payload.name);
    case actions.SCROLL_TARGET_SCROLL_START:
      return setScrolling(state, action.payload.name, true);
    case actions.SCROLL_TARGET_SCROLL_STOP:
      return setScrolling(state, action.payload.name, false);
    default:
      return state;
  }
}
