/*
 * Holds the one path to which a detour leads back. Storing a path replaces the earlier one, and
 * clearing removes the key, so readers get undefined and fall back to their root.
 */
import type { ReturnToAction } from "korvessa-ui/composers/return-to-aware/actions";
import { CLEAR_RETURN_TO, RETURN_TO } from "korvessa-ui/composers/return-to-aware/actions";
import { Map } from "korvessa-vendor/immutable";
import type { MapOf } from "korvessa-vendor/immutable";

export type ReturnToState = MapOf<{ returnTo?: string }>;

const initial: ReturnToState = Map({});

export default function reducer(state: ReturnToState = initial, action: ReturnToAction): ReturnToState {
  switch (action.type) {
    case RETURN_TO:
      return state.set("returnTo", action.payload.returnTo);
    case CLEAR_RETURN_TO:
      return state.delete("returnTo");
    default:
      return state;
  }
}
