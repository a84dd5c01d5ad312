import type { TableDefaults } from "korvessa-ui/composers/redux-table/actions";
import { useGiven } from "korvessa-ui/hooks/use-given";
import { adds } from "korvessa-ui/util/compose/composer";
import { logSfs } from "korvessa-utilities/common/logs/sfs";
import type { SearchTerm } from "korvessa-utilities/common/url/search-param-builder";
import { debounce } from "korvessa-vendor/lodash";
import { useEffect, useMemo, useRef } from "korvessa-vendor/react";

type Terms = readonly SearchTerm[];
type Search = (searchBy?: Terms) => void;

type Given = Readonly<{
  searchBy?: Terms | undefined;
  onFilter?: Search;
  onSearch?: Search;
  onSearchByFields?: Search;
  onClearSearch?: (clearSearch: boolean, clearFields: boolean) => void;
  getDefaults?(props: object): TableDefaults;
}>;

/** How long somebody pauses before their search begins, in milliseconds. */
const PAUSE = 250;

/** A field that was emptied asks for nothing. */
export const generateSearchTerms = (searchBy: Terms): Terms => searchBy.filter(({ value }) => value !== "");

/** Lets a list show at once what is searched for, and tells the list's state when the person pauses. */
const searchable = adds("SearchableTable", (props: Given) => {
  const { searchBy: given } = props;
  const [searchBy, setSearchBy] = useGiven<Terms>(given ?? []);
  const latest = useRef({ props, searchBy });
  useEffect(() => {
    latest.current = { props, searchBy };
  });
  const handlers = useMemo(() => {
    const onFilter: Search = (terms = latest.current.searchBy) => {
      setSearchBy(terms);
      latest.current.props.onFilter?.(terms);
    };
    const onSearchByFields = debounce<Search>((terms) => {
      const { props: current } = latest.current;
      if (terms) logSfs("searchable terms", terms);
      const wanted = terms ? generateSearchTerms(terms) : current.getDefaults?.(current).searchBy;
      onFilter(wanted ?? []);
      current.onSearchByFields?.(wanted);
    }, PAUSE);
    const onClearSearch = (clearSearch = true, clearFields = true): void => {
      const { props: current } = latest.current;
      if (clearFields) current.onSearchByFields?.();
      if (clearSearch) current.onSearch?.();
      current.onClearSearch?.(clearSearch, clearFields);
    };
    return { onFilter, onSearchByFields, onClearSearch };
  }, [setSearchBy]);
  return { searchBy, ...handlers };
});

/** One composer for all lists: it has no options. */
const searchableTable = () => searchable;

export default searchableTable;
