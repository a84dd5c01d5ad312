/*
 * Draws a dropdown of a list's saved filters, with an entry for no filter and one for a new filter
 * ahead of the saved ones, which are put under their groups. The dropdown deals in keys; what is
 * picked is turned back into the filter itself, the new-filter marker or null before the caller
 * hears of it. No state is kept here, so the shown choice follows the filter prop alone.
 */
import { AdvancedSelect } from "korvessa-ui/components/forms/fields/advanced-select/advanced-select";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { LIST_FILTER_KEYS } from "korvessa-utilities/constants/list-filter";
import { groupBy } from "korvessa-vendor/lodash";

export type SavedFilter = RecordIn<"filters">;

/** The filter that is being made. */
const NEW_FILTER = { key: LIST_FILTER_KEYS.NEW_FILTER_KEY, text: "New Filter" } as const;

export type FilterChoice = SavedFilter | typeof NEW_FILTER | null;

export const UNSET_FILTER_ALL_TEXT = "All";

/** Stands for no filter. */
const NONE = "";

type Props = Readonly<{
  filters: readonly SavedFilter[];
  /** The one in use; a new one has no id yet. */
  filter?: Readonly<{ _id?: string | null | undefined }> | null | undefined;
  handleListFilterSelectChange: (choice: FilterChoice) => void;
  readOnly?: boolean | undefined;
  unsetFilterText?: string | undefined;
}>;

/** Chooses among the filters that are saved for a list. */
export function ListFilterSelect({
  filters,
  filter,
  handleListFilterSelectChange,
  readOnly = false,
  unsetFilterText = UNSET_FILTER_ALL_TEXT,
}: Props) {
  // Filters whose group is null or undefined fall together under one key. Two filters of group A
  // and one of group B give two headings, with two entries and one.
  const groups = Object.entries(groupBy(filters, ({ group }) => group ?? ""));
  const choose = (key: unknown): void => {
    // The marker is tested first, as it is not among the saved filters and the search below would
    // turn it into null. A key that no saved filter has reaches the caller as null, not as
    // undefined.
    if (key === NEW_FILTER.key) handleListFilterSelectChange(NEW_FILTER);
    else handleListFilterSelectChange(filters.find(({ _id }) => _id === key) ?? null);
  };
  // The value is null without a filter, the marker's key for a filter without an id, and otherwise
  // the filter's own id.
  return (
    <div className="toolbar_buttons">
      <AdvancedSelect
        className="m-orange collections-filters m-small"
        aria-label="Saved filter"
        dropdownMatchSelectWidth={false}
        placeholder={unsetFilterText || UNSET_FILTER_ALL_TEXT}
        disabled={readOnly}
        value={filter ? (filter._id ?? NEW_FILTER.key) : null}
        options={[
          { key: NONE, text: unsetFilterText },
          NEW_FILTER,
          ...groups.map(([group, children]) => ({
            key: group,
            title: group,
            children: children.map(({ _id, name }) => ({ key: _id, text: name })),
          })),
        ]}
        onChange={choose}
      />
    </div>
  );
}
