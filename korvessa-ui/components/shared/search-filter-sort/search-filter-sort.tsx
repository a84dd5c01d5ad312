import { getCollection } from "korvessa-platform/collection/registry";
import { Icon } from "korvessa-ui/components/shared/icon";
import type { ListAttribute, MappedAttribute } from "korvessa-ui/components/shared/lists/attributes-helpers";
import { AttributeSearchFilterSort } from "korvessa-ui/components/shared/search-filter-sort/attribute";
import type { CurrentAttribute } from "korvessa-ui/components/shared/search-filter-sort/attribute";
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
import {
  combineTerms,
  isCombinable,
  termFor,
  withTerm,
} from "korvessa-ui/components/shared/search-filter-sort/terms";
import { useClickOutside } from "korvessa-ui/components/shared/search-filter-sort/use-click-outside";
import { OfflineContext } from "korvessa-ui/contexts/offline";
import { textOf } from "korvessa-utilities/common/operation";
import type { SearchTerm } from "korvessa-utilities/common/url/search-param-builder";
import { ATTRIBUTE_TYPE_LABELS_FIELD, SEARCH_ALL_FIELD } from "korvessa-utilities/constants/attribute-types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { Sort } from "korvessa-utilities/constants/filter-targets";
import { COMPARATOR_OPERATOR } from "korvessa-utilities/constants/list-filter";
import { SORT_ORDER } from "korvessa-utilities/constants/sfs";
import { isEqual } from "korvessa-vendor/lodash";
import { useContext, useEffect, useRef, useState } from "korvessa-vendor/react";
import { useIntl } from "korvessa-vendor/react-intl";

type Terms = readonly SearchTerm[];
type Sorts = readonly Sort[];

/** What is chosen in a list: how many, and what they are called. */
export type SelectionMeta = Readonly<{ text?: string | undefined; count?: number | undefined }>;

export type SearchFilterSortProps = Readonly<{
  attributes?: readonly ListAttribute[] | undefined;
  searchBy?: Terms | undefined;
  /** How the list is sorted now. */
  defaultSorts?: Sorts | undefined;
  onSearch: (search: Readonly<{ filters: Terms; sorts: Sorts }>) => void;
  showToggle?: boolean | undefined;
  getSelectionMeta?: (() => SelectionMeta) | undefined;
  filterCount?: number | undefined;
  totalCount?: number | undefined;
  disableSearchAll?: boolean | undefined;
  focusOnRender?: boolean | undefined;
  /** Where the text is searched for, instead of everywhere. */
  overrideSearchAllField?: string | undefined;
  /** The keys of terms that hold in any case, however the others are combined. */
  nonDisjunctionalFields?: readonly string[] | undefined;
}>;

const NOTHING: readonly never[] = [];

/** People with equal jobs stay in the order of their names. */
const NAMES: readonly string[] = ["lastName", "firstName", "name"];

/** The links of labels name the label's set by its id, the bar by its key. */
function withSetKey(term: SearchTerm): SearchTerm {
  const isOfLabels = term.field === ATTRIBUTE_TYPE_LABELS_FIELD && term.fieldKey;
  const labelSet = isOfLabels
    ? getCollection(COLLECTIONS_NAMES.LABEL_SETS).findOne(term.fieldKey)
    : undefined;
  return labelSet ? { ...term, fieldKey: labelSet.key } : term;
}

/** The list's own state, which somebody changes here; what the list says anew counts more. */
function useOwn<Value>(given: Value) {
  const [seen, setSeen] = useState(given);
  const [own, setOwn] = useState(given);
  if (!isEqual(seen, given)) {
    setSeen(given);
    setOwn(given);
  }
  return [own, setOwn] as const;
}

/** The bar in which a list is searched, filtered and sorted. */
export function SearchFilterSort({
  attributes = NOTHING,
  searchBy: givenTerms = NOTHING,
  defaultSorts: givenSorts = NOTHING,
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
  const isConnected = useContext(OfflineContext);
  const [ownTerms, setTerms] = useOwn(givenTerms);
  const terms = ownTerms.map(withSetKey);
  const [sorts, setSorts] = useOwn(givenSorts);
  const [areCombined, setAreCombined] = useState(() => !givenTerms.some(({ disjunctive }) => disjunctive));
  const [isOpen, setIsOpen] = useState(false);
  const [opened, setOpened] = useState<MappedAttribute>();
  const bar = useRef<HTMLDivElement>(null);

  const close = (): void => {
    setIsOpen(false);
    setOpened(undefined);
    removeGlobalSearchMarkup();
  };
  useClickOutside(bar, isOpen, close);
  useEffect(() => removeGlobalSearchMarkup, []);

  const always = [...nonDisjunctionalFields, textField];
  /** A record has one track but several tags: only of tags can all be asked for. */
  const canHaveSeveral = ({ fieldKey }: SearchTerm): boolean => {
    const labelSets = getCollection(COLLECTIONS_NAMES.LABEL_SETS);
    return attributes.some(
      ({ allowMultiple, labelSetId }) =>
        allowMultiple && labelSetId && labelSets.findOne(labelSetId)?.key === fieldKey,
    );
  };

  const report = (nextTerms: Terms, nextSorts: Sorts, combined = areCombined): void => {
    const filters = combineTerms(combined, nextTerms, always, canHaveSeveral);
    setTerms(filters);
    setSorts(nextSorts);
    onSearch({ filters, sorts: nextSorts });
  };
  const change = (value: unknown, attribute: CurrentAttribute): void => {
    report(withTerm(terms, termFor(attribute, value)), sorts);
  };
  const search = (value: string): void => {
    const term = { fieldKey: textField, field: textField, comparator: COMPARATOR_OPERATOR.REGEX, value };
    report(withTerm(terms, term), sorts);
  };
  const toggleSort = ({ name }: CurrentAttribute): void => {
    if (!name) return;
    const [first] = sorts;
    const isReversed = first?.field === name && first.order === SORT_ORDER.ASCENDING;
    const sort = { field: name, order: isReversed ? SORT_ORDER.DESCENDING : SORT_ORDER.ASCENDING };
    report(terms, [sort, ...sorts.filter(({ field }) => field !== name && NAMES.includes(field))]);
  };
  const combine = (combined: boolean) => () => {
    setAreCombined(combined);
    report(terms, sorts, combined);
  };

  const text =
    textOf(
      terms.find(({ fieldKey }) => fieldKey === textField),
      "value",
    ) ?? "";
  const set = terms.filter(({ value }) => hasFilter(value));
  const filters = set.filter(({ fieldKey }) => fieldKey !== textField);
  const listed = attributes.filter(isListed);
  const selection = getSelectionMeta?.();
  const found =
    set.length > 0
      ? intl.formatMessage(
          { id: "found.of.all", defaultMessage: "{found} of {all}" },
          { found: intl.formatNumber(filterCount), all: intl.formatNumber(totalCount) },
        )
      : intl.formatNumber(totalCount);
  const open = (): void => {
    addGlobalSearchMarkup();
    setTimeout(() => document.getElementById(GLOBAL_SEARCH_INPUT)?.focus());
  };
  const filterText = intl.formatMessage({ id: "filter.and.sort", defaultMessage: "Filter and sort" });
  return (
    <div ref={bar} className="search-filter-sort">
      <button type="button" className="global-search_opener" onClick={open}>
        <Icon name="far fa-search" />
        <span>{text || intl.formatMessage({ id: "search", defaultMessage: "Search" })}</span>
        {filters.length > 0 && <span className="global-search_count">{filters.length}</span>}
        <span className="global-search_preview m-closed">{found}</span>
      </button>
      <GlobalSearch
        text={text}
        onChange={search}
        isOpen={isOpen}
        onShowResults={close}
        preview={found}
        isFiltered={filters.length > 0}
        isDisabled={disableSearchAll}
        focusOnRender={focusOnRender}
      >
        <div className="sfs">
          {!isConnected && (
            <p className="sfs_offline">
              {intl.formatMessage({
                id: "search.offline",
                defaultMessage: "You are offline: only what is on this device is searched.",
              })}
            </p>
          )}
          <ul className="sfs_list">
            {listed.map((attribute) => (
              <AttributeSearchFilterSort
                key={attribute._id || attribute.name}
                attribute={attribute}
                searchBy={terms}
                sorts={sorts}
                openFilterAttribute={opened}
                isAlwaysOpened={listed.length === 1}
                doOpen={setOpened}
                doClose={() => setOpened(undefined)}
                doDone={close}
                onChange={change}
                onToggleSort={toggleSort}
              />
            ))}
          </ul>
          {isCombinable(terms, always) && (
            <div className="sfs_combine" role="group" aria-label="Which filters must match">
              {[true, false].map((combined) => (
                <button
                  key={String(combined)}
                  type="button"
                  className="sfs_combine-switch"
                  aria-pressed={areCombined === combined}
                  onClick={combine(combined)}
                >
                  {combined
                    ? intl.formatMessage({ id: "match.all", defaultMessage: "Match all" })
                    : intl.formatMessage({ id: "match.any", defaultMessage: "Match any" })}
                </button>
              ))}
            </div>
          )}
          <div className="sfs_actions">
            <button
              type="button"
              className="button m-tertiary m-small sfs_reset"
              disabled={set.length === 0}
              onClick={() => report([], sorts)}
            >
              {intl.formatMessage({ id: "reset", defaultMessage: "Reset" })}
            </button>
            <button type="button" className="button m-small sfs_apply" onClick={close}>
              {intl.formatMessage({ id: "apply", defaultMessage: "Apply" })}
            </button>
            <button type="button" className="button m-outline m-small sfs_hide" onClick={close}>
              {intl.formatMessage({ id: "hide", defaultMessage: "Hide" })}
            </button>
          </div>
        </div>
      </GlobalSearch>
      {showToggle && listed.length > 0 && (
        <button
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
        <button type="button" className="search-filter-sort_reset" onClick={() => report([], sorts)}>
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
