import { addIds, destroy, initialize, search } from "korvessa-ui/composers/redux-select-search/actions";
import type { SelectSearchEntry } from "korvessa-ui/composers/redux-select-search/reducers";
import { withIsConnected } from "korvessa-ui/composers/with-is-connected";
import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import type { StoreState } from "korvessa-ui/store-state";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { textOf } from "korvessa-utilities/common/operation";
import { debounce } from "korvessa-vendor/lodash";
import { useEffect, useMemo } from "korvessa-vendor/react";

/** Of searches that follow each other within this time, the first and the last are made. */
const BURST = 300;

const creators = { initialize, destroy, search, addIds };

type Named = Readonly<{
  name: string;
  /** The property of the select's options that holds their text. */
  optionLabelProp?: string;
}>;

type Connected = Named &
  Readonly<{ isConnected: boolean; entry: SelectSearchEntry | undefined }> &
  typeof creators;

function mapState(state: Partial<StoreState>, { name }: Named): Pick<Connected, "entry"> {
  if (!state.reduxSelectSearch)
    throw new Error("Redux key `state` not set. Did your forget to include the reducer?");
  return { entry: state.reduxSelectSearch.get(name)?.toObject() };
}

function useSelectSearch(props: Connected) {
  const { name, optionLabelProp = "text", isConnected, entry } = props;
  const handlers = useMemo(() => {
    const onResetSearch = (): void => {
      setTimeout(() => props.search({ name, query: null }), 0);
    };
    return {
      onResetSearch,
      onSelectSearch: debounce(
        (query: string): void => void props.search({ name, query, offline: !isConnected }),
        BURST,
        { leading: true, trailing: true },
      ),
      /** Keeps the records of these ids among the options, and ends the search. */
      onSelectAddIds: (ids: string | readonly string[]): void => {
        props.addIds({ name, ids });
        onResetSearch();
      },
      onFilterOption: (typed: string, option: unknown): boolean =>
        Boolean(textOf(option, optionLabelProp)?.toLowerCase().includes(typed.trim().toLowerCase())),
    };
  }, [name, optionLabelProp, isConnected]);

  useEffect(() => () => handlers.onSelectSearch.cancel(), [handlers]);
  useEffect(() => {
    props.initialize({ name });
    return () => void props.destroy({ name });
  }, [name]);
  return { ...handlers, ...(entry && { [name]: entry }) };
}

/**
 * Keeps in the store what is searched for in a select, under the select's name. The view gets the entry as a property
 * of that name.
 */
export const withReduxSelectSearch = compose(
  withIsConnected(),
  withReduxConnect(mapState, creators),
  adds("withReduxSelectSearch", useSelectSearch),
);

export default withReduxSelectSearch;
