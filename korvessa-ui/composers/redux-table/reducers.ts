/*
 * Keeps one entry of paging, order, search and selection for each list name. `newEntry` is also
 * called outside the reducer, by the composer that needs an entry before the store has one.
 * Changes to a single list go through `edit`, while signing out of searches touches every entry.
 */
import * as actions from "korvessa-ui/composers/redux-table/actions";
import type { TableAction, TableEntry } from "korvessa-ui/composers/redux-table/actions";
import { Map } from "korvessa-vendor/immutable";
import type { MapOf } from "korvessa-vendor/immutable";

type Entry = MapOf<TableEntry>;

/** By the name that a list has chosen. */
export type TableState = Map<string, Entry>;

/** Rows on a page, unless the list says otherwise. */
const DEFAULT_LIMIT = 60;

const initial: TableState = Map();
const blank: Entry = Map<TableEntry>({});

/** What a list begins with. */
export function newEntry({
  skip,
  defaults = {},
}: ReturnType<typeof actions.tableInitialize>["payload"]): Entry {
  // The default `searchBy` is not stored. An entry without that key tells the composer that nobody
  // has searched yet.
  const { limit, sortBy } = defaults;
  // A limit of 0 falls back to 60 as well, whereas a skip of 0 is kept.
  const entry = blank.set("skip", skip ?? 0).set("limit", limit || DEFAULT_LIMIT);
  return sortBy ? entry.set("sortBy", sortBy) : entry;
}

/**
 * A name without an entry starts from a blank one, which has neither skip nor limit.
 */
const edit = (state: TableState, name: string, change: (entry: Entry) => Entry): TableState =>
  state.set(name, change(state.get(name) ?? blank));

export default function reducer(state: TableState = initial, { type, payload }: TableAction): TableState {
  switch (type) {
    case actions.TABLE_INITIALIZE:
      // An entry that is there wins over the defaults, so a list that comes back finds its old
      // page.
      return state.has(payload.name) ? state : state.set(payload.name, newEntry(payload));
    case actions.TABLE_DESTROY:
      return state.delete(payload.name);
    case actions.TABLE_SELECT_ROW:
      return edit(state, payload.name, (entry) => entry.set("selectedRows", payload.selectedRows));
    case actions.TABLE_SEARCH:
      // The old position belonged to another result, so the list starts over.
      return edit(state, payload.name, (entry) => entry.set("searchBy", payload.searchBy).set("skip", 0));
    case actions.TABLE_SORT:
      return edit(state, payload.name, (entry) => entry.set("sortBy", payload.sortBy).set("skip", 0));
    case actions.TABLE_QUICK_SKIP:
      return edit(state, payload.name, (entry) => entry.set("skipTo", payload.quickSkipTo));
    case actions.TABLE_LIMIT:
      // The limit may come as text: "25" is stored as 25. The skip stays.
      return edit(state, payload.name, (entry) =>
        entry.set("limit", Number.parseInt(String(payload.limit), 10)),
      );
    case actions.TABLE_SCAN:
      return edit(state, payload.name, (entry) => entry.set("skip", payload.skip ?? entry.get("skip")));
    case actions.TABLE_SKIP:
      // A jump to a known position drops the pending `skipTo`.
      return edit(state, payload.name, (entry) => entry.set("skip", payload.skip).delete("skipTo"));
    case actions.TABLE_DESTROY_ROWS:
      return edit(state, payload.name, (entry) => entry.set("destroyRows", payload.destroyRows));
    case actions.TABLE_FORGET_SEARCHES:
      // Limit and order survive. A list at skip 120 goes back to 0.
      return state.map((entry) =>
        entry.delete("searchBy").delete("selectedRows").delete("skipTo").set("skip", 0),
      );
    default:
      return state;
  }
}
