/*
 * Connects a list to its entry in the table reducer and hands the view that entry along with
 * handlers that change it. The name from `getName` decides which entry is read and written. Before
 * the store has an entry, `mapState` makes up the same one that mounting then stores, so the first
 * render already has its limit and position. Handlers dispatch an action, the reducer changes the
 * entry, and the view gets it back as properties.
 */
import { getQueryStringObject } from "korvessa-ui/components/shared/tables/url-encodable/helpers";
import { tableActions } from "korvessa-ui/composers/redux-table/actions";
import type { TableDefaults, TableEntry } from "korvessa-ui/composers/redux-table/actions";
import { newEntry } from "korvessa-ui/composers/redux-table/reducers";
import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import type { StoreState } from "korvessa-ui/store-state";
import type { Composer } from "korvessa-ui/util/compose/composer";
import { getDisplayName } from "korvessa-vendor/composers";
import { Component } from "korvessa-vendor/react";
import type { ComponentType } from "korvessa-vendor/react";

type Options<Props> = Readonly<{
  /** Lists of the same name share their state, and find it again when they come back. */
  name?: string;
  /**
   * Gets the outer properties in `mapState` and the connected ones in the class, and must give the
   * same name for both. Otherwise the list would read one entry and write another.
   */
  getName?: (props: Props) => string;
  defaults?: TableDefaults;
  getDefaults?: (props: Props) => TableDefaults;
  /** Whether the list begins at its start again for the next properties. */
  shouldResetSkip?: (props: Props, next: Props) => boolean;
  /** Forgets the list's state when it leaves the page. */
  destroyOnUnmount?: boolean;
}>;

type Page = Readonly<{ direction?: unknown; skip?: number | undefined }>;
type Search = (searchBy?: TableEntry["searchBy"]) => void;

/** What changes the list's state. A search without terms goes back to the default terms. */
export type TableHandlers = Readonly<{
  onSearch: Search;
  onSearchByFields: Search;
  onClearSearch: () => void;
  /** Without terms nothing changes. */
  onFilter: Search;
  onSort: (sortBy: TableEntry["sortBy"]) => void;
  onQuickSkip: (target?: unknown) => void;
  onSkip: (skip: number) => void;
  onScan: (page: Page) => void;
  onScroll: (page: Page) => void;
  onLimit: (limit: number | string) => void;
  onRowSelect: (selectedRows: TableEntry["selectedRows"]) => void;
  onDestroyRows: (destroyRows: TableEntry["destroyRows"]) => void;
}>;

type Added<Props> = Readonly<TableEntry> &
  TableHandlers &
  Readonly<{ getDefaults: (props: Props) => TableDefaults }>;

type Connected = Readonly<{ entry: TableEntry }> & typeof tableActions;

/**
 * A missing or unreadable value becomes NaN and then 0, and a negative one is raised to 0: "60"
 * gives 60, "abc" gives 0, "-20" gives 0.
 */
const readSkip = ({ routing }: StoreState): number =>
  Math.max(0, Number.parseInt(String(getQueryStringObject(routing, ["skip"])["skip"]), 10) || 0);

/** Keeps the page, order, search and selection of a list in the store, under the list's name. */
export default function reduxTable<Needed extends object = object>(
  options: Options<Needed>,
): Composer<Added<Needed>, Needed>;
export default function reduxTable({
  name = "",
  getName = () => name,
  defaults = {},
  getDefaults = () => defaults,
  shouldResetSkip,
  destroyOnUnmount = false,
}: Options<object>) {
  // Runs with the properties of the coming render, so after a change of name the entry is already
  // that of the new name.
  const mapState = (state: StoreState, props: object): Pick<Connected, "entry"> => {
    const present = state.table.get(getName(props));
    const usual = getDefaults(props);
    // The address counts only while the store has no entry. A stored list keeps its own skip.
    const entry = present ?? newEntry({ name: getName(props), defaults: usual, skip: readSkip(state) });
    // Until somebody searches, the list's saved filter counts.
    return { entry: { ...(usual.searchBy && { searchBy: usual.searchBy }), ...entry.toObject() } };
  };

  return (View: ComponentType<Added<object>>): ComponentType<object> => {
    class ReduxTable extends Component<Connected> {
      static displayName = `ReduxTable(${getDisplayName(View)})`;

      /**
       * Read anew at each call, so the handlers below follow a list whose name changes.
       */
      get #name() {
        return { name: getName(this.props) };
      }

      /**
       * The default applies when the argument is undefined. An empty list of terms is passed on as
       * it is.
       */
      readonly #search: Search = (searchBy = getDefaults(this.props).searchBy) =>
        this.props.tableSearch({ ...this.#name, searchBy });

      readonly #scan = (page: Page): void => void this.props.tableScan({ ...this.#name, ...page });

      /**
       * Made once for each mounted list, so the view gets the same functions at every render.
       */
      readonly handlers: TableHandlers = {
        onSearch: this.#search,
        onSearchByFields: this.#search,
        // Drops whatever the caller passes, such as a click event, which would otherwise be taken
        // for search terms.
        onClearSearch: () => this.#search(),
        onFilter: (searchBy) => searchBy && this.#search(searchBy),
        onSort: (sortBy) => this.props.tableSort({ ...this.#name, sortBy }),
        onQuickSkip: (quickSkipTo) => this.props.tableQuickSkip({ ...this.#name, quickSkipTo }),
        onSkip: (skip) => this.props.tableSkip({ ...this.#name, skip }),
        onScan: this.#scan,
        onScroll: this.#scan,
        onLimit: (limit) => this.props.tableLimit({ ...this.#name, limit }),
        onRowSelect: (selectedRows) => this.props.tableSelectRows({ ...this.#name, selectedRows }),
        onDestroyRows: (destroyRows) => this.props.tableDestroyRows({ ...this.#name, destroyRows }),
      };

      /**
       * `entry.skip` comes from `mapState`, which has read it from the address if the list is new.
       * For a known name the reducer leaves the entry alone.
       */
      #initialize(): void {
        const { entry, tableInitialize } = this.props;
        tableInitialize({ ...this.#name, defaults: getDefaults(this.props), skip: entry.skip });
      }

      /**
       * Takes the properties as an argument because after a change of name the entry to remove is
       * that of the previous ones.
       */
      #destroy(props: Connected): void {
        if (destroyOnUnmount) props.tableDestroy({ name: getName(props) });
      }

      override componentDidMount(): void {
        this.#initialize();
      }

      override componentDidUpdate(previous: Connected): void {
        // The list stays mounted under another name, so it does here what unmounting and mounting
        // would do.
        if (getName(previous) !== this.#name.name) {
          this.#destroy(previous);
          this.#initialize();
        }
        // Comes after the new name has its entry, since `onSkip` writes to the present name. It
        // also drops a pending `skipTo`.
        if (shouldResetSkip?.(previous, this.props)) this.handlers.onSkip(0);
      }

      override componentWillUnmount(): void {
        this.#destroy(this.props);
      }

      override render() {
        const { entry, ...props } = this.props;
        // Later spreads win: the entry replaces outer properties of the same name, such as
        // `limit`, and the handlers replace an outer `onSearch`.
        return <View {...props} {...entry} {...this.handlers} getDefaults={getDefaults} />;
      }
    }
    return withReduxConnect(mapState, tableActions)(ReduxTable);
  };
}
