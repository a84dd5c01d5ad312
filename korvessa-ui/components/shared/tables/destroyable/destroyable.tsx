/*
 * Keeps its own list of rows, so that removed ones vanish from the view before new properties
 * come. New data is merged with the rows kept so far, and destroyRows are taken out of the result.
 * The view gets the filtered rows along with two handlers, which work on the unfiltered base and
 * then tell the owner.
 */
import type { Composer } from "korvessa-ui/util/compose/composer";
import { memberOf } from "korvessa-utilities/common/operation";
import { isEqual, uniqBy } from "korvessa-vendor/lodash";
import { Component } from "korvessa-vendor/react";
import type { ComponentType } from "korvessa-vendor/react";

type Rows = readonly unknown[];

type Given = Readonly<{
  data?: Rows | undefined;
  /** Rows that are gone: by their field `idField`, or else by their places. */
  destroyRows?: Rows | undefined;
  /**
   * Also decides which rows are the same when pages are merged. Without it rows are compared as
   * values, objects by identity.
   */
  idField?: string | undefined;
  /** Rows of earlier pages stay. */
  keepData?: boolean | undefined;
  stateData?: Rows | undefined;
  onDestroyRows?: ((rows: Rows) => void) | undefined;
  onFilter?: ((rows: undefined, data: Rows) => void) | undefined;
}>;

type Added = Readonly<{
  data: Rows;
  stateData: Rows;
  onDestroyRows: (rows: Rows) => void;
  onFilter: (rows?: Rows) => void;
}>;

/**
 * What is drawn is filtered, while data holds the rows kept for later merging and stays empty when
 * keepData is false. The properties merged last are in seen.
 */
type State = Readonly<{ seen: Given; data: Rows; destroyRows: Rows; filtered: Rows }>;

/**
 * Without idField, [a, b, c] with gone [1] gives [a, c]. Lists inside gone are flattened by one
 * level. Ids must have the same type as in the rows, as a Set does not match 1 with "1".
 */
const without = (data: Rows, gone: Rows, idField: string | undefined): Rows => {
  const ids = new Set(gone.flat());
  return data.filter((row, place) => !ids.has(idField ? memberOf(row, idField) : place));
};

/** Takes rows out of a list as soon as they are removed, before the server has answered. */
export function destroyableTable(): Composer<Added, Given>;
export function destroyableTable() {
  return (View: ComponentType<Given & Added>): ComponentType<Given> =>
    class extends Component<Given, State> {
      static displayName = "DestroyableTable";

      static getDerivedStateFromProps(props: Given, state: State): Partial<State> | null {
        const { data = [], destroyRows = [], idField, keepData = true, stateData } = props;
        const { data: seenData = [], destroyRows: seenRows = [] } = state.seen;
        const [hasData, hasRows] = [!isEqual(data, seenData), !isEqual(destroyRows, seenRows)];
        // This also runs after the component's own setState. Without this exit the merge would
        // undo what a handler has just filtered.
        if (!hasData && !hasRows) return null;
        const kept = stateData ?? state.data;
        // The first of two equal rows wins, so new data replaces kept rows: ids [1, 2] merged with
        // kept [2, 3] give [1, 2, 3], with 2 from the new data.
        const all = keepData
          ? uniqBy([...data, ...kept], (row) => (idField ? memberOf(row, idField) : row))
          : data;
        // Only a changed destroyRows is applied here. Without idField its places count in the
        // merged list, where the new data comes first.
        const filtered = without(all, hasRows ? destroyRows : [], idField);
        return { seen: props, data: keepData ? filtered : [], destroyRows: [], filtered };
      }

      constructor(props: Given) {
        super(props);
        const { data = [], destroyRows = [], idField, keepData = true } = props;
        const filtered = without(data, destroyRows, idField);
        // With seen set to these properties, the first getDerivedStateFromProps finds no change
        // and leaves this state alone.
        this.state = { seen: props, data: keepData ? data : [], destroyRows: [], filtered };
      }

      /** All rows among which some are to go. */
      get #base(): Rows {
        const { keepData = true, stateData, data = [] } = this.props;
        return keepData ? (stateData ?? this.state.data) : data;
      }

      /**
       * Starts from the base each time and leaves state.data as it is, so an empty list of rows
       * shows the whole base again. The owner is given the unfiltered base.
       */
      readonly #filter = (rows: Rows = this.state.destroyRows): void => {
        const base = this.#base;
        this.setState({ filtered: without(base, rows, this.props.idField) });
        this.props.onFilter?.(undefined, base);
      };

      /**
       * The row is hidden first, and onFilter is told before onDestroyRows.
       */
      readonly #destroy = (rows: Rows): void => {
        this.#filter(rows);
        this.props.onDestroyRows?.(rows);
      };

      /**
       * The owner's properties are spread first, so that the filtered rows and the handlers here
       * replace those of the same names.
       */
      override render() {
        const { filtered } = this.state;
        const { keepData = true } = this.props;
        return (
          <View
            {...this.props}
            keepData={keepData}
            data={filtered}
            stateData={filtered}
            onDestroyRows={this.#destroy}
            onFilter={this.#filter}
          />
        );
      }
    };
}

export default destroyableTable;
