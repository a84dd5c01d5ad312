/*
 * Describes the whole client store as types, one slice for each reducer, along with the dispatch
 * and store types that accept thunks as well as plain actions. The imports are type imports, so
 * using this module loads none of the reducers.
 */
import type { AuthState } from "korvessa-ui/reducers/auth-state";
import type { ReturnToState } from "korvessa-ui/composers/return-to-aware/reducers";
import type { SelectSearchState } from "korvessa-ui/composers/redux-select-search/reducers";
import type { TableState } from "korvessa-ui/composers/redux-table/reducers";
import type { ScrollTargetState } from "korvessa-ui/composers/scroll-target/reducers";
import type { SearchFilterSortState } from "korvessa-ui/composers/search-filter-sort/reducers";
import type { LoadingState } from "korvessa-ui/composers/with-loading/reducers";
import type { BrowserState } from "korvessa-ui/reducers/browser";
import type { FlashesState } from "korvessa-ui/reducers/flashes";
import type { LoadingBarState } from "korvessa-ui/reducers/loading-bar";
import type { MetaState } from "korvessa-ui/reducers/meta";
import type { ZoomState } from "korvessa-ui/reducers/zoom";
import type { RoutingState } from "korvessa-ui/router/reducer";
import type { FormsState } from "korvessa-vendor/react-final-form/reducer";
import type { Store, UnknownAction } from "korvessa-vendor/redux";
import type { ThunkAction, ThunkDispatch } from "korvessa-vendor/redux-thunk";

/** All state that is neither server data nor the matter of one component. */
export type StoreState = Readonly<{
  /**
   * An immutable map, as are `flashes`, `meta` and `zoom`: read it with `get`, since plain
   * property access finds no field.
   */
  auth: AuthState;
  browser: BrowserState;
  flashes: FlashesState;
  form: FormsState;
  reduxSelectSearch: SelectSearchState;
  loading: LoadingState;
  meta: MetaState;
  zoom: ZoomState;
  returnTo: ReturnToState;
  /**
   * The reducer may write a new hash into the location held here and return the same state object,
   * so a comparison by reference does not notice that change.
   */
  routing: RoutingState;
  searchFilterSort: SearchFilterSortState;
  scrollTarget: ScrollTargetState;
  table: TableState;
  /**
   * A scope that has had no action may be missing, so a reader needs a fallback of 0.
   */
  loadingBar: LoadingBarState;
  /** What the page editor shows; only a store that has one keeps it. */
  preview?: PreviewState;
}>;

/**
 * Readers must allow for a missing slice, a missing field and, for the ids and the mode, null.
 */
type PreviewState = Readonly<{
  mode?: string | null;
  resourceId?: string | null;
  show?: boolean;
  forced?: boolean;
  siteId?: string | null;
  pageId?: string | null;
}>;

export type AppDispatch = ThunkDispatch<StoreState, undefined, UnknownAction>;

export type AppStore = Store<StoreState> & Readonly<{ dispatch: AppDispatch }>;

/** An action that is a function: it receives the store's dispatch. */
export type AppThunk<Result> = ThunkAction<Result, StoreState, undefined, UnknownAction>;
