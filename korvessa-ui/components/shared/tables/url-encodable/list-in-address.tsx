import type { TableDefaults } from "korvessa-ui/composers/redux-table/actions";
import type { TableHandlers } from "korvessa-ui/composers/redux-table/redux-table";
import type { StoreState } from "korvessa-ui/store-state";
import type { Composer } from "korvessa-ui/util/compose/composer";
import {
  objectToString,
  replaceHash,
  stringToObject,
} from "korvessa-utilities/common/url/query-string-helper";
import buildSearchQuery from "korvessa-utilities/common/url/search-param-builder";
import type { SearchTerms } from "korvessa-utilities/common/url/search-param-builder";
import { readSearchQuery, SEARCH_PARAMS } from "korvessa-utilities/common/url/search-param-reader";
import { getDisplayName } from "korvessa-vendor/composers";
import { isEqual, omit } from "korvessa-vendor/lodash";
import { useEffect, useRef, useState } from "korvessa-vendor/react";
import type { ComponentType } from "korvessa-vendor/react";
import { useSelector } from "korvessa-vendor/react-redux";
import { QUERY_PARAMS } from "korvessa-ui/components/shared/tables/url-encodable/helpers";

type Terms = Pick<SearchTerms, "searchBy" | "sortBy">;

type Props = Terms &
  Pick<TableHandlers, "onSearch" | "onSort" | "onSkip"> &
  Readonly<{ getDefaults(props: object): TableDefaults }>;

/** The address writes terms down as texts; in that form the list's own can be compared with them. */
const queryOf = ({ searchBy, sortBy }: Terms): string => buildSearchQuery({ searchBy, sortBy });

const readAddress = () => {
  const values = stringToObject(window.location.hash);
  return { ...readSearchQuery(values), skip: Math.max(0, Number(values["skip"]) || 0) };
};

/** Writes the terms into the address, and leaves there what is no list's. Where the reader stood is over. */
function writeAddress(terms: Terms): void {
  const others = omit(stringToObject(window.location.hash), [...SEARCH_PARAMS, QUERY_PARAMS.scroll]);
  replaceHash([queryOf(terms), objectToString(others)].filter(Boolean).join("&"));
}

/**
 * Keeps how a list is searched and sorted in the page's address: it survives a reload and the way back, and a link can
 * open the list so. The list is drawn when it has taken over what the address says. It stands within the composer that
 * keeps the list's state.
 */
export function listInAddress(): Composer<object, Props>;
export function listInAddress() {
  return (View: ComponentType<Props>): ComponentType<Props> => {
    const ListInAddress = (props: Props) => {
      const { searchBy, sortBy, onSearch, onSort, onSkip } = props;
      const hash = useSelector(({ routing }: StoreState) => routing.locationBeforeTransitions?.hash ?? "");
      const [isReady, setIsReady] = useState(false);
      const latest = useRef(props);
      /** Whoever leaves still sees the list until the next page is there, whose address says nothing of it. */
      const [path] = useState(window.location.pathname);
      /** What address and list agree upon. */
      const agreed = useRef<string>(undefined);
      useEffect(() => {
        latest.current = props;
      });
      const getUsual = (): TableDefaults => latest.current.getDefaults(latest.current);

      useEffect(() => {
        if (window.location.pathname !== path) return;
        const { skip, ...asked } = readAddress();
        const query = queryOf(asked);
        if (query === agreed.current) return;
        agreed.current = query;
        onSearch(asked.searchBy);
        onSort(asked.sortBy ?? getUsual().sortBy);
        onSkip(skip);
        setIsReady(true);
      }, [hash, path, onSearch, onSort, onSkip]);

      useEffect(() => {
        if (!isReady) return;
        const usual = getUsual();
        const own = {
          searchBy: isEqual(searchBy, usual.searchBy) ? undefined : searchBy,
          sortBy: isEqual(sortBy, usual.sortBy) ? undefined : sortBy,
        };
        const query = queryOf(own);
        if (query === agreed.current) return;
        agreed.current = query;
        writeAddress(own);
      }, [isReady, searchBy, sortBy]);
      return isReady ? <View {...props} /> : null;
    };
    ListInAddress.displayName = `listInAddress(${getDisplayName(View)})`;
    return ListInAddress;
  };
}
