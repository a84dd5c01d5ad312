/*
 * Joins a list's saved filter to the form in which it is edited. The given attributes are mapped
 * with their label sets, so that rules can refer to them by key, and the saved filter becomes the
 * form's initial values. Saving goes the other way: each rule's key is looked up among the mapped
 * attributes and turned into a search term. Nothing is stored here; the outcome goes to the
 * handlers, which do nothing unless the caller supplies them.
 */
import type { ListAttribute } from "korvessa-ui/components/shared/lists/attributes-helpers";
import { mapAttributes } from "korvessa-ui/components/shared/lists/attributes-helpers";
import FilterBuilder from "korvessa-ui/components/shared/lists/list-filter/builder";
import type { FilterForm } from "korvessa-ui/components/shared/lists/list-filter/builder";
import { ListFilterSelect } from "korvessa-ui/components/shared/lists/list-filter/select";
import type { FilterChoice, SavedFilter } from "korvessa-ui/components/shared/lists/list-filter/select";
import { termFor } from "korvessa-ui/components/shared/search-filter-sort/terms";
import { getCollection } from "korvessa-platform/collection/registry";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { DEFAULT_SORTS } from "korvessa-utilities/constants/filter-targets";
import type { FilterTarget, Sort } from "korvessa-utilities/constants/filter-targets";
import { LIST_FILTER_TYPES } from "korvessa-utilities/constants/list-filter";
import { SORT_ORDER } from "korvessa-utilities/constants/sfs";
import type { SearchTerm } from "korvessa-utilities/common/url/search-param-builder";
import { compact } from "korvessa-vendor/lodash";
import { useMemo } from "korvessa-vendor/react";

/** What is saved of a filter. */
export type FilterValues = Readonly<{
  /**
   * Present when a saved filter is changed, and left out for a new one.
   */
  _id?: string;
  name: string;
  disjunctive: boolean;
  searchBy?: SearchTerm[] | undefined;
  sortBy?: SavedFilter["sortBy"] | Sort[];
}>;

export type ListFilterProps = Readonly<{
  attributes?: readonly ListAttribute[] | undefined;
  filterTarget?: FilterTarget | undefined;
  /** All that are saved for lists of this kind. */
  filters?: readonly SavedFilter[] | undefined;
  /** The one that is open: the list's own, or a new one. */
  filter?: SavedFilter | Readonly<Record<never, never>> | null | undefined;
  handleListFilterSelectChange?: ((choice: FilterChoice) => void) | undefined;
  onSaveFilter?: ((values: FilterValues) => unknown) | undefined;
  onUnsetFilter?: (() => void) | undefined;
  onCancelFilter?: (() => void) | undefined;
  unsetFilterText?: string | undefined;
  readOnly?: boolean | undefined;
}>;

/**
 * An empty object means a new filter: it is truthy and so opens the form, but without an `_id` it
 * does not count as saved.
 */
const isSavedFilter = (filter: ListFilterProps["filter"]): filter is SavedFilter =>
  filter != null && "_id" in filter;

/** Nobody can ask whether something is on "my" agenda for everybody. */
const isQuestion = ({ filterType }: ListAttribute): boolean => filterType !== LIST_FILTER_TYPES.MY_AGENDA;

const nothing = (): void => {};

/** The filter that administrators save for a list: they choose one, or make its rules. */
export function ListFilter({
  attributes: given = [],
  filterTarget,
  filters = [],
  filter,
  handleListFilterSelectChange = nothing,
  onSaveFilter = nothing,
  onUnsetFilter = nothing,
  onCancelFilter = nothing,
  unsetFilterText,
  readOnly = false,
}: ListFilterProps) {
  // The sets are read inside the tracker, so that attributes of labels, passed through unmapped at
  // first, can be mapped once their set arrives.
  const attributes = useTracker(() => {
    const labelSetsIds = compact(given.map(({ labelSetId }) => labelSetId));
    const labelSets = getCollection(COLLECTIONS_NAMES.LABEL_SETS).find({ _id: { $in: labelSetsIds } });
    return mapAttributes(given.filter(isQuestion), labelSets.fetch());
  }, [given]);
  const saved = isSavedFilter(filter) ? filter : undefined;
  // Memoised so that a render with the same filter and target hands the form the same object.
  const initialValues = useMemo((): FilterForm => {
    const usual = filterTarget ? DEFAULT_SORTS[filterTarget] : [];
    const { name, disjunctive, searchBy = [], sortBy = [] } = saved ?? {};
    // A filter without rules starts with one empty row, because the button that adds a rule stands
    // on the last row and would be missing if there were none. Missing sorts are filled from the
    // target's defaults, or stay empty without a target.
    return {
      ...(name !== undefined && { name }),
      disjunctive: Boolean(disjunctive),
      searchBy: searchBy.length > 0 ? searchBy : [{}],
      sortBy: sortBy.length > 0 ? sortBy : usual,
    };
  }, [saved, filterTarget]);

  // Rules and sorts are brought into the shape that is saved, and those without a field are
  // dropped. An order may be a number or a text: -1 and "-1" both give descending, while a missing
  // one becomes NaN, is not below 0, and gives ascending.
  const save = ({ name, disjunctive, searchBy = [], sortBy = [] }: FilterForm): unknown =>
    onSaveFilter({
      ...(saved && { _id: saved._id }),
      name: name?.trim() ?? "",
      disjunctive: Boolean(disjunctive),
      searchBy: searchBy.flatMap(({ fieldKey, comparator, value }) => {
        // For labels this key is that of the label set, not the attribute's name. A rule whose key
        // is no longer among the attributes is left out of what is saved.
        const attribute = attributes.find(({ key }) => key === fieldKey);
        // The comparator comes last, so that the one chosen in the form wins over one that
        // `termFor` may have set.
        return attribute && comparator ? { ...termFor(attribute, value), comparator } : [];
      }),
      sortBy: sortBy.flatMap(({ field, order }) =>
        field ? { field, order: Number(order) < 0 ? SORT_ORDER.DESCENDING : SORT_ORDER.ASCENDING } : [],
      ),
    });
  // The builder's `key` mounts a fresh form when another filter is opened, so that entries made
  // for one do not carry over to the next.
  return (
    <>
      <ListFilterSelect {...{ filters, filter, handleListFilterSelectChange, readOnly, unsetFilterText }} />
      {filter && (
        <FilterBuilder
          key={saved?._id ?? "new"}
          initialValues={initialValues}
          attributes={attributes}
          canChange={!readOnly}
          isSaved={saved !== undefined}
          onSave={save}
          onUnset={onUnsetFilter}
          onCancel={onCancelFilter}
        />
      )}
    </>
  );
}

export default ListFilter;
