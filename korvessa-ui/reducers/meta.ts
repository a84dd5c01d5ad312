/*
 * Keeps the id and title of the current page, merging each SET_META into what was there.
 */
import type { MetaAction, PageMeta } from "korvessa-ui/actions/meta";
import { SET_META } from "korvessa-ui/actions/meta";
import { Map } from "korvessa-vendor/immutable";
import type { MapOf } from "korvessa-vendor/immutable";
import { pickBy } from "korvessa-vendor/lodash";

export type MetaState = MapOf<{ page?: PageMeta }>;

const initial: MetaState = Map({});

export default function reducer(state: MetaState = initial, action: MetaAction): MetaState {
  if (action.type !== SET_META) return state;
  const { id, title } = action.payload.page;
  // Empty values are dropped before the merge: a payload with just a title keeps the earlier id.
  return state.set("page", { ...state.get("page"), ...pickBy({ id, title }, Boolean) });
}
