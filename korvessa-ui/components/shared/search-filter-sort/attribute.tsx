/*
 * Draws one attribute's line in the search bar: its name, the words of its current filter, a sort
 * arrow, a button to clear it and, when open, the input. What is searched, sorted and opened
 * belongs to the parent; the line reads it from props and reports clicks through callbacks. Labels
 * are read from the browser's collections inside useTracker, so the line is drawn anew as they
 * arrive. A changed filter is first checked for private meetings, which lead to another page
 * instead of to the parent.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { BUTTON_ROLE } from "korvessa-ui/components/shared/button-role";
import { CentralizedLoading } from "korvessa-ui/components/shared/centralized-loading";
import {
  getOptionsFromLabelsAndAttribute,
  mapAttribute,
} from "korvessa-ui/components/shared/lists/attributes-helpers";
import type {
  FilterOption,
  ListAttribute,
  MappedAttribute,
} from "korvessa-ui/components/shared/lists/attributes-helpers";
import { ATTRIBUTES_FILTER_INPUTS, Input } from "korvessa-ui/components/shared/search-filter-sort/filters";
import { choicesOf } from "korvessa-ui/components/shared/search-filter-sort/filters/filter-input";
import type { FilterChange } from "korvessa-ui/components/shared/search-filter-sort/filters/filter-input";
import { hasFilter } from "korvessa-ui/components/shared/search-filter-sort/helpers";
import { keywordOf } from "korvessa-ui/components/shared/search-filter-sort/keyword";
import { canFilter } from "korvessa-ui/components/shared/search-filter-sort/listed";
import { getFirstPart } from "korvessa-ui/composers/with-app-router/helpers";
import { useFocusReturn } from "korvessa-ui/hooks/use-focus-return";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { push } from "korvessa-ui/router/actions";
import { _console } from "korvessa-utilities/common/console";
import { normalizeValue } from "korvessa-utilities/common/url/query-string-helper";
import buildSearchQuery from "korvessa-utilities/common/url/search-param-builder";
import type { SearchTerm } from "korvessa-utilities/common/url/search-param-builder";
import { APP_PATHS } from "korvessa-utilities/constants/app-paths";
import { ATTRIBUTE_TYPE_LABELS_FIELD } from "korvessa-utilities/constants/attribute-types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { Sort } from "korvessa-utilities/constants/filter-targets";
import { MEETINGS_LABELS_KEYS } from "korvessa-utilities/constants/label-sets";
import { COMPARATOR_OPERATOR, LIST_FILTER_TYPES } from "korvessa-utilities/constants/list-filter";
import { SORT_ORDER } from "korvessa-utilities/constants/sfs";
import { isAdmin } from "korvessa-utilities/lib/admin/is-admin";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";
import { clsx } from "korvessa-vendor/clsx";
import type { MouseEvent } from "korvessa-vendor/react";
import { useDispatch } from "korvessa-vendor/react-redux";

const { LABELS, LABEL_SETS } = COLLECTIONS_NAMES;

/** An attribute together with what is searched for in it. */
export type CurrentAttribute = MappedAttribute & Readonly<{ fieldKey?: string | undefined; value?: unknown }>;

type Props = Readonly<{
  attribute: ListAttribute;
  searchBy: readonly SearchTerm[];
  sorts: readonly Sort[];
  /** The one whose filter is open. */
  openFilterAttribute?: MappedAttribute | null | undefined;
  isAlwaysOpened?: boolean;
  doOpen: (attribute: CurrentAttribute) => void;
  doClose: () => void;
  doDone?: (() => void) | undefined;
  onChange: (value: unknown, attribute: CurrentAttribute) => void;
  onToggleSort: (attribute: CurrentAttribute) => void;
}>;

/** The attribute with the labels that the browser has of its set. It follows them. */
const useMapped = (attribute: ListAttribute): MappedAttribute =>
  useTracker(() => {
    const { labelSetId, communityId } = attribute;
    // With a communityId the set must belong to that community as well; without one, its id alone
    // decides.
    const owner = communityId ? { communityId } : {};
    const labelSets = labelSetId
      ? getCollection(LABEL_SETS)
          .find({ _id: labelSetId, ...owner })
          .fetch()
      : [];
    return mapAttribute(attribute, labelSets);
  }, [attribute]);

/** The chosen labels of an attribute whose set is not here. */
function useChosenLabels(attribute: MappedAttribute, value: unknown): readonly FilterOption[] {
  const { filterType, options } = attribute;
  // Labels are fetched by id only when a list filter has a value but the attribute brings no
  // choices from which it could be put into words.
  const isNeeded =
    filterType === LIST_FILTER_TYPES.LIST && choicesOf(options).length === 0 && hasFilter(value);
  // The value enters the dependencies as text, so a new array with the same ids, ["a", "b"] as
  // "a,b", does not start the work again.
  return useTracker(() => {
    if (!isNeeded) return [];
    // The query below needs an array for $in; any other value is logged and gives no labels.
    if (!Array.isArray(value)) {
      _console.error("initialValue is not a valid array", { initialValue: value });
      return [];
    }
    if (value.length === 0) return [];
    subscribe("labels/labels#byIds", { ids: value });
    // Until the subscription has delivered, this finds only what the browser already holds; the
    // tracker runs again when more labels come.
    const labels = getCollection(LABELS)
      .find({ _id: { $in: value } })
      .fetch();
    return getOptionsFromLabelsAndAttribute({ labels, attribute });
  }, [isNeeded, attribute, String(value)]);
}

type FilterProps = Readonly<{
  attribute: MappedAttribute;
  value: unknown;
  onChange: (change: FilterChange) => void;
  doClose: () => void;
}>;

/** Where the filter is entered. The labels to choose from come when it is opened. */
function Filter({ attribute, value, onChange, doClose }: FilterProps) {
  useFocusReturn();
  const { labelSetId, communityId, labelSet, options, elemMatch, filterType, label, labelSearch } = attribute;
  // An attribute without a label set subscribes to nothing and never waits. With one, the input is
  // held back until the set is ready, so that it does not appear before its choices.
  const isLoading = useTracker(
    () =>
      Boolean(labelSetId) &&
      subscribe("labels/labelSets#byId", { id: labelSetId, communityId, skipExcludes: true }).isLoading(),
    [labelSetId, communityId],
  );
  if (isLoading) return <CentralizedLoading />;
  // A filter type that has no entry in the table, or a missing one, gets the plain Input.
  const Field = ATTRIBUTES_FILTER_INPUTS[filterType ?? ""] ?? Input;
  return (
    <Field
      value={value}
      options={
        options ?? (labelSet && getOptionsFromLabelsAndAttribute({ labels: labelSet.getLabels(), attribute }))
      }
      elemMatch={elemMatch}
      filterLabel={labelSearch || label || undefined}
      onChange={onChange}
      doClose={doClose}
      onItemClick={doClose}
    />
  );
}

/** Private meetings are not among the public ones: whoever looks for them is led to their own agenda. */
function findPathToPrivateMeetings(
  { key, listFilterBuilderRuleOptions = [] }: MappedAttribute,
  { value, targetValue }: FilterChange,
): string | undefined {
  // The option just chosen is recognised by its id, and it must be a system label with the key for
  // private meetings; another label that is chosen has no such effect.
  const isPrivate = listFilterBuilderRuleOptions.some(
    ({ _id, isSystem, labelKey }) =>
      _id === targetValue && isSystem && labelKey === MEETINGS_LABELS_KEYS.PRIVATE,
  );
  // Administrators filter in place, and so does whoever is already in the agenda, which would
  // otherwise lead to itself.
  if (isAdmin || !isPrivate || getFirstPart(window.location.pathname) === APP_PATHS.MY_AGENDA)
    return undefined;
  const term = {
    field: ATTRIBUTE_TYPE_LABELS_FIELD,
    value: value ?? undefined,
    fieldKey: key ?? undefined,
    comparator: COMPARATOR_OPERATOR.EQUALS,
  };
  const query = buildSearchQuery({ searchBy: [term] });
  // The query stands behind the hash; if it is empty, the path is left without a hash.
  return `/${APP_PATHS.MY_AGENDA}${query && `#/?${query}`}`;
}

/**
 * Wraps the action of a small button, so that its click goes no further up to handlers around it.
 */
const inside =
  (act: () => void) =>
  (event: MouseEvent): void => {
    event.stopPropagation();
    act();
  };

/** One line of the bar: what is searched for in an attribute, and how the list is sorted by it. */
export function AttributeSearchFilterSort({
  attribute: given,
  searchBy,
  sorts,
  openFilterAttribute,
  isAlwaysOpened = false,
  doOpen,
  doClose,
  onChange,
  onToggleSort,
}: Props) {
  const dispatch = useDispatch();
  const mapped = useMapped(given);
  // The terms are compared strictly below, where null and undefined would differ, so a null key
  // becomes undefined first.
  const fieldKey = mapped.key ?? undefined;
  const value = searchBy.find((term) => term.fieldKey === fieldKey)?.value;
  const chosenLabels = useChosenLabels(mapped, value);
  // This goes along with every callback; on a change it still carries the old value, and the new
  // one is passed separately.
  const attribute: CurrentAttribute = { ...mapped, fieldKey, value };

  // Only the first sort marks a line as active: with title before lastName, the line of lastName
  // is not shown as sorted.
  const [sort] = sorts;
  const isSorted = sort !== undefined && sort.field === mapped.name;
  // A line by which the list is not sorted shows the arrow for descending.
  const order = isSorted ? sort.order : SORT_ORDER.DESCENDING;
  const isAscending = order === SORT_ORDER.ASCENDING;
  const isFilterable = canFilter(mapped);
  // A line that cannot be filtered stays closed even under isAlwaysOpened. The check for null
  // keeps an attribute without a key from counting as open when no filter is.
  const isOpen =
    isFilterable &&
    (isAlwaysOpened || (openFilterAttribute != null && openFilterAttribute.key === mapped.key));
  const isFiltered = hasFilter(value);
  const name = mapped.labelSearch || mapped.label || "";

  // The input and the clear button both end here. Clearing names no chosen option, so it is not
  // taken for a choice of private meetings and reaches onChange.
  const change = (changed: FilterChange): void => {
    const path = findPathToPrivateMeetings(mapped, changed);
    if (path) dispatch(push(path));
    else onChange(changed.value, attribute);
  };
  // Where there is nothing to filter, a click on the name sorts the list instead.
  const turn = (): void => {
    if (!isFilterable) onToggleSort(attribute);
    else if (isOpen) doClose();
    else doOpen(attribute);
  };
  // The words of the filter are left out while it is open, since the input then has the value.
  return (
    <li className={clsx(isOpen && "expanded", (isFiltered || isSorted) && "active")}>
      <div
        {...BUTTON_ROLE}
        className={clsx("sfs_filter custom-checkbox", isFilterable && "filterable")}
        aria-expanded={isOpen}
        aria-label={`${isOpen ? "Collapse" : "Toggle"} ${name} field filter options.`}
        onClick={turn}
      >
        <span className="sfs_filter-label">{name}</span>
        <span className="sfs_filter-keyword m-block">
          {!isOpen && keywordOf(mapped, normalizeValue(value), chosenLabels)}
        </span>
      </div>
      {mapped.isSortable && (
        <i
          {...BUTTON_ROLE}
          className={clsx(
            "sfs_direction far",
            isAscending ? "fa-sort-alpha-up" : "fa-sort-alpha-down",
            isSorted && "active",
          )}
          aria-pressed={isSorted}
          aria-label={`Sort items alphabetically - current: ${isAscending ? "Z-A" : "A-Z"}`}
          onClick={inside(() => onToggleSort(attribute))}
        />
      )}
      {isFiltered && (
        <i
          {...BUTTON_ROLE}
          className="far fa-times sfs_clear-filter"
          aria-label={`Clear filters for ${name}`}
          onClick={inside(() => {
            change({ value: "" });
            // doClose does not say which attribute it means, so it is called only when this line
            // is open; otherwise clearing here could close the filter of another line.
            if (isOpen) doClose();
          })}
        />
      )}
      {isOpen && <Filter attribute={mapped} value={value} onChange={change} doClose={doClose} />}
    </li>
  );
}
