import { destroy, initialize, update } from "korvessa-ui/composers/search-filter-sort/actions";
import type { SearchAndSort } from "korvessa-ui/composers/search-filter-sort/actions";
import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import type { StoreState } from "korvessa-ui/store-state";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { useEffect, useMemo } from "korvessa-vendor/react";

type Options = SearchAndSort & Readonly<{ name: string }>;

type Connected = Readonly<{ entry: SearchAndSort | undefined }> & typeof creators;

const creators = { initialize, update, destroy };

/** Keeps how a list is searched and sorted, from the given beginning, as long as the list is on the page. */
export const withSearchFilterSort = ({ name, sortBy = [], searchBy = [] }: Options) =>
  compose(
    withReduxConnect(
      ({ searchFilterSort }: StoreState) => ({ entry: searchFilterSort.get(name)?.toObject() }),
      creators,
    ),
    adds("withSearchFilterSort", (props: Connected) => {
      const { entry = { sortBy, searchBy } } = props;
      useEffect(() => {
        props.initialize(name, { sortBy, searchBy });
        return () => void props.destroy(name);
      }, []);
      const handlers = useMemo(
        () => ({
          onSearchFilterSort: (changed: SearchAndSort): void =>
            void props.update(name, { ...entry, ...changed }),
        }),
        [entry],
      );
      return { sortBy: entry.sortBy, searchBy: entry.searchBy, ...handlers };
    }),
  );

export default withSearchFilterSort;
