/*
 * Puts together the bar above a list: a text field, a panel of filters and sorts, an opener for
 * narrow pages, and buttons to toggle and reset. Terms and sorts live in `useTerms`, which is
 * given `onSearch`; this component itself keeps whether the panel is open and which attribute's
 * filter is open in it. On narrow pages the search is shown by a class on the document's root,
 * outside React, so it must be taken off both on closing and on unmounting. Ways of leaving meet
 * in `close`, which brings focus, state and that class back together.
 */
import { Icon } from "korvessa-ui/components/shared/icon";
import type { ListAttribute, MappedAttribute } from "korvessa-ui/components/shared/lists/attributes-helpers";
import { FilterPanel } from "korvessa-ui/components/shared/search-filter-sort/filter-panel";
import {
  GLOBAL_SEARCH_INPUT,
  GlobalSearch,
} from "korvessa-ui/components/shared/search-filter-sort/global-search";
import {
  addGlobalSearchMarkup,
  hasFilter,
  removeGlobalSearchMarkup,
} from "korvessa-ui/components/shared/search-filter-sort/helpers";
import { isListed } from "korvessa-ui/components/shared/search-filter-sort/listed";
import { useClickOutside } from "korvessa-ui/components/shared/search-filter-sort/use-click-outside";
import { type Sorts, type Terms, useTerms } from "korvessa-ui/components/shared/search-filter-sort/use-terms";
import { SEARCH_ALL_FIELD } from "korvessa-utilities/constants/attribute-types";
import { useEffect, useRef, useState } from "korvessa-vendor/react";
import type { FocusEvent, KeyboardEvent } from "korvessa-vendor/react";
import { useIntl } from "korvessa-vendor/react-intl";

/** What is chosen in a list: how many, and what they are called. */
export type SelectionMeta = Readonly<{ text?: string | undefined; count?: number | undefined }>;

export type SearchFilterSortProps = Readonly<{
  attributes?: readonly ListAttribute[] | undefined;
  searchBy?: Terms | undefined;
  /** How the list is sorted now. */
  defaultSorts?: Sorts | undefined;
  onSearch: (search: Readonly<{ filters: Terms; sorts: Sorts }>) => void;
  /**
   * The button also needs at least one listed attribute: without any the panel would have no
   * lines.
   */
  showToggle?: boolean | undefined;
  /**
   * Called at each render; a count of zero or none shows no selection.
   */
  getSelectionMeta?: (() => SelectionMeta) | undefined;
  /**
   * The number of records found, shown as a part of `totalCount`. It does not count the filters
   * that are set.
   */
  filterCount?: number | undefined;
  totalCount?: number | undefined;
  disableSearchAll?: boolean | undefined;
  focusOnRender?: boolean | undefined;
  /** Where the text is searched for, instead of everywhere. */
  overrideSearchAllField?: string | undefined;
  /** The keys of terms that hold in any case, however the others are combined. */
  nonDisjunctionalFields?: readonly string[] | undefined;
}>;

/**
 * One shared array for the defaults. A literal `[]` there would be a new array at each render, and
 * so a change to whatever compares by identity.
 */
const NOTHING: readonly never[] = [];

/** How many records are found, and of how many. */
function useFoundText(isSearched: boolean, filterCount: number, totalCount: number): string {
  const intl = useIntl();
  const all = intl.formatNumber(totalCount);
  // Without a search the total stands alone, as "340"; with one that finds 12 it reads "12 of
  // 340".
  if (!isSearched) return all;
  const values = { found: intl.formatNumber(filterCount), all };
  return intl.formatMessage({ id: "found.of.all", defaultMessage: "{found} of {all}" }, values);
}

/**
 * Here `filterCount` is the number of filters set, without the text, unlike the prop of that name
 * on the bar, which counts records.
 */
type OpenerProps = Readonly<{ text: string; filterCount: number; found: string }>;

/** On a narrow page it stands for the search, which covers the list when it is open. */
function Opener({ text, filterCount, found }: OpenerProps) {
  const intl = useIntl();
  const open = (): void => {
    addGlobalSearchMarkup();
    // The focus waits for a later task, when the class set before can have taken effect. If the
    // search for a text is disabled, no such field exists and nothing is focused.
    setTimeout(() => document.getElementById(GLOBAL_SEARCH_INPUT)?.focus());
  };
  return (
    <button type="button" className="global-search_opener" onClick={open}>
      <Icon name="far fa-search" />
      <span>{text || intl.formatMessage({ id: "search", defaultMessage: "Search" })}</span>
      {filterCount > 0 && <span className="global-search_count">{intl.formatNumber(filterCount)}</span>}
      <span className="global-search_preview m-closed">{found}</span>
    </button>
  );
}

/** The bar in which a list is searched, filtered and sorted. */
export function SearchFilterSort({
  attributes = NOTHING,
  searchBy = NOTHING,
  defaultSorts = NOTHING,
  onSearch,
  showToggle = false,
  getSelectionMeta,
  filterCount = 0,
  totalCount = 0,
  disableSearchAll = false,
  focusOnRender = false,
  overrideSearchAllField: textField = SEARCH_ALL_FIELD,
  nonDisjunctionalFields = NOTHING,
}: SearchFilterSortProps) {
  const intl = useIntl();
  const state = useTerms({
    attributes,
    searchBy,
    defaultSorts,
    onSearch,
    textField,
    nonDisjunctionalFields,
  });
  const { text } = state;
  const [isOpen, setIsOpen] = useState(false);
  // Kept here and not in the panel, since Escape and `close` must be able to end it.
  const [opened, setOpened] = useState<MappedAttribute>();
  const bar = useRef<HTMLDivElement>(null);
  const toggle = useRef<HTMLButtonElement>(null);
  const panel = useRef<HTMLDivElement>(null);

  const close = (): void => {
    // Must come before the state changes, while the focused element can still be found in the
    // panel. Focus that is already elsewhere is left alone, and without a toggle button it is not
    // moved.
    if (panel.current?.contains(document.activeElement)) toggle.current?.focus();
    setIsOpen(false);
    setOpened(undefined);
    removeGlobalSearchMarkup();
  };
  useClickOutside(bar, isOpen, close);
  // An effect that consists of its cleanup: if the bar goes away while the search covers the page,
  // the class would otherwise stay on the root element.
  useEffect(() => removeGlobalSearchMarkup, []);
  // The panel stands before the button that opens it: by Tab nobody would come into it.
  useEffect(() => {
    // The panel is focused without scrolling, so that opening it does not make the page jump.
    if (isOpen) panel.current?.focus({ preventScroll: true });
  }, [isOpen]);
  const press = (event: KeyboardEvent): void => {
    // Escape works in two steps: the first closes the open filter, the next the whole panel. While
    // the panel is open the key stops here, so that nothing further out reacts to it too; while it
    // is closed the key passes on.
    if (event.key !== "Escape" || !isOpen) return;
    event.stopPropagation();
    if (opened) setOpened(undefined);
    else close();
  };
  const leave = ({ relatedTarget }: FocusEvent): void => {
    // Blur bubbles in React, so this also hears of moves within the bar, which `contains` rules
    // out. A null `relatedTarget`, as when the window loses focus, does not close the panel.
    if (isOpen && relatedTarget instanceof Node && !bar.current?.contains(relatedTarget)) close();
  };

  // `set` includes the text, `filters` does not. With the text "ada" and one filter on tags they
  // hold two and one: the first decides on the reset buttons and the found text, the second is the
  // number on the badges.
  const set = state.terms.filter(({ value }) => hasFilter(value));
  const filters = set.filter(({ fieldKey }) => fieldKey !== textField);
  // Attributes that can be neither filtered nor sorted get no line; `useTerms` is still given the
  // full list.
  const listed = attributes.filter(isListed);
  const selection = getSelectionMeta?.();
  const found = useFoundText(set.length > 0, filterCount, totalCount);
  const filterText = intl.formatMessage({ id: "filter.and.sort", defaultMessage: "Filter and sort" });
  // Some browsers give a pressed button no focus, but what is around it: that must not be the page.
  return (
    <div ref={bar} className="search-filter-sort" tabIndex={-1} onKeyDown={press} onBlur={leave}>
      <Opener text={text} filterCount={filters.length} found={found} />
      <GlobalSearch
        text={text}
        onChange={state.search}
        isOpen={isOpen}
        onShowResults={close}
        preview={found}
        isFiltered={filters.length > 0}
        isDisabled={disableSearchAll}
        focusOnRender={focusOnRender}
      >
        <FilterPanel
          ref={panel}
          label={filterText}
          attributes={listed}
          state={state}
          hasTerms={set.length > 0}
          opened={opened}
          setOpened={setOpened}
          onClose={close}
        />
      </GlobalSearch>
      {showToggle && listed.length > 0 && (
        <button
          ref={toggle}
          type="button"
          className="global-search_toggle"
          aria-expanded={isOpen}
          onClick={() => (isOpen ? close() : setIsOpen(true))}
        >
          <Icon name="far fa-sliders-h" />
          {filterText}
          {filters.length > 0 && <span className="global-search_count">{filters.length}</span>}
        </button>
      )}
      {set.length > 0 && (
        <button type="button" className="search-filter-sort_reset" onClick={state.reset}>
          {intl.formatMessage({ id: "reset", defaultMessage: "Reset" })}
        </button>
      )}
      {selection?.count ? (
        <span className="search-filter-sort_selection">{`${selection.count} ${selection.text ?? ""}`}</span>
      ) : null}
    </div>
  );
}

export default SearchFilterSort;
