import { containsText } from "korvessa-platform/documents/folded-text";
import * as actions from "korvessa-ui/composers/redux-select-search/actions";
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

const creators = {
  initialize: actions.initialize,
  destroy: actions.destroy,
  search: actions.search,
  addIds: actions.addIds,
};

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

function useSelectSearch({
  name,
  optionLabelProp = "text",
  isConnected,
  entry,
  initialize,
  destroy,
  search,
  addIds,
}: Connected) {
  const handlers = useMemo(() => {
    const onResetSearch = (): void => {
      setTimeout(() => search({ name, query: null }), 0);
    };
    return {
      onResetSearch,
      onSelectSearch: debounce(
        (query: string): void => void search({ name, query, offline: !isConnected }),
        BURST,
        { leading: true, trailing: true },
      ),
      /** Keeps the records of these ids among the options, and ends the search. */
      onSelectAddIds: (ids: string | readonly string[]): void => {
        addIds({ name, ids });
        onResetSearch();
      },
      onFilterOption: (typed: string, option: unknown): boolean =>
        containsText(textOf(option, optionLabelProp), typed),
    };
  }, [name, optionLabelProp, isConnected, search, addIds]);

  useEffect(() => () => handlers.onSelectSearch.cancel(), [handlers]);
  useEffect(() => {
    initialize({ name });
    return () => void destroy({ name });
  }, [name, initialize, destroy]);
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
