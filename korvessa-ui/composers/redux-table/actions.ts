import type { SearchTerm } from "korvessa-utilities/common/url/search-param-builder";
import type { Sort } from "korvessa-utilities/constants/filter-targets";

export const TABLE_INITIALIZE = "redux-table/INITIALIZE";
export const TABLE_DESTROY = "redux-table/DESTROY";
export const TABLE_SELECT_ROW = "redux-table/SELECT_ROW";
export const TABLE_SEARCH = "redux-table/TABLE_SEARCH";
export const TABLE_SORT = "redux-table/TABLE_SORT";
export const TABLE_SCAN = "redux-table/TABLE_SCAN";
export const TABLE_SKIP = "TABLE_SKIP";
export const TABLE_DESTROY_ROWS = "redux-table/TABLE_DESTROY_ROWS";
export const TABLE_QUICK_SKIP = "TABLE_QUICK_SKIP";
export const TABLE_LIMIT = "TABLE_LIMIT";
export const TABLE_FORGET_SEARCHES = "redux-table/FORGET_SEARCHES";

/** What one list keeps in the store, so that whoever loads the rows and whoever draws them read the same. */
export type TableEntry = {
  /** The position of the page's first row in the whole result. */
  skip?: number;
  limit?: number;
  sortBy?: readonly Sort[];
  searchBy?: readonly SearchTerm[];
  selectedRows?: readonly string[];
  /** The letter or time to which the list is to go with its next page. */
  skipTo?: unknown;
  destroyRows?: readonly unknown[];
};

export type TableDefaults = Readonly<Pick<TableEntry, "limit" | "sortBy" | "searchBy">>;

const about =
  <Payload extends object>() =>
  <const Type extends string>(type: Type) =>
  (payload: Readonly<{ name: string } & Payload>) => ({ type, payload });

/** `skip` is where a new list begins, as the page's address says it. */
export const tableInitialize = about<{ defaults?: TableDefaults | undefined; skip?: number | undefined }>()(
  TABLE_INITIALIZE,
);
export const tableDestroy = about()(TABLE_DESTROY);
export const tableSelectRows = about<Pick<TableEntry, "selectedRows">>()(TABLE_SELECT_ROW);
export const tableSearch = about<Pick<TableEntry, "searchBy">>()(TABLE_SEARCH);
export const tableSort = about<Pick<TableEntry, "sortBy">>()(TABLE_SORT);
export const tableScan = about<{ direction?: unknown; skip?: number | undefined }>()(TABLE_SCAN);
export const tableSkip = about<{ skip: number }>()(TABLE_SKIP);
export const tableDestroyRows = about<Pick<TableEntry, "destroyRows">>()(TABLE_DESTROY_ROWS);
export const tableQuickSkip = about<{ quickSkipTo?: unknown }>()(TABLE_QUICK_SKIP);
export const tableLimit = about<{ limit: number | string }>()(TABLE_LIMIT);

export const tableActions = {
  tableInitialize,
  tableDestroy,
  tableSelectRows,
  tableSearch,
  tableSort,
  tableScan,
  tableSkip,
  tableDestroyRows,
  tableQuickSkip,
  tableLimit,
};

/** For all lists: what somebody has searched for and selected does not concern the next to sign in. */
export const tableForgetSearches = () => ({ type: TABLE_FORGET_SEARCHES, payload: {} }) as const;

export type TableAction =
  | ReturnType<(typeof tableActions)[keyof typeof tableActions]>
  | ReturnType<typeof tableForgetSearches>;
