/*
 * Ties a view to the stored search and sort settings of one named list. The entry is created in an
 * effect after the first render, so until then the given beginning stands in for it. Changes go
 * from the callback through the store and come back as new props.
 */
import * as actions from "korvessa-ui/composers/search-filter-sort/actions";
import type { SearchAndSort } from "korvessa-ui/composers/search-filter-sort/actions";
import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import type { StoreState } from "korvessa-ui/store-state";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { useCallback, useEffect } from "korvessa-vendor/react";

type Options = SearchAndSort & Readonly<{ name: string }>;

type Connected = Readonly<{ entry: SearchAndSort | undefined }> & typeof creators;

const creators = {
  initialize: actions.initialize,
  update: actions.update,
  destroy: actions.destroy,
};

/** Keeps how a list is searched and sorted, from the given beginning, as long as the list is on the page. */
export const withSearchFilterSort = ({ name, sortBy = [], searchBy = [] }: Options) => {
  const beginning: SearchAndSort = { sortBy, searchBy };
  return compose(
    withReduxConnect(
      ({ searchFilterSort }: StoreState) => ({ entry: searchFilterSort.get(name)?.toObject() }),
      creators,
    ),
    adds("withSearchFilterSort", ({ entry = beginning, initialize, update, destroy }: Connected) => {
      useEffect(() => {
        initialize(name, beginning);
        // Entries are keyed by name alone, so two mounted lists must not share one: the first to
        // unmount would remove the other's entry.
        return () => void destroy(name);
      }, [initialize, destroy]);
      const onSearchFilterSort = useCallback(
        (changed: SearchAndSort): void => void update(name, { ...entry, ...changed }),
        [entry, update],
      );
      return { sortBy: entry.sortBy, searchBy: entry.searchBy, onSearchFilterSort };
    }),
  );
};
