import { SearchFilterSort } from "korvessa-ui/components/shared/search-filter-sort/search-filter-sort";
import type { TableHandlers } from "korvessa-ui/composers/redux-table/redux-table";
import { onlyProps } from "korvessa-ui/containers/helpers/kept-props";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import type { SearchTerm } from "korvessa-utilities/common/url/search-param-builder";
import type { Sort } from "korvessa-utilities/constants/filter-targets";
import { useEffect, useRef } from "korvessa-vendor/react";

type Handlers = Pick<TableHandlers, "onSearchByFields" | "onQuickSkip" | "onSort" | "onClearSearch">;
type Search = Readonly<{ filters: readonly SearchTerm[]; sorts: readonly Sort[] }>;

/** Carries what somebody searches for in a list's bar to the list's state, and forgets it with the bar. */
export const searchFilterSortData = compose(
  adds(
    "withSearch",
    ({
      disableSearchAll = false,
      focusOnRender = false,
      ...handlers
    }: Handlers & Readonly<{ disableSearchAll?: boolean; focusOnRender?: boolean }>) => {
      const latest = useRef<Handlers>(handlers);
      useEffect(() => {
        latest.current = handlers;
      });
      useEffect(() => () => latest.current.onClearSearch(), []);
      const onSearch = ({ filters, sorts }: Search): void => {
        handlers.onSearchByFields(filters);
        handlers.onQuickSkip();
        handlers.onSort(sorts);
      };
      return { disableSearchAll, focusOnRender, onSearch };
    },
  ),
  onlyProps(
    "attributes",
    "defaultSorts",
    "searchBy",
    "showToggle",
    "getSelectionMeta",
    "filterCount",
    "totalCount",
    "nonDisjunctionalFields",
    "disableSearchAll",
    "focusOnRender",
    "overrideSearchAllField",
    "onSearch",
  ),
);

/** The bar of a list whose state is in the store. */
export default searchFilterSortData(SearchFilterSort);
